import type { World } from '.'
import { fieldworkOf, type WholePlan } from './fieldwork'
import type { Row } from './workflow'

export interface Ticket extends Row {
  id: string
  ticketNo: string
  /** The whole plan that it is bound to. */
  planId?: string
}

interface Sketch {
  /** Which plan it was written for, and whether it is bound to it. */
  plan: number
  bound?: false
  number: string
  species: string
  more: (plan: WholePlan) => Row
}

const minute = (time: string, clock: string) => `${time.slice(0, 10)} ${clock}`

/** One ticket of each source and form, and some that still have to be bound. */
const sketches: Sketch[] = [
  {
    plan: 0,
    number: '云配停操2026-12-0046',
    species: '道闸操作票',
    more: plan => ({
      dataSource: 'KRD',
      workCharacter: '03',
      mc: '配电倒闸操作票',
      ssdsmc: '云溪供电公司',
      ph: '云配停操2026-12-0046',
      flrmc: '程审之',
      slrmc: plan.directorName,
      flsj: minute(plan.beginTime, '08:05'),
      czkgsj: minute(plan.beginTime, '08:10'),
      czjssj: minute(plan.beginTime, '08:25'),
      aijxgznr: '拉开东线 22 号杆联络开关',
      content: minute(plan.beginTime, '08:22'),
      bz: '无',
      czrmc: '林小川',
      jhrmc: plan.directorName,
      zbfzrmc: '沈安',
      dd: '合格',
      sprmc: '沈安',
    }),
  },
  {
    plan: 0,
    number: '云配一票2026-12-0031',
    species: '配电第一种工作票',
    more: () => ({
      dataSource: 'VTRS',
      category: '01',
      workCharacter: '01',
      groundwireCount: 2,
      remark: '与调度核对停电范围后开工',
      vtrsGzpTowerViews: [{ sbmc: '10kV 东线 22 号杆' }, { sbmc: '10kV 东线 24 号杆' }],
    }),
  },
  {
    plan: 1,
    number: '云低票2026-12-0117',
    species: '低压工作票',
    more: plan => ({
      dataSource: 'QUV',
      category: '03',
      workCharacter: '040515',
      retainedLiveParts: '1 号台区低压母线',
      otherSmap: '工作地点设专人监护',
      openTime: minute(plan.beginTime, '07:30'),
    }),
  },
  {
    plan: 2,
    number: '云工卡2026-12-0008',
    species: '工作卡',
    more: () => ({
      dataSource: 'QUV',
      category: 'K01',
      workCharacter: '040101',
      customerName: '云溪纺织厂',
    }),
  },
  {
    plan: 2,
    number: '云基建2026-12-0003',
    species: '基建作业票',
    more: plan => ({
      dataSource: 'ZYLEX',
      ticketname: '输变电工程施工作业票',
      engineeringname: '工业路箱变增容工程',
      operationticketnumber: '云基建2026-12-0003',
      buildingmanagement: '云溪供电公司',
      supersdept: '中衡监理公司',
      construction: '恒立电力工程公司',
      constructionteam: '恒立电力施工一队',
      risklevel: '三',
      retestingrisklevel: '三级',
      rocedure: '设备吊装，箱变基础以上部分',
      joblocation: plan.location,
      plannedstartuptime: minute(plan.beginTime, '08:30'),
      scheduledcompletiontime: minute(plan.endTime, '17:30'),
      executionschemename: '箱变吊装施工方案',
      numberofconstructionworkers: 6,
      technicalessentialsofthescheme: '一台 25 吨汽车吊，单钩起吊，设两根控制绳',
      nameofpersonincahrgeofwork: plan.directorName,
      safetyguardian: '沈安',
      constructiontechnicians: '郑伟',
      otherconstructiontechnicians: '陈立、孙宁、高远',
      mainrisks: '物体打击、机械伤害',
      conditions: [
        { checkname: '施工方案已审批并交底', checkchooseflag: 1 },
        { checkname: '起重机械检验合格', checkchooseflag: '1' },
        { checkname: '夜间照明', checkchooseflag: 0 },
      ],
      controlmeasures: '按施工方案设置吊装区域并由专人指挥',
      changes: '无',
      supplementarymeasures: '无',
    }),
  },
  {
    plan: 3,
    number: '云配二票2026-12-0054',
    species: '配电第二种工作票',
    more: () => ({ dataSource: 'QUV', category: '02', workCharacter: '040511' }),
  },
  ...[4, 5, 0, 1].map((plan, at): Sketch => ({
    plan,
    bound: false,
    number: `云配一票2026-12-00${40 + at}`,
    species: '配电第一种工作票',
    more: () => ({ dataSource: at % 2 ? 'VTRS' : 'KRD', category: '01', workCharacter: '01' }),
  })),
]

/** What the statistics call the categories: tickets of marketing, first tickets, cards. */
const kinds: Record<string, string> = { '01': 'B01', '03': 'D01', K01: 'K01' }

/** Times as ticket systems write them, and the team in one text. */
const shared = (plan: WholePlan): Row => ({
  status: plan.state === 'COMPLETED' ? 'ARCHIVED' : plan.state === 'WORKING' ? 'WAIT_END' : 'WAIT_PERMISSION',
  type: plan.electricMode === 'POWER_CUT_WORKING' ? '1' : '2',
  groupId: plan.groupId,
  groupPath: plan.groupPath,
  workUnitName: plan.groupPathName,
  teamName: plan.groupName,
  directorId: plan.directorId,
  directorName: plan.directorName,
  members: plan.workers.map(worker => worker.personName).join('、'),
  memberCount: plan.workers.length,
  location: plan.location,
  content: plan.content,
  beginTime: minute(plan.beginTime, '08:30:00'),
  endTime: minute(plan.endTime, '17:30:00'),
  signerName: '程审之',
  signTime: minute(plan.beginTime, '07:40'),
})

export const ticketsOf = (world: World): Ticket[] =>
  world.part('tickets', () =>
    sketches.map(({ plan: at, bound, number, species, more }, index): Ticket => {
      const plan = fieldworkOf(world).plans[at]!
      const own = more(plan)
      return {
        ...shared(plan),
        id: `GZP${index + 1}`,
        ticketNo: number,
        species,
        planId: bound === false ? undefined : plan.id,
        kind: kinds[String(own.category)],
        ...own,
      }
    }),
  )
