import type { Organisation } from './organisations'

export interface Person {
  id: string
  /** The same person in the account and message services. */
  userId: string
  account: string
  password: string
  name: string
  phone: string
  idNumber: string
  sex: string
  discriminator: 'MAIN_PERSON' | 'OUT_PERSON' | 'SERVICE_PERSON' | 'DESIGN_PERSON'
  pool: string
  politicalStatus?: string
  speciality?: string
  positionCategory: string
  photoId?: string
  checkItems: string[]
  oauthCheckItems: string[]
  organisation?: Organisation
  team?: { id: string; name: string; companyId?: string; companyName?: string }
  /** The role in an outside team, and the group: `job`, `manager`, `groupId`. */
  membership?: Record<string, unknown>
  roles: string[]
  roleCodes: string[]
  power: string[]
  powerPC: string[]
  /** Where the person stands, in WGS-84. */
  position: [number, number]
}

const everyone = [
  'PROBLEM:VIEW',
  'HELP:VIEW',
  'RISKS:VIEW',
  'VIOLATIONLIBRARY:VIEW',
  'PHONE:VIEW',
  'COORDINATESCENE:VIEW',
]
const field = ['DAILYGROUP:QUERY', 'PLAN:REPORT', 'PLANSTATE:REPORT', 'GQJ:VIEW', 'CAMARASCENE:VIEW']
/** Of everybody who works in a team. */
export const workerPower = [...everyone, ...field]
const planning = ['PLANINFO:MODIFY', 'PERSON:VIEW', 'CAR:NEW', 'GROUPMAN:MODIFY']
const inspecting = [
  'CAMARASCENE:VIEW',
  'DAILYPLA:QUERY',
  'DAYINSPECTOR:QUERY',
  'DAILYPLA:NEW',
  'INSPECTIONS:QUERY',
  'INSPECTIONS:NEW',
  'VIOLATIONPEOPLE:VIEW',
]
const leading = [
  'REPORT_APP:VIEW',
  'DUTYPLA:QUERY',
  'DUTYMANAGE:QUEY',
  'LOGIN:REPORT',
  'COMPANY:VIEW',
  'PERSONEXAMINE:QUERY',
  'ORGTCTPS:VIEW',
  'PERSONBLACK:VIEW',
  'BUSINESSBLACK:VIEW',
]
const statistics = [
  'OTP_COMPANY',
  'COMCREDENTIALS:MODIFY',
  'OTP_TEAM',
  'PLA_TICKET',
  'PLA_PLAN',
  'PLA_INSPECTION',
  'PLA_NEGATIVE',
  'VIDEO_CONDITION',
  'DAILYPLA:NEW',
  'DAYINSPECTOR:NEW',
]

type Sketch = Partial<Person> & Pick<Person, 'account' | 'name'> & { at?: string }

/** Sandbox password of every person; the README names the accounts. */
export const password = 'Anquan#2469'

