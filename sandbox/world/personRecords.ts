import { addDays, formatDate } from '../../src/common/public/dates'
import type { World } from '.'
import { addDictionaries } from './dictionaries'
import type { Person } from './people'
import { outsideTeamsOf } from './teams'
import { commandsOf, type Row } from './workflow'

addDictionaries('person', {
  OutTeamPool: 'INACTIVE 待用池;FREELY 自由池;WORKING 作业池;FORBIDDEN 禁入池;RETIRED 退出池',
  OutPersonPool: 'INACTIVE 待用池;FREELY 自由池;WORKING 作业池;FORBIDDEN 禁入池;RETIRED 退出池',
  Qualifications: '1 初中及以下;2 高中或中专;3 大专;4 本科;5 硕士及以上',
  PoliticalStatus: '01 中共党员;03 共青团员;13 群众',
  MainPersonClassification: '01 全民职工;02 集体职工;03 供电服务公司员工',
  PersonDiscriminator:
    'MAIN_PERSON 主业人员;OUT_PERSON 外包人员;SERVICE_PERSON 服务人员;DESIGN_PERSON 设计人员',
  PersonSkillGrade: '1 初级工;2 中级工;3 高级工;4 技师;5 高级技师',
  PersonSkillName: '1 助理工程师;2 工程师;3 高级工程师',
  PersonJobGrade: '1 一级;2 二级;3 三级',
  PersonOccupationGrade: '1 初级;2 中级;3 高级',
  PersonPositionCategory: 'WORKER 作业人员;TEAM_LEADER 班组长;DEPT_LEADER 部门负责人;UNIT_LEADER 单位领导',
  PersonTctpTitle: 'DIRECTOR 工作负责人;SIGNER 工作票签发人;LICENSOR 工作许可人',
  PersonEvidenceType:
    'SKILL_NAME 技术职称;OCCUPATION_GRADE 职业资格;JOB_GRADE 岗位能力认证;TCTP_TRAIN 三种人培训;HEALTH 健康证明',
  PersonCredentialType:
    'ELECTRICIAN_HIGH 高压电工作业证;ELECTRICIAN_LOW 低压电工作业证;HEIGHT 高处作业证;WELDING 焊接与热切割作业证;CRANE 起重作业证',
  ThirdCertificateType:
    'ELECTRICIAN_HIGH 高压电工;ELECTRICIAN_LOW 低压电工;HEIGHT 登高作业;WELDING 焊接;CRANE 起重',
  PersonCheckItem:
    'PHOTO_INVALID 头像不符合要求;INSURANCE_EXPIRED 保险已过期;EXAM_EXPIRED 安全考试已过期;HEALTH_EXPIRED 体检已过期',
  CompanyWorkerState: 'WORKING 在岗;LEFT 已离岗',
  TeamWorkerJob:
    'SKILLED_WORKER 技术工人;ANCILLARY_OFFICER 辅助人员;SAFETY_OFFICER 安全员;MATERIAL_HANDLER 材料员',
})

/** What a person has shown to be fit for the work. */
export interface Papers {
  credentials: Row[]
  insurances: Row[]
  exams: Row[]
  evidences: Row[]
  trainings: Row[]
  tctps: Row[]
  project?: Row
  /** Posts in the company, or teams before the present one. */
  history: Row[]
  /** Members of the record that only its own pages show. */
  more: Row
}

const fileOf = (kind: number, number: number) => `a${kind}${String(number).padStart(30, '0')}`
const certificates = ['ELECTRICIAN_HIGH', 'HEIGHT', 'WELDING']
const lessons = ['触电急救', '高处作业防护', '有限空间作业', '安全工器具使用', '工作票填写', '消防与逃生']

/** Whom the ticket system knows by a title from the beginning. */
const directs = ['director', 'leader', 'auditor', 'worker3', 'worker5', 'outside']
/** Whose archive is long. */
const diligent = 'worker3'
const bare = ['newcomer', 'crew22']

