/*
 * Prepares the search for today's work around a point on the map and the display of what is found.
 * One table of conditions yields both the filter fields and their start values; nearbyQuery turns
 * the chosen values and the centre into a request. The works that come back become map marks
 * through nearbyMarks, which leaves out those without a usable place, and card heads through
 * nearbyHead.
 */
import type { DeviceRow } from '@/areas/devices/wearables'
import { same, type CodeLike } from '@/common/code'
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { dealZqTime, formatDate } from '@/common/public/dates'
import { riskLevelText } from '@/common/public/text'
import type { DailyPlan } from '@/common/records'
import { toneOfWork } from '@/common/stages'
import { isPlace, mapPoint, type MapPoint } from '@/common/util/geography'
import type { CardHead } from '@/components/card/fields'
import { toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import type { MapMark, MarkLook, ThemeColor } from '@/components/map/marks'
import { today } from '@/platform/clock'

/** A day's work near a place. */
export interface NearbyWork extends DeviceRow {
  plan: DailyPlan & DeviceRow['plan']
}

/**
 * Makes a field and its start value from one text of name=value pairs. Pairs are parted by spaces,
 * so a name must not contain one. Without a preset everything is chosen at the start: the three
 * team groups give "10,9,2".
 */
const choice = (label: string, key: string, texts: string, preset = ''): [FilterField, FilterValues] => {
  const choices = texts.split(' ').map(text => {
    // A value may itself hold commas: "其他=15,16,17,18" is one choice that stands for four codes,
    // and joining the values still gives one flat list.
    const [name = '', value = ''] = text.split('=')
    return { name, value }
  })
  // Distance is the exception among the conditions: exactly one value, marked as always applying,
  // with its preset to return to.
  const isOne = key === 'distanceNum'
  return [
    {
      kind: 'choice',
      label,
      key,
      several: !isOne,
      always: isOne,
      ...(isOne && { preset: () => preset }),
      choices: () => choices,
    },
    { [key]: preset || choices.map(({ value }) => value).join() },
  ]
}
const conditions = [
  choice('距离(Km)', 'distanceNum', '1km=1000 3km=3000 5km=5000 10km=10000 20km=20000', '3000'),
  choice('风险等级', 'riskLevels', '一级=1 二级=2 三级=3 四级=4 五级=5', '1,2,3'),
  choice('专业类型', 'specialities', '输电=02 变电=01 配电=03 营销=04 基建=08 其他=15,16,17,18'),
  choice(
    '电压等级',
    'voltage',
    '≥330kv=34,35,36,37 220kV=33 110kV=32 35kV=25 10kV=22 ≤380v=06,07,08 其他=99',
  ),
  choice('作业人数', 'worker_count_type', '10人以上=10 3-9人=9 1-2人=2'),
  choice(
    '开工状态',
    'states',
    '未开工=NOT_STARTED 已开工=WORKING 已作业=FINISHED 已收工=COMPLETED 已暂停=SUSPEND',
  ),
  choice('停电类型', 'electric_mode', '停电=POWER_CUT_WORKING 不停电=NO_POWER_CUT_WORKING'),
]
export const nearbyFields: FilterField[] = conditions.map(([field]) => field)
/**
 * Each call merges the start values into a new object, so changing one filter's values leaves the
 * next start untouched.
 */
export const nearbyStart = (): FilterValues => Object.assign({}, ...conditions.map(([, values]) => values))

/** The smallest and the largest team of each group. */
const teamSizes: Record<string, [least?: number, most?: number]> = { 2: [, 2], 9: [3, 9], 10: [10] }

/** Groups that lie side by side have common bounds; the smallest and the largest alone have none. */
export function teamBounds(groups: string): { workerCountMin?: number; workerCountMax?: number } {
  // Filtering the fixed list puts the groups in ascending order and drops unknown ones. "10,9"
  // becomes 9 and 10: the lower bound 3 comes from the first, and the last has no upper one. With
  // all three chosen both bounds are undefined.
  const chosen = ['2', '9', '10'].filter(group => groups.split(',').includes(group))
  if (!chosen.length || chosen.join() === '2,10') return {}
  return { workerCountMin: teamSizes[chosen[0]!]![0], workerCountMax: teamSizes[chosen.at(-1)!]![1] }
}

/** What of today's work the server is asked for. */
export const nearbyQuery = (
  values: FilterValues,
  center: MapPoint,
  groupId: string | undefined,
): Record<string, unknown> => ({
  period: dealZqTime(formatDate(today())),
  page: 1,
  size: 60,
  startingCoordinate: center.join(),
  groupId,
  ...toQuery(values, {
    // The filter holds text, so "3000" is sent as the number 3000, under the name distance.
    distanceNum: metres => ({ distance: Number(metres) }),
    voltage: 'voltages',
    electric_mode: 'electricModes',
    worker_count_type: teamBounds,
  }),
})

/**
 * States without an entry here, such as WORKING and FINISHED, get the running sign in lookOf.
 */
const signs: Record<string, MarkLook['sign']> = {
  NOT_STARTED: 'waiting',
  SUSPEND: 'paused',
  COMPLETED: 'done',
  REVOKED: 'cancelled',
}
const lookOf = ({ riskLevel, state }: DailyPlan, chosen: boolean): MarkLook => {
  const text = riskLevelText(riskLevel)
  // Only levels 1 to 5 have a colour of their own, so 3 gives "risk-3"; a missing or other level
  // takes the brand colour instead of naming a colour that does not exist.
  const color: ThemeColor = /^[1-5]$/.test(String(riskLevel)) ? (`risk-${riskLevel}` as ThemeColor) : 'brand'
  return { shape: 'badge', text, color, sign: signs[state as string] ?? 'running', chosen }
}

/** Work whose place is known. The chosen one lies on top. */
export const nearbyMarks = (works: NearbyWork[], chosen: CodeLike): MapMark[] =>
  works
    .filter(({ plan }) => isPlace(plan.startingCoordinateX, plan.startingCoordinateY))
    .map(({ plan }) => ({
      id: plan.id,
      at: mapPoint(Number(plan.startingCoordinateX), Number(plan.startingCoordinateY)),
      look: lookOf(plan, same(plan.id, chosen)),
      label: plan.directorName,
    }))
    .sort((a, b) => Number(a.look.chosen) - Number(b.look.chosen))

export const nearbyHead: CardHead<NearbyWork> = {
  title: ({ plan }) => plan.content,
  where: ({ plan }) => [plan.location, plan.directorName],
  risk: ({ plan }) => plan.riskLevel,
  state: ({ plan }) => ({
    text: getZQGloPlaDicTitle('DailyAllPlanState', plan.state),
    tone: toneOfWork(plan.state),
  }),
}
