// The company's safety rules for each kind of work, as its tickets print them. What stands here only shows where
// they belong: every sentence that begins with "示例" has to be replaced by the company's own before tickets are used.

interface Risk {
  /**
   * The job card prints both members through `{risk}` and `{measures}`, so a new name here has to
   * be changed there too.
   */
  risk: string
  measures: string
}

/** Risks and precautions on a job card, for the kinds of work with these codes. */
interface RiskGroup {
  /**
   * Text, because the leading zero counts. A code should stand in one group only, as the first
   * group that has it is taken.
   */
  codes: string[]
  title: string
  /**
   * Their order gives the numbers on the card.
   */
  risks: Risk[]
  /** The form ends with a row for what else has to be observed. */
  open?: true
}

/**
 * Makes entries that differ in the risk alone; the precautions have the same wording in all of
 * them.
 */
const samples = (...subjects: string[]): Risk[] =>
  subjects.map(subject => ({ risk: `示例：${subject}`, measures: '示例：注意事项及安全措施' }))
/**
 * `numbered(9)` gives `风险点 1` to `风险点 9`.
 */
const numbered = (count: number) => samples(...Array.from({ length: count }, (_, at) => `风险点 ${at + 1}`))
/**
 * One array for three groups. Changing an entry in place would change it on all three cards, so
 * users have to copy it first.
 */
const charging = samples('充电桩外壳带电', '碰撞充电桩及其配件', '驾车往返现场', '恶劣天气')

/**
 * A kind of work that is not in this table has no job card.
 */
const riskGroups: RiskGroup[] = [
  { codes: ['040101', '040102'], title: '高压业扩报装竣工验收及送电', risks: numbered(9) },
  { codes: ['040103', '040105'], title: '分布式电源现场勘查', risks: numbered(1) },
  { codes: ['040104'], title: '低压业扩', risks: numbered(7), open: true },
  { codes: ['040106'], title: '光伏设备安装', risks: numbered(1) },
  { codes: ['040107'], title: '光伏设备调试验收', risks: numbered(1) },
  { codes: ['040108'], title: '光伏土建', risks: numbered(1) },
  { codes: ['040109', '040110', '040111', '040203'], title: '营销现场勘查', risks: numbered(1) },
  { codes: ['040112'], title: '地方电厂并网验收', risks: numbered(13) },
  { codes: ['040201'], title: '专变用户巡视', risks: numbered(1) },
  { codes: ['040202'], title: '反窃查违', risks: numbered(5) },
  { codes: ['040204'], title: '客户停复电', risks: numbered(1) },
  { codes: ['040205'], title: '客户保供电值守', risks: numbered(12) },
  { codes: ['040902'], title: '周期性检测', risks: numbered(2) },
  { codes: ['041001'], title: '充电服务', risks: charging },
  { codes: ['040903'], title: '故障抢修', risks: charging },
  { codes: ['040904'], title: '巡视', risks: charging },
  { codes: ['041002'], title: '岸电设备安装', risks: numbered(5) },
  { codes: ['041003'], title: '岸电设备调试验收', risks: numbered(1) },
  { codes: ['041005'], title: '制冷设备安装', risks: numbered(1) },
  { codes: ['041006'], title: '制冷设备调试验收', risks: numbered(1) },
  { codes: ['041007'], title: '采暖设备安装', risks: numbered(1) },
  { codes: ['041008'], title: '采暖设备调试验收', risks: numbered(1) },
  { codes: ['041009'], title: '富氧设备安装', risks: numbered(1) },
  { codes: ['041010'], title: '富氧设备调试验收', risks: numbered(1) },
]
/**
 * Compares the whole code and takes the first match; an empty or unknown code gives undefined.
 */
export const riskGroupOf = (workCharacter: string): RiskGroup | undefined =>
  riskGroups.find(group => group.codes.includes(workCharacter))

/** What is checked before work at low voltage: items for every kind of work, then those of one kind. */
interface CheckList {
  /**
   * These codes are separate from those of the risk groups: `040902` and `040903` stand in both
   * tables, so they have a job card and a check list.
   */
  codes: string[]
  title: string
  /**
   * Printed and numbered before the special items, in the order of the array.
   */
  general: string[]
  special: string[]
}