function makePapers(world: World, person: Person): Papers {
  const day = (days: number) => formatDate(addDays(new Date(world.since), days))
  const isMain = person.discriminator === 'MAIN_PERSON'
  const number = world.people.indexOf(person) + 1
  const titles = directs.includes(person.account) ? ['DIRECTOR', 'SIGNER'] : []
  const empty: Papers = {
    credentials: [],
    insurances: [],
    exams: [],
    evidences: [],
    trainings: [],
    tctps: [],
    history: [],
    more: { birthDate: '1996-04-12' },
  }
  if (bare.includes(person.account)) return empty

  const many = person.account === diligent ? 60 : 3
  const made = (count: number, make: (at: number) => Row) =>
    Array.from({ length: count }, (_, at) => ({ personId: person.id, ...make(at) }))
  return {
    credentials: isMain
      ? []
      : made(1 + (number % 3), at => ({
          type: certificates[at],
          code: `T4301${String(number).padStart(4, '0')}${at}`,
          obtainDate: day(-700 - at * 30),
          obtainAddress: '示例省应急管理厅',
          validityDate: day(at === 2 ? -20 : 400 - at * 120),
          attachmentId: fileOf(1, number * 10 + at),
        })),
    insurances: isMain
      ? []
      : made(2, at => ({
          name: at ? '平安意外险' : '安澜财险',
          code: `BX2026${String(number * 10 + at).padStart(6, '0')}`,
          validityDate: day(at ? -40 : 12 + number * 3),
          amount: 80,
          attachmentIds: [fileOf(2, number * 10 + at)],
          attachmentId: fileOf(2, number * 10 + at),
        })),
    exams: made(many, at => ({
      type: 'PERSON_PERMIT',
      name: at ? `${2026 - Math.floor(at / 12)} 年第 ${(at % 12) + 1} 次安全考试` : '安全准入考试',
      takeDate: day(-30 - at * 5),
      effectiveDate: day(-30 - at * 5),
      validityDate: day(335 - at * 5),
      score: 96 - (at % 9),
      qualified: 96 - (at % 9) >= 90,
      speciality: at % 2 ? `${person.speciality},02` : person.speciality,
      attachmentId: fileOf(3, number * 100 + at),
    })),
    evidences: [
      { type: 'SKILL_NAME', value: '2', valid: true },
      { type: 'TCTP_TRAIN', value: 'NONE', valid: true },
      { type: 'JOB_GRADE', value: '1', valid: false },
    ].map((evidence, at) => ({
      ...evidence,
      id: `Z${number}${at}`,
      personId: person.id,
      attachmentId: fileOf(4, number * 10 + at),
    })),
    trainings: made(many, at => ({
      content: `${lessons[at % lessons.length]}培训`,
      takeDate: day(-14 - at * 7),
    })),
    tctps: titles.map(title => ({
      title,
      workType: '0301',
      specialities: person.account === 'director' ? ['03', '02'] : ['03'],
      unitName: '云溪供电公司',
      validityDate: day(300),
    })),
    // Only who builds belongs to a project.
    project: person.speciality?.includes('08')
      ? {
          projectDeptId: 'X1',
          projectDeptName: '云溪 1 号输变电工程项目部',
          managementUnitName: '示例省电力建设公司',
          constructionUnitName: '示例省送变电第一工程公司',
          teamId: 'X1-0',
          teamName: '土建班',
        }
      : undefined,
    history: isMain
      ? [
          {
            organizationId: person.organisation?.id,
            organizationPathName: person.organisation?.pathName,
            joinedDate: '2021-07-01',
            state: 'WORKING',
          },
          {
            organizationPathName: '示例省电力公司/青岚供电公司/输电运检部',
            joinedDate: '2016-08-15',
            validityDate: '2021-06-30',
            state: 'LEFT',
          },
        ]
      : [
          {
            team: { name: '宏远电力施工二队' },
            worker: { entryDate: '2022-03-01', leaveDate: '2024-02-28' },
          },
        ],
    more: {
      birthDate: `${1976 + (number % 25)}-0${(number % 9) + 1}-15`,
      qualifications: String((number % 4) + 1),
      currentYearDeducted: number % 4,
      historicallyDeducted: (number % 4) + (number % 3),
      ...(isMain
        ? {
            productive: true,
            classification: '01',
            skillGrade: '3',
            skillName: '2',
            jobGrade: '2',
            title: '工程师',
            positionType: '配电线路工',
          }
        : {
            workTypes: ['0301'],
            healthCheckValidityDate: day(number % 5 ? 200 : -3),
            checkItem: number % 5 ? '' : 'HEALTH_EXPIRED,PHOTO_INVALID',
          }),
    },
  }
}

export function papersOf(world: World, person: Person): Papers {
  const all = world.part('papers', () => ({}) as Record<string, Papers>)
  return (all[person.id] ??= makePapers(world, person))
}

/** Papers that end say whether they are still in force. */
export const inForce = (rows: Row[], now: number): Row[] =>
  rows.map(row => ({
    ...row,
    valid: row.valid ?? String(row.validityDate) >= formatDate(new Date(now)),
  }))

export const titlesOf = (world: World, person: Person, now = world.since): Row[] =>
  inForce(papersOf(world, person).tctps, now).filter(tctp => tctp.valid)

/** The person as the person service tells of it. */
export function personRecord(world: World, person: Person): Row {
  const { id, name, sex, photoId, politicalStatus, speciality = '', phone, idNumber, account } = person
  const { more } = papersOf(world, person)
  return {
    id,
    name,
    sex,
    photoId,
    politicalStatus,
    speciality,
    specialities: speciality.split('|').filter(Boolean),
    discriminator: person.discriminator,
    pool: person.pool,
    positionCategory: person.positionCategory,
    contactPhone: phone,
    phone,
    idNumber,
    userAccount: account,
    qrCode: `RY:${account}`,
    ...more,
    workType: (more.workTypes as string[] | undefined)?.[0],
  }
}

/** The outside team in which a person works now. */
export function membershipOf(world: World, person: Person): Row | undefined {
  const team = outsideTeamsOf(world).find(each => each.id === person.team?.id)
  if (!team) return undefined
  const admission = commandsOf(world).findLast(
    each => each.defineKey === 'OUT_WORKER_PERMIT' && each.command.personId === person.id,
  )
  const { job, groupId } = person.membership ?? {}
  return {
    team,
    worker: {
      id: `W${person.id.slice(1)}`,
      groupName: (team.groups as Row[]).find(group => group.id === groupId)?.name ?? '',
      entryDate: admission?.endTime?.slice(0, 10) ?? formatDate(addDays(new Date(world.since), -200)),
      job: job ?? 'SKILLED_WORKER',
      manager: team.leaderId === person.id,
    },
    processInstanceId: admission?.processInstanceId,
  }
}

/** What the reviewers of an admission read: who wants to join which team. */
export function admission(world: World, person: Person, team: Row, more: Row = {}): Row {
  const { credentials, more: record } = papersOf(world, person)
  return {
    name: person.name,
    personId: person.id,
    personName: person.name,
    personPool: person.pool,
    credentialTypes: inForce(credentials, world.since)
      .filter(credential => credential.valid)
      .map(credential => credential.type),
    currentDeducted: record.currentYearDeducted ?? 0,
    currentYearDeducted: record.currentYearDeducted ?? 0,
    teamId: team.id,
    teamName: team.name,
    speciality: person.speciality,
    character: team.character,
    ...more,
  }
}
