import { addDays, formatDate } from '../../src/common/public/dates'
import type { World } from '.'
import { companyPapers } from './companies'
import { declaration, declarationStages } from './declarations'
import { leaderViolationsOf } from './leaderViolations'
import { admission, papersOf } from './personRecords'
import { namesOf } from './publishing'
import { papersFor } from './seedFieldwork'
import { outsideTeamsOf } from './teams'
import { ticketsOf } from './tickets'
import { seedViolations } from './violations'
import { byAccount, commit, draft, end, timeOf, type Row } from './workflow'

const hour = 3_600_000

/** A plan for the coming days, as its author filled it in. */
function planForm(world: World, content: string, risk: number): Row {
  const director = byAccount(world, 'director')
  const day = (offset: number) => formatDate(addDays(new Date(world.since), offset))
  const unit = world.organisations.find(each => each.pathName.endsWith('云溪供电公司'))!
  const department = world.organisations.find(each => each.pathName.endsWith('云溪供电公司/配电运检部'))!
  return {
    declareGroupId: director.organisation?.id,
    directorId: director.id,
    creatorId: director.id,
    location: '云溪镇 10kV 西线 18 号杆',
    content,
    plaAbstract: content,
    speciality: '03',
    workType: '0301',
    workCharacter: '01',
    voltage: '22',
    riskLevel: risk,
    gridRiskLevel: '09',
    electricMode: 'POWER_CUT_WORKING',
    dataSource: 'QUV',
    rushRepair: false,
    risks: [],
    workers: ['member', 'worker1'].map(account => {
      const { id, name } = byAccount(world, account)
      return { id, personId: id, name }
    }),
    dailyRisks: [1, 2].map(offset => ({
      effectiveTime: `${day(offset)} 00:00:00`,
      riskLevel: risk,
      proceduresIds: [],
      isHighRisk: risk <= 3,
    })),
    inspectors: [],
    ...papersFor(risk),
    cameras: [],
    equipmentOwnerId: department.id,
    equipmentOwnerPathName: department.pathName,
    managementUnitId: unit.id,
    managementUnitName: unit.name,
    constructionUnitId: department.id,
    constructionUnitName: department.name,
    beginTime: `${day(1)} 08:30:59`,
    endTime: `${day(2)} 17:30:59`,
    periodType: 'WEEKLY',
    createBy: 'WEEK',
  }
}

