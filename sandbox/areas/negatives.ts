import { formatDate } from '../../src/common/public/dates'
import { refuse, route, type Call } from '../server/routes'
import { countedViolators, negativesOf, type Negative } from '../world/negatives'
import { outsideCompaniesOf } from '../world/companies'
import { outsideTeamsOf } from '../world/teams'
import { inspectionOf, violationsOf } from '../world/violations'
import { timeOf, type Row } from '../world/workflow'
import { checkFiles, idsIn } from './files'
import { anyOf, pageOf, personOf } from './people'
import { addModel, columnsOf } from './statistics'

const logOf = ({ world }: Call) => world.part('negativeLog', () => [] as Row[])
function note(call: Call, dataId: string, describe: string): void {
  const { account: operatorAccount, name: operatorName } = call.person
  logOf(call).unshift({ dataId, describe, operatorAccount, operatorName, createTime: timeOf(call.now) })
}
route('GET', '/quv-pla/operationLog/query/page', call =>
  pageOf(
    logOf(call).filter(entry => call.query.logType === '03' && entry.dataId === call.query.dataId),
    call.query,
  ),
)

// --- persons and teams -----------------------------------------------------------------------------------------------

/** This year's violations of a person. */
function deductedOf({ world, now }: Call, personId: string): Row[] {
  const year = formatDate(new Date(now)).slice(0, 4)
  return countedViolators(world)
    .filter(each => each.personId === personId && String(each.commitTime).startsWith(year))
    .map(({ violationId, personName, commitTime, deducted, fines }) => {
      const violation = violationsOf(world).find(({ id }) => id === violationId)!
      return {
        name: personName,
        personId,
        completeTime: inspectionOf(world, violation)?.completeTime ?? commitTime,
        type: violation.inspectionType,
        description: violation.description,
        violationType: violation.type,
        dutyType: '直接责任',
        deducted,
        fines,
      }
    })
    .reverse()
}
route('GET', '/quv-pla/extra/violators/current/deducted/_query', call =>
  pageOf(deductedOf(call, call.query.personId ?? ''), call.query),
)

addModel('PLA_NEGATIVE', {
  fields: columnsOf({
    NAME: '姓名',
    GROUP_PATH_NAME: '组织机构',
    SPECIALITY: '专业',
    STATE: '状态',
    RANK: '级别',
    NUM: '纳入次数',
    CONFIRM_TIME: '纳入时间',
    ID: '',
    PERSON_ID: '',
    YEAR_NUM: '',
    VIOLATIONS_NUMBER: '',
    CURRENT_YEAR_DEDUCTED: '',
    START_DATE: '',
    STOP_DATE: '',
  }),
  records(call) {
    const { world, query } = call
    const { GROUP_ID = '', PERSON_UNIT_NAME = '', PERSON_TEAM_NAME = '', TIME = '' } = query
    const [first = '', last = '9'] = TIME.split(' ~ ')
    const people = negativesOf(world).filter(({ negativeType }) => negativeType === 'PEOPLE')
    return people.flatMap(entry => {
      const { organisation, team, pool, discriminator, speciality } = personOf(world, entry.personId)
      const place = organisation?.pathName ?? `${team?.companyName}/${team?.name}`
      const confirmTime = String(entry.confirmTime)
      const fits =
        (!organisation || organisation.path.includes(GROUP_ID)) &&
        place.includes(PERSON_UNIT_NAME) &&
        place.includes(PERSON_TEAM_NAME) &&
        anyOf(pool, query.POOL?.replaceAll('~', ',')) &&
        anyOf(discriminator, query.DISCRIMINATOR) &&
        confirmTime >= first &&
        confirmTime <= last
      if (!fits) return []
      const own = people.filter(({ personId }) => personId === entry.personId)
      const violations = deductedOf(call, entry.personId)
      const year = timeOf(call.now).slice(0, 4)
      return {
        ID: entry.id,
        PERSON_ID: entry.personId,
        NAME: entry.name,
        GROUP_PATH_NAME: place,
        SPECIALITY: speciality,
        STATE: entry.state,
        RANK: entry.rank,
        NUM: own.length,
        YEAR_NUM: own.filter(({ startDate }) => startDate.startsWith(year)).length,
        VIOLATIONS_NUMBER: violations.length,
        CURRENT_YEAR_DEDUCTED: violations.reduce((sum, { deducted }) => sum + Number(deducted ?? 0), 0),
        CONFIRM_TIME: confirmTime,
        START_DATE: entry.startDate,
        STOP_DATE: entry.stopDate,
      }
    })
  },
})

route('GET', '/quv-pla/extra/negatives/_query', ({ world, query }) =>
  pageOf(
    negativesOf(world).filter(
      ({ negativeType, name, ranksName }) =>
        (!query.negativeType || negativeType === query.negativeType) &&
        String(name).includes(query.name ?? '') &&
        String(ranksName ?? '').includes(query.ranksName ?? ''),
    ),
    query,
  ),
)
route('GET', '/quv-pla/extra/negatives/_query/personId/_person_id', ({ world, query }) =>
  negativesOf(world).filter(
    ({ negativeType, personId }) => negativeType === 'PEOPLE' && personId === query.personId,
  ),
)
const entryOf = ({ world, query }: Call): Negative =>
  negativesOf(world).find(({ id }) => id === query.negativeId) ?? refuse(404, '负面清单记录不存在')