const items = (...subjects: string[]) => subjects.map(subject => `示例：${subject}`)
/**
 * The order matters beyond printing: the check list for charging piles keeps the first three, puts
 * its own item in place of the fourth and goes on with the fifth. An item inserted before the
 * fourth would make it replace the wrong one.
 */
const general = items(
  '班前会、任务和安全技术交底、工器具和人员状态检查、签名确认',
  '工作服、绝缘鞋、安全帽和负责人红马甲',
  '梯子的扶持监护和安全带',
  '带电作业的护目镜、手套和低压绝缘工具',
  '路边和人员密集处的围栏、路锥和警示标志',
)
/**
 * Single items that several lists share. The cast promises four texts, and nothing checks it
 * against the call, so names and subjects have to be changed together and in the same order.
 */
const [touching, reading, climbing, climbingOverhead] = items(
  '触碰箱体前的验电',
  '抄读铭牌、拍照时与带电部位的距离',
  '登杆是否需要补充措施',
  '登架空线路杆塔',
) as [string, string, string, string]
/**
 * Four items that stand alone for `040515`, while `040517` adds the overhead climbing as a fifth.
 */
const testing = [touching, reading, ...items('拆线和接线时相线、零线的顺序', '试验接线的防短路措施')]

/**
 * Special items are put together from shared and own ones; their place in the array is their
 * number on the paper, so a new item in the middle moves the later numbers.
 */
const checkLists: CheckList[] = [
  {
    codes: ['040512'],
    title: '电能表（终端） 新装、 更换作业',
    general,
    special: [
      ...items('新装、更换电能表（终端）的作业流程', '触碰箱体前的验电和开箱门时的站位'),
      reading,
      ...items(
        '待更换电能表的验电',
        '断开负荷开关、遮盖并挂牌、确认出线侧无电',
        '改接线时线头的绝缘包扎',
        '经联合接线盒更换：电压回路断开、电流回路短接',
        '无联合接线盒时：停电、绝缘、标记回路，装后核对极性',
      ),
    ],
  },
  {
    codes: ['040513'],
    title: '表箱新装作业',
    general,
    special: [
      ...items('新装表箱的作业流程'),
      climbing,
      ...items('在杆上或分支箱处接电源', '接线时零线、相线的顺序和防护用品'),
    ],
  },
  {
    codes: ['040514'],
    title: '换箱作业',
    general,
    special: [
      ...items('更换表箱的作业流程'),
      touching,
      reading,
      ...items('断开负荷开关、遮盖并挂牌'),
      climbing,
      climbingOverhead,
      ...items(
        '接户线的验电和拆除顺序',
        '进线线头的绝缘包扎和标记',
        '多股导线的防散股措施',
        '杆上接线的顺序',
      ),
    ],
  },
  { codes: ['040515'], title: '低压用户申校及计量采集装置消缺作业', general, special: testing },
  {
    codes: ['040516'],
    title: '低压计量装置周期巡视',
    general,
    special: [touching, reading, climbing],
  },
  { codes: ['040517'], title: '低压线损排查', general, special: [...testing, climbingOverhead] },
  {
    codes: ['040902', '040903'],
    title: '充电桩检修',
    general: [...general.slice(0, 3), ...items('检修使用的低压绝缘工具'), ...general.slice(4)],
    special: items(
      '充电桩检修的作业流程',
      '触碰柜体前的验电',
      '断开桩内和上级电源并挂禁止合闸标示牌',
      '桩内开关的验电',
      '出线侧的接地',
      '按附录的故障分析处理故障',
      '拆除安全措施并清理现场',
      '恢复送电和试充电',
    ),
  },
]
/**
 * Whole codes again, and undefined where there is no check list; `lowPressure` then gives no form.
 */
export const checkListOf = (workCharacter: string): CheckList | undefined =>
  checkLists.find(list => list.codes.includes(workCharacter))
