/*
 * Declares printed test reports as data and finds the page for a kind of tool. The constants on
 * top are shared fragments: records from a label to a member, which are spread into the argument
 * of `grid`, and ready-made lines. The entries of `sheets` combine them into the tests of a
 * report. `sheetPageOf` searches these entries by `kinds`, and the key of the match becomes the
 * last part of a route.
 */
import { heading } from '@/components/printed/printed'
import { grid, line, oneTest, pairs, test, until, verdict, type Sheet } from './sheet'

const item = line('试验项目', '{expItem}')
const volts = { '额定电压(kV)': 'ratedVoltage' }
const minutes = { '时间(min)': 'expTime' }
/**
 * Labels `expTime` in its own way, so `minutes` isn't spread here: that would add a second entry
 * for the same member.
 */
const withstand = { ...volts, '工频耐压(kV)': 'pfVoltage', '持续时间(min)': 'expTime' }
/**
 * Members keep the order in which they are written, spreads included: rated voltage, length, test
 * voltage, time.
 */
const rod = { ...volts, '试验长度(m)': 'expLength', '工频电压(kV)': 'pfVoltage', ...minutes }
/** The same, as some sheets write it. */
const rodOf = (rated: string) => ({
  [rated]: 'ratedVoltage',
  试验长度: 'expLength',
  '工频电压（kV）': 'pfVoltage',
  ...minutes,
})
const pull = { '试验静拉力(N)': 'staticTension', '载荷时间（min）': 'loadTime' }
const attributes: Sheet['beside'] = ['{attributes}', '{attrContent}']
const area: Sheet['beside'] = [heading('截面积'), '{sectionalArea}']
/**
 * Five pairs make ten measurements, which join each of the points A, B, C, D and N with each other
 * once. The sheet for 接地线 adds a sixth pair for E and F.
 */
const wires: [string, string][] = [
  ['A-B', 'A-D'],
  ['B-C', 'B-D'],
  ['C-A', 'C-D'],
  ['A-N', 'B-N'],
  ['C-N', 'N-D'],
]
const asked = line('试验要求', '{expRequire}')
/**
 * Three sheets share this one array, so it must not be changed in place. The sheet for new tools
 * has its next day in `nextExptTime`, with one more t, and therefore lists its own.
 */
const days = ['detectDate', 'nextExpTime', 'auditDate']

/**
 * A key is part of a page's path and can't be renamed without that page. The kinds decide which
 * sheet is taken, not the key: `safetyBeltTestReport` serves 放电棒, `seatbeltTemplate` serves 安全带.
 * `satisfies` checks the entries but keeps their literal keys, from which `SheetName` is made; a
 * plain `Record` annotation would widen it to string.
 */