const sketches: Sketch[] = [
  {
    account: 'director',
    name: '周明远',
    at: '云溪供电公司/配电运检部/配电一班',
    roles: ['MAIN_DIRECTOR'],
    power: [...everyone, ...field, ...planning],
    powerPC: ['PLA_TICKET'],
    positionCategory: 'WORKER',
  },
  {
    account: 'member',
    name: '林小川',
    at: '云溪供电公司/配电运检部/配电一班',
    roles: ['MAIN_WORKER'],
    power: workerPower,
  },
  {
    account: 'supervisor',
    name: '沈安',
    at: '云溪供电公司/安全监察部',
    roles: ['MAIN_SAFETY_OFFICER'],
    roleCodes: ['QUV_SAFETY_DEPT'],
    power: [
      ...everyone,
      ...inspecting,
      'PLAN:REPORT',
      'PLANSTATE:REPORT',
      'PLANINFO:MODIFY',
      'PERSON:VIEW',
      'PERSONBLACK:VIEW',
      'BUSINESSBLACK:VIEW',
    ],
    powerPC: [...statistics, 'NEG:DATA:DEL'],
  },
  {
    account: 'leader',
    name: '顾长河',
    at: '云溪供电公司/配电运检部',
    roles: ['MAIN_LEADER'],
    roleCodes: ['CONTROL_CENTER_MANAGER'],
    positionCategory: 'UNIT_LEADER',
    power: [...everyone, ...field, ...planning, ...inspecting, ...leading],
    powerPC: statistics,
  },
  {
    account: 'auditor',
    name: '程审之',
    at: '云溪供电公司/配电运检部',
    roles: ['MAIN_MANAGER'],
    power: [...everyone, ...field, ...planning, ...inspecting],
    powerPC: statistics,
  },
  {
    account: 'outside',
    name: '马大勇',
    discriminator: 'OUT_PERSON',
    team: {
      id: 'T0000000000000000000000000000001',
      name: '恒立电力施工一队',
      companyId: 'K1',
      companyName: '恒立电力工程公司',
    },
    power: [...everyone, ...field, 'COMPANY:VIEW', 'INSPECTIONS:NEW', 'DUTYPLA:QUERY'],
  },
  {
    account: 'newcomer',
    name: '吴新',
    discriminator: 'OUT_PERSON',
    pool: 'INACTIVE',
    photoId: undefined,
    power: ['COMPANY:VIEW'],
  },
  {
    account: 'worker1',
    name: '陈立',
    at: '云溪供电公司/配电运检部/配电一班',
    power: workerPower,
  },
  {
    account: 'worker2',
    name: '郑伟',
    at: '云溪供电公司/配电运检部/配电一班',
    power: workerPower,
  },
  {
    account: 'worker3',
    name: '何平',
    at: '云溪供电公司/配电运检部/配电二班',
    power: workerPower,
  },
  {
    account: 'worker4',
    name: '孙宁',
    at: '云溪供电公司/配电运检部/配电二班',
    power: workerPower,
    powerPC: ['PLA_NEGATIVE'],
  },
  {
    account: 'worker5',
    name: '周明',
    at: '青岚供电公司/配电运检部/配电一班',
    power: workerPower,
  },
  {
    account: 'retired',
    name: '魏国平',
    discriminator: 'OUT_PERSON',
    pool: 'RETIRED',
    power: [...everyone, 'COMPANY:VIEW'],
  },
  {
    account: 'service',
    name: '高远',
    discriminator: 'SERVICE_PERSON',
    speciality: '03|08',
    team: { id: '', name: '', companyId: 'K3', companyName: '诚达劳务公司' },
    power: [...everyone, ...field, 'COMPANY:VIEW'],
  },
  {
    account: 'design',
    name: '苏晴',
    discriminator: 'DESIGN_PERSON',
    pool: 'FREELY',
    sex: '2',
    speciality: '16',
    power: [...everyone, 'COMPANY:VIEW'],
  },
  // More of them than a page of a list holds.
  ...'罗强 姚刚 丁磊 范伟 石磊 龚勇 万鹏 段辉 雷鸣 侯斌 龙飞 史建 陶亮 黎明 贺军 顾凯 毛宁 郝帅 邵华 钱进 严冬 康健'
    .split(' ')
    .map((name, at): Sketch => ({
      account: `crew${at + 1}`,
      name,
      discriminator: 'OUT_PERSON',
      pool: 'FREELY',
      power: [...everyone, 'COMPANY:VIEW'],
    })),
  {
    account: 'officer',
    name: '秦严',
    at: '云溪供电公司/配电运检部',
    roles: ['MAIN_SAFETY_OFFICER'],
    power: [...everyone, ...inspecting],
    powerPC: statistics,
  },
  {
    account: 'adviser',
    name: '陆知行',
    at: '云溪供电公司/安全监察部',
    roles: ['MAIN_SAFETY_OFFICER'],
    roleCodes: ['QUV_SAFETY_DEPT'],
    power: [...everyone, 'PROBLEM:MODIFY'],
  },
  {
    account: 'tester',
    name: '方谨',
    at: '云溪供电公司/配电运检部',
    power: workerPower,
  },
  {
    account: 'province',
    name: '韩若冰',
    at: '示例省电力公司',
    positionCategory: 'UNIT_LEADER',
    power: [...everyone, ...field, ...leading],
    powerPC: statistics,
  },
]

export function makePeople(organisations: Organisation[]): Person[] {
  return sketches.map(({ at, ...sketch }, index) => {
    const organisation = at ? organisations.find(each => each.pathName.endsWith(at)) : undefined
    const number = String(index + 1).padStart(2, '0')
    return {
      id: `P${number.padStart(31, '0')}`,
      userId: `U${number.padStart(31, '0')}`,
      password,
      phone: `139000000${number}`,
      idNumber: `9901011990010100${number}`.slice(0, 18),
      sex: '1',
      discriminator: 'MAIN_PERSON',
      pool: 'WORKING',
      politicalStatus: '01',
      speciality: '03',
      photoId: `f0${number.padStart(30, '0')}`,
      positionCategory: 'WORKER',
      checkItems: [],
      oauthCheckItems: [],
      organisation,
      team:
        organisation?.classification === 'TEAM'
          ? { id: organisation.id, name: organisation.name }
          : undefined,
      roles: [],
      roleCodes: [],
      power: [],
      powerPC: [],
      position: [112.1 + index * 0.002, 28.2 + index * 0.0015],
      ...sketch,
    }
  })
}
