import { personInfo } from '@/common/session'
import { getIsLeader, havePower, havePowerPC } from './permissions'

type Gate = () => boolean
const mobile =
  (...codes: string[]): Gate =>
  () =>
    codes.every(havePower)
const role =
  (...codes: string[]): Gate =>
  () =>
    codes.every(havePowerPC)
const both =
  (...gates: Gate[]): Gate =>
  () =>
    gates.every(gate => gate())
export const isOwnStaff: Gate = () => personInfo()?.discriminator !== 'OUT_PERSON'

const orange = '#ffa752'
const green = '#1bbd81'
const blue = '#60a5ff'
const red = '#ff6f66'
const violet = '#ce92ff'

type Row = [
  gate: Gate,
  text: string,
  url: string,
  menuStr: string,
  image: string,
  color?: string,
  noLeaderUrl?: string,
]

const supplies = (kind: number) => `/pages/into/wmq/navigation/navigation?type=${kind}`

/** The entries of the workbench, and who sees them. */
export const menuTable: [title: string, rows: Row[]][] = [
  [
    '作业队伍',
    [
      [mobile('COMPANY:VIEW'), '承包商准入', '/pages/comm/contractorAdmittance', 'cbszr', 'cbszr', orange],
      [
        role('OTP_COMPANY', 'OTP_TEAM'),
        '队伍查询',
        '/pages/quorlin/count/contractorCount/contractorCount',
        'dwcx',
        'dwcx',
        orange,
      ],
      [mobile('CAR:NEW'), '车辆登记', '/pages/comm/socialVehicleLedger', 'cldj', 'cldj', green],
      [role('OTP_TEAM'), '车辆查询', '/pages/quorlin/count/car/carCount', 'clcx', 'clcx', green],
    ],
  ],
  [
    '作业人员',
    [
      [
        mobile('PERSONEXAMINE:QUERY'),
        '人员准入',
        '/pages/quorlin/outsourcing/personnel',
        'ryzr',
        'ryzr',
        orange,
      ],
      [
        mobile('ORGTCTPS:VIEW'),
        '三种人管理',
        '/pages/quorlin/twovotesall/twovotesall',
        'szrgl',
        'szrgl',
        orange,
      ],
      [
        mobile('PERSON:VIEW'),
        '作业人员查询',
        '/pages/quorlin/operators/operators',
        'zyrycx',
        'zyrycx',
        orange,
      ],
    ],
  ],
  [
    '作业计划',
    [
      [
        mobile('PLANINFO:MODIFY'),
        '作业计划编制',
        '/pages/quorlin/daily/dailyPlanning?type=0',
        'zyjhbz',
        'zyjh_bz',
        green,
      ],
      [
        mobile('PLAN:REPORT'),
        '作业计划查询',
        '/pages/quorlin/count/planCount/planCountQuery',
        'zyjhcx',
        'zyjh_cx',
        green,
        '/pages/quorlin/count/planCount/planQueryListNew',
      ],
      [
        role('PLA_TICKET'),
        '工作票查询',
        '/pages/quorlin/count/ticket/ticketCountQuery',
        'gzpcx',
        'gzp_cx',
        '#58e2a8',
      ],
      [
        both(mobile('DAILYPLA:NEW'), () => havePowerPC('DAILYPLA:NEW') || havePowerPC('DAYINSPECTOR:NEW')),
        '检查计划编制',
        '/pages/quorlin/control/inspectionDayControl?inspectionMode=2',
        'jcjhbz',
        'jcjh_bz',
        blue,
      ],
      [
        role('PLA_PLAN'),
        '检查计划查询',
        '/pages/quorlin/count/inspectCount/inspectCount',
        'jcjhcx',
        'jcjh_bz',
        blue,
      ],
    ],
  ],
  [
    '作业现场',
    [
      [
        mobile('DAILYGROUP:QUERY'),
        '低压抢修',
        '/pages/quorlin/daily/dailyAddNew?type=4',
        'bzgk',
        'bolt',
        red,
      ],
      [mobile('DAILYGROUP:QUERY'), '班组管控', '', 'bzgk', 'bzgk', '#f7c961'],
      [
        mobile('DAILYPLA:QUERY'),
        '专业管控',
        '/pages/quorlin/control/majorControl?barTitle=专业管控',
        'zygk',
        'zygk',
        blue,
      ],
      [
        mobile('DAYINSPECTOR:QUERY'),
        '监督管控',
        '/pages/quorlin/control/majorControl?barTitle=监督管控',
        'jdgk_',
        'jdgk',
        blue,
      ],
      [
        both(mobile('DUTYPLA:QUERY'), isOwnStaff),
        '督导计划管理',
        '/pages/quorlin/leaderSupervision/leaderSupervision',
        'ddjhgl_',
        'lddc',
        green,
      ],
      [
        both(mobile('DUTYMANAGE:QUEY'), isOwnStaff),
        '督导记录管理',
        '/pages/quorlin/onDuty/leaderRecordManager',
        'ddjlgl_',
        'lddc',
        blue,
      ],
      [
        mobile('PLANSTATE:REPORT'),
        '作业现场查询',
        '/pages/quorlin/count/dailyScene/dailySceneCount',
        'zyxccx',
        'zyxccx',
        green,
        '/pages/quorlin/count/dailyCount/dailyQuery',
      ],
      [
        role('PLA_INSPECTION'),
        '省内违章查询',
        '/pages/quorlin/count/illegal/illegalCount',
        'wzcx',
        'wzcx',
        red,
      ],
      [
        role('PLA_INSPECTION'),
        '总部违章查询',
        '/pages/quorlin/illegal/illegalCountry',
        'zbwzcx',
        'wzcx',
        green,
      ],
      [
        mobile('PERSONBLACK:VIEW'),
        '人员黑名单',
        '/pages/quorlin/nameList/personBlackList',
        'zbwzcx',
        'ryhmd',
        green,
      ],
      [
        mobile('BUSINESSBLACK:VIEW'),
        '企业黑名单',
        '/pages/quorlin/nameList/enterpriseBlacklist',
        'zbwzcx',
        'qyhmd',
        green,
      ],
      [
        role('PLA_NEGATIVE'),
        '人员负面清单',
        '/pages/quorlin/nameList/personNegative',
        'zbwzcx',
        'ryfmqd',
        green,
      ],
      [
        role('PLA_NEGATIVE'),
        '企业负面清单',
        '/pages/quorlin/nameList/enterpriseNegative',
        'zbwzcx',
        'qyfmqd',
        green,
      ],
    ],
  ],
  [
    '安全工器具',
    [
      [mobile('GQJ:VIEW'), '采购管理', supplies(1), 'cggl', 'cggl', green],
      [mobile('GQJ:VIEW'), '试验管理', supplies(2), 'sygl', 'shiyangl', green],
      [mobile('GQJ:VIEW'), '使用管理', supplies(3), 'sygl_', 'shiyonggl', violet],
      [
        () => personInfo()?.userRole?.join().includes('CONTROL_CENTER_MANAGER') ?? false,
        '监督视频',
        '/pages/quorlin/smartDevice/superviseVideo',
        'sygl_',
        'ic_jdsp',
        violet,
      ],
    ],
  ],
  [
    '综合管理',
    [
      [
        mobile('LOGIN:REPORT'),
        '登录统计',
        '/pages/quorlin/count/loginCount/loginAccounting',
        'dltj',
        'dltj',
        orange,
      ],
      [getIsLeader, '排行榜', '/pages/quorlin/count/rankCount/rankCount', 'phb', 'phb', orange],
      [
        mobile('RISKS:VIEW'),
        '风险工序',
        '/pages/quorlin/daily/dailyAddSelRiskProcess?type=1',
        'fxk',
        'fxk',
        violet,
      ],
      [
        mobile('VIOLATIONLIBRARY:VIEW'),
        '违章库',
        '/pages/quorlin/illegalClauseNew?enableSelect=1&barTitle=违章库',
        'wzk',
        'wzk',
        red,
      ],
      [mobile('PROBLEM:VIEW'), '常见问题', '/pages/quorlin/notices/helper?type=0', 'sybz', 'help', blue],
      [mobile('PROBLEM:VIEW'), '帮助中心', '/pages/quorlin/notices/helper?type=1', 'sybz', 'info', blue],
      [mobile('HELP:VIEW'), '电子公告', '/pages/quorlin/notices/noticesList', 'dzgg', 'dzgg', blue],
      [
        role('VIDEO_CONDITION'),
        '视频履责统计',
        '/pages/quorlin/count/perception/videoLzCount',
        'splztj',
        'chart',
        green,
      ],
      [mobile('HVR:VIEW'), 'VelmarHVR', 'VelmarHVR', 'hvr', 'hvr'],
    ],
  ],
  [
    '监督检查',
    [
      [mobile('INSPECTIONS:QUERY'), '检查记录查询', '/pages/quorlin/checkRecord', 'jcjlcx', 'jcjh_cx', blue],
      [both(mobile('INSPECTIONS:NEW'), isOwnStaff), '检查结果录入', '', 'jcjglr', 'wzxz', red],
      [
        mobile('VIOLATIONPEOPLE:VIEW'),
        '违章人员',
        '/pages/quorlin/illegal/illegalQueryTable',
        'wzry',
        'wzcx',
        red,
      ],
    ],
  ],
]