route('GET', '/quv-pla/extra/negatives/_query/negativeId', entryOf)

const proofs: Record<string, string> = { examAttachmentId: '安规考试', educationAttachmentId: '安全教育' }
route('GET', '/quv-pla/extra/enclosure/negativeId/attachmentId/type', call => {
  const { type = '', attachmentId } = call.query
  const entry = entryOf(call)
  if (entry.personId !== call.person.id) refuse(403, '需本人上传')
  if (!proofs[type] || !attachmentId) refuse(400, '附件不能为空')
  checkFiles(call, attachmentId)
  entry[type] = attachmentId
  note(call, entry.id, `上传${proofs[type]}附件`)
  return { success: true, message: '提交成功' }
})
const isSafetyDept = ({ person }: Call) => person.roleCodes.join().includes('SAFETY_DEPT')
route('GET', '/quv-pla/extra/negative/negativeId', call => {
  const entry = entryOf(call)
  if (!isSafetyDept(call)) refuse(403, '只有安监部门可以解除负面清单')
  if (entry.state !== 'STOP_WORK') refuse(400, '该记录已解除')
  if (formatDate(new Date(call.now)) < entry.stopDate) refuse(400, '未到解除时间')
  Object.assign(entry, { state: 'RESUME_WORK', eliminateTime: timeOf(call.now) })
  if (entry.negativeType === 'TEAM')
    for (const team of outsideTeamsOf(call.world)) if (team.name === entry.name) team.pool = 'FREELY'
  note(call, entry.id, '解除停岗状态')
  return { success: true, message: '解除成功' }
})

// --- companies -------------------------------------------------------------------------------------------------------

const companyEntries = ({ world }: Call) =>
  world.part('companyNegatives', () => {
    const day = (days: number) => timeOf(world.since + days * 86_400_000)
    return outsideCompaniesOf(world)
      .slice(0, 3)
      .map(({ id, name }, at): Row => ({
        id: `E${at + 1}`,
        dataId: id,
        dataName: name,
        state: at === 2 ? 'RESUME_WORK' : 'STOP_WORK',
        areaName: '云溪',
        levelName: at ? '市级' : '省级',
        teamNames: `${String(name).slice(0, 2)}电力施工一队`,
        currentYearDeducted: 24 - at * 6,
        name: '沈安',
        groupPathName: '示例省电力公司/云溪供电公司/安全监察部',
        createTime: day(-30 - at * 20),
        eliminateTime: at === 2 ? day(-20) : '',
        attachmentIds: at === 2 ? [`b1${'0'.repeat(30)}`] : [],
        receiveAttachmentIds: at === 1 ? [] : [`b2${'0'.repeat(30)}`],
      }))
  })
addModel('PLA_NEGATIVE_COMPANY', {
  fields: columnsOf({
    DATA_NAME: '企业名称',
    LEVEL_NAME: '惩处范围',
    RELEASE_UNIT_NAME: '发布单位',
    AREA_NAME: '责任区域',
    STATE: '状态',
    DATA_ID: '',
    RELEASE_TIME: '',
    CREATE_TIME: '',
    ELIMINATE_TIME: '',
  }),
  records: call =>
    companyEntries(call).map(entry => ({
      DATA_ID: entry.dataId,
      DATA_NAME: entry.dataName,
      LEVEL_NAME: entry.levelName,
      AREA_NAME: entry.areaName,
      RELEASE_UNIT_NAME: entry.groupPathName,
      RELEASE_TIME: entry.createTime,
      CREATE_TIME: entry.createTime,
      ELIMINATE_TIME: entry.eliminateTime,
      STATE: entry.state,
    })),
})
route('GET', '/quv-otp/new_negative_query/detail', call =>
  companyEntries(call).filter(({ dataId }) => dataId === call.query.dataId),
)
/** An entry that is not released yet, for those who may release it. */
function openEntryOf(call: Call): Row {
  if (!call.person.powerPC.includes('NEG:DATA:DEL')) refuse(403, '没有解除负面清单的权限')
  const entry =
    companyEntries(call).find(({ id }) => id === call.query.id) ?? refuse(404, '负面清单记录不存在')
  return entry.state === 'STOP_WORK' ? entry : refuse(400, '该记录已解除')
}
const filesIn = ({ body }: Call) => idsIn(Object.values(body))
route('POST', '/quv-otp/new_negative/del/id', call => {
  const released = { state: 'RESUME_WORK', eliminateTime: timeOf(call.now), attachmentIds: filesIn(call) }
  Object.assign(openEntryOf(call), released)
  return { success: true, message: '解除成功' }
})
route('POST', '/quv-otp/new_negative/secure/id', call => {
  const entry = openEntryOf(call)
  if (!filesIn(call).length) refuse(400, '附件不能为空')
  checkFiles(call, filesIn(call))
  entry.attachmentIds = filesIn(call)
  return { success: true, message: '提交成功' }
})
