import { same, type CodeLike } from '@/common/code'
import type { TimeValue } from '@/common/public/dates'
import type { FilterField, FilterValues } from '@/components/filter/fields'

// What can be told of the tools on a store's list without asking anybody.

/** A tool on an order, a ticket or a plan of the tool server, or one that was looked up. */
export interface StoreTool {
  /** The tool's own where it was looked up or is to be tested; on orders, tickets and plans it is the line's. */
  id: string
  applianceId?: string
  /** How the text of its chip tag begins. */
  code?: string
  categoryId?: CodeLike
  specId?: CodeLike
  categoryName?: string
  specName?: string
  serialNum?: string
  pairCount?: CodeLike
  statusName?: string
  /** The same, on some lists. */
  statusStr?: string
  stationId?: CodeLike
  stationName?: string
  /** 0 was allotted, everything else came in addition. */
  isSubjoin?: CodeLike
  isDiscern?: CodeLike
  /** Of a line: 1 is out, 2 is back. */
  workStatus?: CodeLike
  chargePersonName?: string
  workStartTime?: TimeValue
}

export const toolIdOf = ({ id, applianceId }: StoreTool): string => applianceId || id
/** As people call it: its kind, and its number in the store. */
export const nameOfTool = ({ categoryName, specName, serialNum }: StoreTool): string =>
  [categoryName, specName, serialNum].filter(Boolean).join(' ')
export const statusOf = ({ statusName, statusStr }: StoreTool): string => statusName ?? statusStr ?? ''
export const isAllotted = ({ isSubjoin }: StoreTool): boolean => same(isSubjoin, 0)
export const isBack = ({ workStatus }: StoreTool): boolean => same(workStatus, 2)
type Kind = Pick<StoreTool, 'categoryId' | 'specId'>
export const isSameKind = (a: Kind, b: Kind): boolean =>
  same(a.categoryId, b.categoryId) && same(a.specId, b.specId)

// --- which tool a scanned text means -----------------------------------------------------------------------------

/** Where a list has the tool's id. */
export type IdMember = 'id' | 'applianceId'

/** Of a tag's text so many signs are the tool's code, by its length. */
const codeLengths: Record<number, number> = { 28: 22, 24: 20 }
const hasTag = (tool: StoreTool, text: string) =>
  !!tool.code && tool.code === text.slice(0, codeLengths[text.length] ?? 0)

/** A typed text is the whole id. */
export const isTyped = (tool: StoreTool, text: string, members: IdMember[]): boolean =>
  !!text && members.some(member => tool[member] === text)

/** A scanned one is an id when it begins like one, and a tag's text otherwise. */
export const isScanned = (tool: StoreTool, text: string, members: IdMember[]): boolean =>
  text.startsWith('013') ? isTyped(tool, text, members) : hasTag(tool, text)

/** On a list that scans add to, whatever the text looks like. */
export const isListed = (tool: StoreTool, text: string): boolean => tool.id === text || hasTag(tool, text)

/** Codes of tickets and plans have a "-"; behind a "$" stands one more sign that is not part of the number. */
export const numberIn = (text: string): string | undefined =>
  text.includes('-') ? (text.includes('$') ? text.slice(0, -2) : text) : undefined

// --- what narrows the list ---------------------------------------------------------------------------------------

/** Choices are joined by ",". */
const sign = (name = '') => name.replaceAll(',', '，')
const namesOf = (tools: StoreTool[], of: (tool: StoreTool) => string | undefined) =>
  [...new Set(tools.map(of))].filter(name => !!name).map(name => ({ name: name!, value: sign(name) }))
const among = (chosen: string | undefined, name: string | undefined) =>
  !chosen || chosen.split(',').includes(sign(name))

export const toolFilter = (tools: StoreTool[], { stores = false } = {}): FilterField[] => [
  ...(stores
    ? [
        {
          kind: 'choice' as const,
          label: '所属库房',
          key: 'stores',
          several: true,
          choices: () => namesOf(tools, tool => tool.stationName),
        },
      ]
    : []),
  {
    kind: 'choice',
    label: '器具类型',
    key: 'categories',
    several: true,
    choices: () => namesOf(tools, tool => tool.categoryName),
    linked: { keys: ['specs'], change: () => ({ specs: '' }) },
  },
  {
    kind: 'choice',
    label: '器具规格',
    key: 'specs',
    several: true,
    when: ({ categories }) => !!categories,
    choices: ({ categories }) =>
      namesOf(
        tools.filter(tool => among(categories, tool.categoryName)),
        tool => tool.specName,
      ),
  },
  {
    kind: 'choice',
    label: '器具状态',
    key: 'states',
    several: true,
    choices: () => namesOf(tools, statusOf),
  },
]

/** A spec of one type hides all tools of another. */
export const passes = (tool: StoreTool, { stores, categories, specs, states }: FilterValues): boolean =>
  among(stores, tool.stationName) &&
  among(categories, tool.categoryName) &&
  among(categories && specs, tool.specName) &&
  among(states, statusOf(tool))