export const sheets = {
  helmetTestReport: {
    kinds: ['安全帽(带电)'],
    test: [item, line('试验要求', '施压{power}kV,持续{time}min'), oneTest],
    tester: '试验人员',
    valid: until,
    dates: days,
  },
  InsulatingRope: {
    kinds: ['绝缘绳'],
    test: [item, line('试验要求', '{expLength}m施加{power}kV'), oneTest],
    tester: '试验人员',
  },
  tightenerInsulationTakeUpTemplate: {
    kinds: ['紧线器', '绝缘收线器', '葫芦'],
    equipment: [],
    unchecked: true,
    test: [
      item,
      line('检测设备', '{detectEquipment}'),
      line('试验要求', '以{power}倍容许工作荷重进行{time}min的静力试验'),
      verdict('检查结果', 'expResult', '检查结论', 'expConclusion'),
    ],
    valid: until,
  },
  newApplianceTestReport: {
    isNew: true,
    equipment: [],
    test: [],
    valid: ['下次试验时间', 'nextExptTime'],
    dates: ['detectDate', 'nextExptTime'],
  },
  insulatingRodTestReport: { kinds: ['绝缘棒'], test: [item, ...grid(rod), oneTest] },
  safetyBeltTestReport: {
    kinds: ['放电棒'],
    serial: '定置编号',
    test: [item, ...grid(rod), oneTest],
    dates: [],
  },
  Dischargerodtestreport: { test: [item, ...grid(rodOf('额定电压(kV)')), oneTest] },
  insulatingBootsGlovesShoes: {
    kinds: ['绝缘手套', '绝缘手套(带电)', '绝缘靴', '绝缘鞋(带电)'],
    beside: attributes,
    test: [
      item,
      ...grid({ ...withstand, '泄露电流(mA)': 'leakageCurrent' }),
      line(
        '试验数据',
        heading('泄露电流(左)'),
        '{leakageCurrentLeft}mA',
        heading('泄露电流(右)'),
        '{leakageCurrentRight}mA',
      ),
      oneTest,
    ],
    leaves: true,
  },
  insulatingRubberPadInsulatingCover: {
    kinds: ['绝缘罩', '绝缘胶垫'],
    beside: attributes,
    test: [item, ...grid(withstand), oneTest],
  },
  ElectroscopeReport: {
    kinds: ['验电器'],
    test: [...test('', [asked], false), ...test(2, grid(rodOf('额定电压')), false)],
    leaves: true,
  },
  nuclearPhasorTestReport: {
    kinds: ['核相器'],
    equipment: [],
    test: [
      ...test('', grid({ ...volts, '工频电压(kV)': 'pfVoltage', ...minutes })),
      ...test(
        2,
        grid({
          ...volts,
          '试验长度(m)': 'expLength2',
          '工频电压(kV)': 'pFVoltage2',
          '时间(min)': 'expTime2',
        }),
      ),
      ...test(3, [
        ...grid({
          ...volts,
          '工频电压(kV)': 'pFVoltage3',
          '时间(min)': 'expTime3',
          '泄露电流(mA)': 'leakageCurrent',
        }),
        line('泄漏电流', '{testProject3TestData}'),
      ]),
      ...test(4, [asked], false),
    ],
  },
  insulationPartitionTestReport: {
    kinds: ['绝缘隔板'],
    equipment: [],
    test: [
      ...test(
        '',
        grid({
          ...volts,
          '工频电压(kV)': 'pfVoltage',
          '持续时间(min)': 'expTime',
          '电极间距(mm)': 'electrodeGap',
        }),
      ),
      ...test(2, grid({ ...volts, '工频电压(kV)': 'pFVoltage2', '时间(min)': 'expTime2' }), false),
    ],
  },
  groundWireTestReport: {
    kinds: ['接地线'],
    beside: area,
    equipment: [line('组件数', '{assembly}')],
    test: [...test('', [asked, ...pairs(...wires, ['A-E', 'A-F'])]), ...test(2, grid(rod))],
    tester: '试验人员',
  },
  Groundwireoperatingrod: {
    kinds: ['接地线操作棒'],
    beside: area,
    equipment: [],
    test: [...test('', [asked, ...pairs(...wires)]), ...test(2, grid(rodOf('额定电压')))],
    tester: '试验人员',
  },
  securityLineTestReport: {
    kinds: ['保安线'],
    beside: area,
    test: [item, asked, ...pairs(...wires), oneTest],
    valid: until,
  },
  seatbeltTemplate: {
    kinds: ['安全带'],
    test: [item, ...grid({ 分类: 'classify', ...pull }), oneTest],
    valid: until,
    dates: days,
  },
  Footfastenerliftingplate: {
    kinds: ['脚扣', '升降板'],
    test: [item, ...grid(pull), oneTest],
    valid: until,
    dates: days,
    leaves: true,
  },
} satisfies Record<string, Sheet>

export type SheetName = keyof typeof sheets

/** The page that shows the reports of a kind of tool; some kinds have none. */
export function sheetPageOf(fcType: string): `pages/into/taskReport/${SheetName}` | undefined {
  const names = Object.keys(sheets) as SheetName[]
  // The whole text has to match, so a kind with the suffix (带电) is found just where it is listed
  // itself. Entries without `kinds` are passed over. With 升降板 the result is
  // `Footfastenerliftingplate`.
  const name = names.find(each => (sheets[each] as Sheet).kinds?.includes(fcType))
  return name && `pages/into/taskReport/${name}`
}