/** What was applied for before the world began: some waits, some is decided. */
export function seedApplications(world: World): void {
  const ago = (hours: number) => world.since - hours * hour
  const apply = (kind: string, by: string, deciders: string[], form: Row, hours: number) => {
    const command = draft(world, kind, form, namesOf(world, form), byAccount(world, by).id, ago(hours))
    commit(
      command,
      deciders.map(account => byAccount(world, account)),
      ago(hours),
    )
    return command
  }
  const contents = ['更换 10kV 避雷器三组', '台区低压线路改造', '柱上开关检修']
  contents.forEach((content, at) =>
    apply('PLAN_PUBLISH', 'director', ['auditor'], planForm(world, content, 5 - at), 5 - at),
  )
  const rejected = apply('PLAN_PUBLISH', 'director', ['auditor'], planForm(world, '跨越架搭设', 3), 30)
  end(rejected, '拒绝', ago(28), '缺少现场勘察记录')

  const company = {
    name: '恒立电力工程公司',
    legalPerson: '马建国',
    classification: 'POWER',
    registeredRegion: '云溪市',
    shortName: '恒立电力',
    registeredCapital: '5000万元',
    establishDate: '2012-05-18',
    teamNum: 3,
    personNum: 46,
    ...structuredClone(companyPapers),
  }
  apply('OUT_COMPANY_PERMIT', 'outside', ['leader'], { ...company, name: '宏远电力建设公司' }, 6)
  end(apply('OUT_COMPANY_PERMIT', 'outside', ['leader'], company, 90), '同意', ago(70))
  const team = {
    name: '恒立电力施工二队',
    character: 'SPECIALITY',
    personNum: 12,
    speciality: ['02', '03'],
    leaderName: '马大勇',
    companyName: company.name,
    contracts: [{ name: '2027 年配网施工框架合同', beginDate: '2027-01-01', endDate: '2027-12-31' }],
  }
  apply('OUT_TEAM_PERMIT', 'outside', ['leader'], team, 4)
  apply('TEAM_ALTER', 'outside', ['leader'], team, 4)
  const organisation = {
    name: '云溪迎峰度夏保电指挥部',
    oldValidityDate: timeOf(world.since).slice(0, 10),
    validityDate: formatDate(addDays(new Date(world.since), 60)),
    creatorName: byAccount(world, 'auditor').name,
  }
  apply('MAIN_ORGANIZATION_DEFER', 'auditor', ['leader'], organisation, 8)
  const declare = (people: [string, string][], hours: number) => {
    const form = declaration(
      byAccount(world, 'director'),
      people.map(([account, title]) => [byAccount(world, account), title]),
    )
    const command = draft(world, 'PERSON_TCTP_DECLARE', form, {}, byAccount(world, 'director').id, ago(hours))
    commit(command, [byAccount(world, 'leader')], ago(hours), declarationStages[0])
    return command
  }
  declare(
    [
      ['worker1', 'DIRECTOR'],
      ['worker1', 'SIGNER'],
      ['worker2', 'DIRECTOR'],
      ['member', 'LICENSOR'],
    ],
    9,
  )
  end(declare([['worker4', 'DIRECTOR']], 60), '拒绝', ago(50), '培训证书已过期')
  const [ownTeam, otherTeam] = outsideTeamsOf(world)
  for (const [account, hours] of [
    ['newcomer', 3],
    ['crew2', 5],
    ['crew3', 6],
  ] as const)
    apply(
      'OUT_WORKER_PERMIT',
      account,
      ['leader'],
      admission(world, byAccount(world, account), hours === 3 ? ownTeam! : otherTeam!),
      hours,
    )
  const [outside, mover] = [byAccount(world, 'outside'), byAccount(world, 'worker4')]
  end(
    apply('OUT_WORKER_PERMIT', 'outside', ['leader'], admission(world, outside, ownTeam!), 5000),
    '同意',
    ago(4990),
  )
  // The to-do list shows these two once they are decided.
  const moved = apply(
    'MAIN_WORKER_CREATE',
    'auditor',
    ['leader'],
    {
      personId: mover.id,
      personName: mover.name,
      oldOrganizationPathName: mover.organisation?.pathName,
      organizationPathName: byAccount(world, 'director').organisation?.pathName,
      validityDate: formatDate(addDays(new Date(world.since), 365)),
      score: 2,
      attachmentIds: [`a6${'0'.repeat(30)}`],
      remark: '配电一班人员不足，调入支援迎峰度夏',
    },
    12,
  )
  end(moved, '同意', ago(10))
  const altered = draft(
    world,
    'PERSON_ALTER',
    {
      healthCheckValidityDate: formatDate(addDays(new Date(world.since), 360)),
      attachmentIds: [`a6${'1'.repeat(30)}`],
      credentials: papersOf(world, outside).credentials,
    },
    { name: outside.name, userAccount: outside.account, teamName: outside.team?.name },
    outside.id,
    ago(11),
  )
  commit(altered, [byAccount(world, 'leader')], ago(11))
  end(altered, '同意', ago(9))
  seedViolations(world)
  const { corrections: _, ...headquarters } = leaderViolationsOf(world).find(each => each.appealTime)!
  const appeal = { ...headquarters, reason: '视频中的人员已离开作业面' }
  end(
    apply('VIOLATION_APPEAL_LEADER', 'supervisor', ['supervisor'], appeal, 100),
    '拒绝',
    ago(80),
    String(headquarters.refuseReviewComments),
  )
  // The newest ticket still waits for its signature.
  const tickets = ticketsOf(world).filter(ticket => ticket.planId)
  tickets.forEach((ticket, at) => {
    const { id: ticketId, location, content, directorName, beginTime, endTime } = ticket
    const form = { ticketId, location, content, directorName, beginTime, endTime }
    const hours = tickets.length - at
    const signing = apply('TICKET_SIGN', 'director', ['auditor'], form, hours)
    if (hours > 1) end(signing, '同意', ago(hours - 1), '安全措施正确完备')
  })
}
