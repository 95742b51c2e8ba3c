import { getDictText } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import { get } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import { firstRows, type Rows } from '@/composables/usePagedList'

type Row = Record<string, unknown>
type Query = Record<string, string | undefined>

/** A list of what belongs to a company, a team, a person or a plan. */
interface Related {
  ask: (query: Query) => [path: string, conditions: Row]
  head: CardHead<Row>
  fields: Field<Row>[]
}

const text = (record: unknown, path: string): string =>
  codeText(
    path.split('.').reduce<unknown>((value, name) => (value as Row | undefined)?.[name], record) as CodeLike,
  )
const titled = (path: string): CardHead<Row> => ({ title: row => text(row, path) })
const lines = (table: string): Field<Row>[] =>
  table.split(';').map(line => {
    const [label, key, dict] = line.trim().split(' ')
    return { label, key, dict }
  })
const day = (time?: string) => time?.slice(0, 10)
const ofCompany = (part: string, { id }: Query): [string, Row] => [
  `/quv-otp/extra/companies/companyId/${part}`,
  { companyId: id },
]

const kindOf = (team: Row) => {
  const word = getDictText('TeamCharacter', team.character as CodeLike)
  return ['外包', '分包'].find(each => word.includes(each)) ?? word
}
const ownerOf = (row: Row) => text(row, 'team.ownerOrganizationPathName').split('/').at(-1)

export const related: Record<string, Related> = {
  teamCount: {
    ask: query => ofCompany('teams', query),
    head: {
      ...titled('team.name'),
      state: ({ team }) => ({
        text: kindOf(team as Row),
        tone: (team as Row).character === 'CONTRACT' ? 'bad' : 'good',
      }),
    },
    fields: [
      ...lines('区域 team.areaName;业务池 team.pool Pool;专业 team.speciality Speciality'),
      { label: '主业单位', value: ownerOf },
      ...lines(
        '队伍负责人 team.leaderName;记分情况 currentDeducted;违章数量 illegalCount;人员数量 workerCount',
      ),
    ],
  },
  groupCount: {
    ask: query =>
      query.source === 'team'
        ? ['/quv-otp/extra/out_teams/teamId/out_groups', { teamId: query.id }]
        : ofCompany('team_groups', query),
    head: titled('group.name'),
    fields: lines('班组负责人 group.monitorPersonName;所属队伍 team.name;人员数量 workerCount'),
  },
  teamWorkerCount: {
    ask: query =>
      query.source === 'team'
        ? ['/quv-otp/extra/teams/teamId/team_worker_persons', { teamId: query.id }]
        : ofCompany('team_worker_persons', query),
    head: titled('person.name'),
    fields: [
      ...lines('资质证书 credentialTypes CertificateType'),
      { label: '两票三种人', value: row => (text(row, 'person.character') ? '负责人' : '') },
      ...lines('当前累计扣分 currentDeducted;年累计扣分 currentYearDeducted;所属队伍 team.name'),
    ],
  },
  workerCount: {
    ask: query => ofCompany('full_worker_persons', query),
    head: titled('person.name'),
    fields: [
      { label: '人员账号', key: 'person.userAccount' },
      { label: '人员性别', value: row => (text(row, 'person.sex') === '01' ? '男' : '女') },
    ],
  },
  violators: {
    ask: ({ id }) => ['/quv-pla/extra/violators/current/deducted/_query', { teamId: id }],
    head: titled('name'),
    fields: lines(
      '检查时间 completeTime;检查类型 type InspectionType;违章表现 description;违章性质 violationType ViolationType;责任类型 dutyType;扣分 deducted;处罚金额 fines',
    ),
  },
  violatorsPeople: {
    ask: ({ personId, recordDateAfter, recordDateBefore }) => [
      '/quv-pla/extra/violators/_query',
      {
        page: 1,
        size: 60,
        personId,
        recordDateAfter: day(recordDateAfter),
        recordDateBefore: day(recordDateBefore),
      },
    ],
    head: titled('violation.description'),
    fields: lines(
      '检查人员 inspection.personName;检查时间 inspection.completeTime;检查类型 inspection.type InspectionType;违章性质 violation.type ViolationType;扣分 violator.deducted;处罚金额 violator.fines',
    ),
  },
  inspections: {
    ask: ({ personId, location, inspectDateAfter, inspectDateBefore, source }) => [
      '/quv-pla/extra/inspections/_query',
      {
        groupId: personInfo()?.unitId,
        page: 1,
        size: 60,
        inspectionType: source,
        personId,
        location,
        inspectDateAfter: day(inspectDateAfter),
        inspectDateBefore: day(inspectDateBefore),
      },
    ],
    head: titled('inspection.content'),
    fields: [
      { label: '违章条数', value: ({ violators }) => ((violators ?? []) as Row[]).length },
      ...lines('被检单位 inspection.coverGroupName;创建时间 inspection.createTime'),
    ],
  },
  plan: {
    ask: () => [
      '/quv-pla/extra/plans/_query',
      {
        personId: personInfo()?.id,
        groupId: personInfo()?.unitId,
        groupMode: 1,
        periodType: 'WHOLE',
        page: 1,
        size: 100,
      },
    ],
    head: titled('plan.content'),
    fields: lines('计划开始时间 plan.beginTime;计划结束时间 plan.endTime;作业地点 plan.location'),
  },
  workers: {
    ask: ({ planId }) => ['/quv-pla/plans/planId/workers', { planId }],
    head: titled('personName'),
    fields: [{ label: '单位', key: 'personGroupPathName' }],
  },
}

/** The rows come at once, from some servers as a list and from others as its items; of some lists only the first ones. */
export async function getRelated(query: Query): Promise<Result<Rows<Row>>> {
  const list = related[query.type ?? '']
  if (!list) return done({ rows: [], last: true })
  const [path, conditions] = list.ask(query)
  const reply = await get<Row[] | { items?: Row[]; total?: number } | undefined>(path, conditions)
  if (!reply.success) return reply
  const found = Array.isArray(reply.data) ? { items: reply.data } : reply.data
  return done(firstRows(found?.items ?? [], Number(conditions.size), found?.total ?? undefined))
}
