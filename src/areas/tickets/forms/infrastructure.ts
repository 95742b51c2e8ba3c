/*
 * Builds a single table of six columns for a construction ticket, nearly all of it from names in
 * braces that are filled at printing. Small helpers give the cells their look. The ticket itself
 * is read for its `conditions` alone: each becomes a group with its own record, so that
 * `{checkname}` is taken from that condition, and it gets a tick where `checkchooseflag` is 1. A
 * ticket without `conditions` has no such rows.
 */
import { same } from '@/common/code'
import type { Ticket } from '@/common/businessServiceZQ/tickets'
import type { PrintedCell, PrintedLine, PrintedRow } from '@/components/printed/printed'

/**
 * `columns` is the number of columns that the cell spans. The spans of a row have to add up to
 * six, as in 1 + 2 + 1 + 2 for the planned times.
 */
const label = (text: string, columns?: number): PrintedCell => ({ text: `**${text}**`, columns })
const value = (text: string, columns?: number): PrintedCell => ({ text, columns, left: true })
const across = (text: string): PrintedCell[] => [{ text: `**${text}**`, columns: 6, band: 'light' }]
/**
 * These cells span five columns, since the first one is taken by the cell with `rows: 5` that runs
 * beside all the staff rows. Whoever adds or removes a staff row has to change that number too.
 */
const staff = (text: string, name: string): PrintedRow => [text, value(name, 4)]

/** The safety system names its values by English words run together. */
export const infrastructure = (ticket: Ticket): PrintedLine[] => [
  { title: '{ticketname}' },
  {
    widths: [162, 99, 99, 99, 99, 69],
    wide: 440,
    table: [
      [
        {
          text: '工程名称:{engineeringname}\n编号:{operationticketnumber}',
          columns: 6,
          band: 'dark',
          left: true,
        },
      ],
      [
        label('监管单位'),
        value('{buildingmanagement}'),
        label('监理单位'),
        value('{supersdept}'),
        label('施工单位'),
        value('{construction}'),
      ],
      [
        label('施工班组'),
        value('{constructionteam}'),
        label('初勘风险等级'),
        value('{risklevel}级'),
        label('复测后风险等级'),
        value('{retestingrisklevel}'),
      ],
      [label('作业类型、工序及部位', 2), value('{rocedure}', 4)],
      [label('地址'), value('{joblocation}', 5)],
      [
        label('计划开始时间'),
        value('{plannedstartuptime}', 2),
        label('计划结束时间'),
        value('{scheduledcompletiontime}', 2),
      ],
      [
        label('执行方案名称'),
        value('{executionschemename}', 2),
        label('施工人数'),
        value('{numberofconstructionworkers}', 2),
      ],
      [label('方案技术要点'), value('{technicalessentialsofthescheme}', 5)],
      [{ text: '**具体人员分工**', rows: 5 }, ...staff('工作负责人：', '{nameofpersonincahrgeofwork}')],
      staff('安全监护人：', '{safetyguardian}'),
      staff('施工技术人员：', '{constructiontechnicians}'),
      staff('其他施工人员：', '{otherconstructiontechnicians}'),
      staff('临时人员：', ''),
      [label('主要风险'), value('{mainrisks}', 5)],
      across('作业必备条件'),
      ...(ticket.conditions ?? []).map(condition => ({
        of: [condition],
        rows: [[value('**{checkname}**', 5), same(condition.checkchooseflag, 1) ? '√' : '']],
      })),
      across('作业过程风险控制措施\n现场风险复测变化情况及补充控制措施'),
      [value('**{controlmeasures}**', 6)],
      ['变化情况：', value('{changes}', 5)],
      ['管控措施：', value('{supplementarymeasures}', 5)],
    ],
  },
]
