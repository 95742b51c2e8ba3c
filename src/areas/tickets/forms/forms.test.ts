// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Ticket } from '@/common/businessServiceZQ/tickets'
import '@/components/frames/resizing.mock'
import PrintedForm from '@/components/printed/PrintedForm.vue'
import { printable, ticketForms } from '.'

/**
 * Gives the text of the mounted form, with non-breaking spaces as `·` so that an expectation can
 * show the gaps. The form function gets the raw ticket, while the values to fill in pass through
 * `printable` first.
 */
const print = (form: keyof typeof ticketForms, ticket: object, workCharacter = '') => {
  const lines = ticketForms[form](ticket as Ticket, workCharacter)
  // Without lines nothing is mounted, and `print` gives an empty string.
  const paper = lines && mount(PrintedForm, { props: { record: printable(ticket), lines } })
  return paper?.text().replaceAll('\u00a0', '·') ?? ''
}

/** Where a form prints the members of its record; a word before each name is the label that it fills. */
const places = {
  jobCard: `单位：workUnitName 编号：ticketNo 工作负责人：directorName 班组：teamName 工作班成员：members 自·beginTime
    至·endTime customerName location signerName signTime content`,
  roadGate: `mc 单位ssdsmc 编号ph 发令人:flrmc 接令人:slrmc 发令时间:flsj 开始时间:czkgsj 结束时间:czjssj aijxgznr content 备注：bz
    操作人：czrmc 监护人：jhrmc 值班负责人（值长）：zbfzrmc 经检查本票为：dd 检查人：sprmc`,
  infrastructure: `ticketname 工程名称:engineeringname 编号:operationticketnumber 监管单位buildingmanagement
    监理单位supersdept 施工单位construction 施工班组constructionteam 初勘风险等级risklevel 复测后风险等级retestingrisklevel
    作业类型、工序及部位rocedure 地址joblocation 计划开始时间plannedstartuptime 计划结束时间scheduledcompletiontime
    执行方案名称executionschemename 施工人数numberofconstructionworkers 方案技术要点technicalessentialsofthescheme
    工作负责人：nameofpersonincahrgeofwork 安全监护人：safetyguardian 施工技术人员：constructiontechnicians
    其他施工人员：otherconstructiontechnicians 主要风险mainrisks controlmeasures 变化情况：changes
    管控措施：supplementarymeasures`,
  distribution: `单位workUnitName 编号ticketNo 工作负责人directorName 班组teamName 工作班成员(不包括工作负责人)members
    共memberCount location content 自beginTime 至endTime 工作班应装设的接地线groundwireCount remark`,
  lowPressure: `单位workUnitName 编号ticketNo 工作负责人directorName 班组teamName members 共memberCount location content
    自beginTime 至endTime 保留的带电部位retainedLiveParts 其他安全措施和注意事项otherSmap 工作票签发人签名signerName openTime`,
  distributionQuv: `单位workUnitName 编号ticketNo 工作负责人directorName 班组teamName 工作班成员(不包括工作负责人)members
    共memberCount 自beginTime 至endTime 工作票签发人签名signerName signTime`,
}

it.each(Object.entries(places))('%s prints every value of its record beside its label', (form, list) => {
  // `\w` matches no Chinese characters, so the label ends where the name begins: `编号ticketNo`
  // becomes `编号` and `ticketNo`. A word that is a bare name gets an empty label.
  const words = list.split(/\s+/).map(word => /^(.*?)(\w+)$/.exec(word)!)
  // Each value is its member's own name in brackets, so a value printed in the wrong place is
  // noticed.
  const ticket = Object.fromEntries(words.map(([, , name]) => [name, `‹${name}›`]))
  // The job card and the low-voltage ticket exist for known codes only: the first needs one from
  // the risk groups, the second one from the check lists.
  const workCharacter = form === 'jobCard' ? '040101' : '040512'
  const text = print(form as keyof typeof places, ticket, workCharacter).replace(/[·\s]/g, '')
  // Gaps were taken out of the text above, so the `·` of a label goes as well: `自·beginTime` is
  // looked for as `自‹beginTime›`.
  for (const [, label = '', name = ''] of words) expect(text).toContain(`${label.replace('·', '')}‹${name}›`)
})

// A count of 0 members leaves a gap, but 0 grounding wires are printed. The text `{remark}` inside
// a value has to stay as it is, though the record has a `remark`.
it.each([
  ['distribution', { memberCount: 0 }, '共······人。'],
  ['distribution', { memberCount: 3 }, '共·3·人。'],
  ['distribution', { groundwireCount: 0 }, '接地线·0·组'],
  ['distribution', { groundwireCount: '' }, '接地线········组'],
  [
    'distribution',
    { vtrsGzpTowerViews: [{ sbmc: '3 号杆' }, {}, { sbmc: '{remark}' }], remark: '无' },
    '装设位置3 号杆{remark}13.',
  ],
  [
    'infrastructure',
    {
      conditions: [
        { checkname: '甲', checkchooseflag: '1' },
        { checkname: '乙', checkchooseflag: 0 },
      ],
    },
    '作业必备条件甲√乙作业过程',
  ],
  ['infrastructure', {}, '初勘风险等级级复测后风险等级'],
] as const)('%s with %o prints "%s"', (form, ticket, expected) => {
  expect(print(form, ticket)).toContain(expected)
})

it('shows the risks and checks of the kind of work, and no form where there are none', () => {
  expect(print('jobCard', {}, '040904')).toMatch(/^巡视/)
  // Both codes share one list of risks, so the cards are equal once the title, the first match, is
  // exchanged.
  expect(print('jobCard', {}, '041001').replace('充电服务', '巡视')).toBe(print('jobCard', {}, '040904'))
  expect(print('jobCard', {}, '040104')).toContain('其他补充')
  // Five general items come first; the ten special ones are numbered from 1 again.
  expect(print('lowPressure', {}, '040514')).toMatch(/□（5）.*专用部分：.*□（10）/)
  // Codes are compared whole and as text: `40101` without its zero finds nothing, nor does `
  // 040512` with a space below. `040512` itself has a check list but no job card.
  for (const code of ['', '041004', '040512', '40101']) expect(ticketForms.jobCard({}, code)).toBeUndefined()
  for (const code of ['', '040511', '040201', ' 040512'])
    expect(ticketForms.lowPressure({}, code)).toBeUndefined()
})
