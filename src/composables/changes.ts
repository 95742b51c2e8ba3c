import { same, type CodeLike } from '@/common/code'

type Thing = Record<string, unknown>
type Things = Thing[]

/** What somebody has changed of a record, and what it was before. */
interface Changes {
  was: Thing
  now: Thing
  /** Members that were changed by one act, as a person's id and name. */
  bundles?: string[][]
}

export interface Rules {
  /** Nobody else writes on it: what it begins with are proposals, and give way to what was written. */
  isNew?: boolean
  /** What the opener hands over, as "record.planId": where it is another by now, it stands. */
  given?: string[]
  /** What tells elements of a list apart, beside their `id`. */
  ids?: string[]
}

/** One value of the record that was changed. */
export interface Change {
  path: string
  /** The part of the record that holds it, and the values that it has on either side; none for an element of a list. */
  record?: Thing
  values: { mine: Thing; theirs: Thing }
  /** Somebody else has changed it too. */
  isDisputed: boolean
  take: () => void
}

export const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value ?? null)) as T

const isThing = (value: unknown): value is Thing =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const isList = (value: unknown): value is Things => Array.isArray(value) && value.every(isThing)
const isEmpty = (value: unknown) => value === undefined || value === null || value === ''

/** Servers leave out empty lists too. */
const saysNothing = (value: unknown) => isEmpty(value) || (Array.isArray(value) && !value.length)

function byId(a: Thing, b: Thing, names: readonly string[]): boolean | undefined {
  const name = names.find(each => !isEmpty(a[each]) && !isEmpty(b[each]))
  return name === undefined ? undefined : same(a[name] as CodeLike, b[name] as CodeLike)
}
/** A photo is known by its file, whatever sending has added to it. Other records can name files too. */
function byFile(a: Thing, b: Thing): boolean | undefined {
  const names = ['fileId', 'filePath'].filter(name =>
    [a, b].every(each => typeof each.type === 'number' && typeof each[name] === 'string'),
  )
  return byId(a, b, names)
}

/** The same content, whether a server writes a code as text or number, and what is empty as null. */
export function isSame(a: unknown, b: unknown): boolean {
  if (a === b || (saysNothing(a) && saysNothing(b))) return true
  if (Array.isArray(a) && Array.isArray(b))
    return a.length === b.length && a.every((each, at) => isSame(each, b[at]))
  if (isThing(a) && isThing(b)) return byFile(a, b) ?? namesIn(a, b).every(name => isSame(a[name], b[name]))
  return typeof a !== 'object' && typeof b !== 'object' && same(a as CodeLike, b as CodeLike)
}
const namesIn = (...records: (Thing | undefined)[]) => [
  ...new Set(records.flatMap(record => Object.keys(record ?? {}))),
]

/** Whether a record has all that was sent. Servers add members of their own, and order lists in their own way. */
export function holds(known: unknown, sent: unknown): boolean {
  if (Array.isArray(sent) && sent.length) {
    const rest: unknown[] = Array.isArray(known) ? [...known] : []
    const takes = (each: unknown) => {
      const at = rest.findIndex(one => holds(one, each))
      return at >= 0 && rest.splice(at, 1)
    }
    return rest.length === sent.length && sent.every(takes)
  }
  if (isSame(known, sent) || (Array.isArray(sent) && isEmpty(known))) return true
  return (
    isThing(known) &&
    isThing(sent) &&
    Object.entries(sent).every(([name, value]) => holds(known[name], value))
  )
}

/** The members in which two states of a record differ; those of its parts too. Lists count as a whole. */
export const changedPaths = (was: unknown, now: unknown, path = ''): string[] => {
  if (isSame(was, now)) return []
  if (!isThing(was) || !isThing(now)) return [path]
  return namesIn(was, now).flatMap(name =>
    changedPaths(was[name], now[name], path ? `${path}.${name}` : name),
  )
}

/** Sets that share a member become one. */
export function joined(sets: string[][], added: string[]): string[][] {
  if (added.length < 2) return sets
  const [touched, others] = [true, false].map(touches =>
    sets.filter(set => set.some(each => added.includes(each)) === touches),
  )
  return [...others!, [...new Set([...touched!.flat(), ...added])]]
}

export function changesOf(start: object, form: object, bundles: string[][] = []): Changes {
  const [was, now] = [start as Thing, form as Thing]
  const names = namesIn(was, now).filter(name => !isSame(was[name], now[name]))
  const only = (record: Thing) => Object.fromEntries(names.map(name => [name, record[name]]))
  return { was: only(was), now: only(now), bundles }
}

/** The part of a record that has the member of this path; of a list it is the element that `known` is a copy of. */
export function partAt(record: object, path: string, known: Thing, ids: string[] = []): Thing | undefined {
  const part = path
    .split('.')
    .slice(0, -1)
    .reduce<Thing | undefined>((part, name) => part?.[name] as Thing | undefined, record as Thing)
  if (!Array.isArray(part)) return part
  return (part as Things).find(each => byId(each, known, ['id', ...ids])) ?? part
}

/** What a form began with, once it has sent what it `tried`: what has arrived of that is nobody else's change. */
export const startSince = <F extends object>(start: F, now: F, tried: F | undefined): F => ({
  ...start,
  ...Object.fromEntries(
    Object.entries(now).filter(([name, value]) => tried && isSame(value, (tried as Thing)[name])),
  ),
})

/** A list of ids as it is now, but for those that were added or left out here. */
export const idsSince = (before: readonly string[], mine: readonly string[], now: readonly string[]) => [
  ...now.filter(id => mine.includes(id) || !before.includes(id)),
  ...mine.filter(id => !before.includes(id) && !now.includes(id)),
]

/** Of a form that began with a record only the changes are kept; other notes are kept whole. */
export const isDiff = (stored: object): stored is Changes => 'was' in stored && 'now' in stored

/**
 * Lays changes over the record as it is now. Answers with those that somebody has to choose about, in groups that
 * were changed together; until then the record keeps its own values.
 */
export function layOver(
  record: object,
  { was, now, bundles = [] }: Changes,
  { isNew, given = [], ids = [] }: Rules = {},
): Change[][] {
  const names = ['id', ...ids]
  const found: Change[] = []

  /** A paper is known by its pictures. */
  const isOne = (a: Thing, b: Thing) =>
    byId(a, b, names) ??
    (saysNothing(a.photos) || saysNothing(b.photos) ? isSame(a, b) : isSame(a.photos, b.photos))
  /** Takes an element out of its list, so that two that are alike both count. */
  const pull = (list: Things, sought: Thing): Thing | undefined => {
    const at = list.findIndex(each => isOne(each, sought))
    return at < 0 ? undefined : list.splice(at, 1)[0]
  }

  function inList(list: Things, before: Things, mine: Things, path: string) {
    const [old, own] = [[...before], [...mine]]
    const put = (element: Thing, isDisputed: boolean) =>
      found.push({ path, values: { mine: element, theirs: {} }, isDisputed, take: () => list.push(element) })
    for (const theirs of [...list]) {
      const former = pull(old, theirs)
      const written = pull(own, theirs)
      if (isSame(theirs, written)) continue
      if (written) compare(theirs, former, written, `${path}.`)
      else if (former)
        found.push({
          path,
          values: { mine: {}, theirs },
          isDisputed: !isSame(theirs, former),
          take: () => pull(list, theirs),
        })
    }
    for (const element of own) {
      const former = pull(old, element)
      // Somebody else took it away, which is right unless it was written on here.
      if (!former || !isSame(former, element)) put(element, !!former)
    }
  }

  function compare(part: Thing, before: Thing | undefined, mine: Thing, path = '') {
    for (const name of namesIn(before, mine)) {
      const [theirs, former, written] = [part[name], before?.[name], mine[name]]
      const own = path + name
      if (isSame(theirs, written) || (before && isSame(written, former))) continue
      const isUntouched = !!before && isSame(theirs, former)
      if (isThing(theirs) && isThing(written) && byFile(theirs, written) === undefined)
        compare(theirs, isThing(former) ? former : {}, written, `${own}.`)
      else if (!isUntouched && isList(theirs) && isList(written))
        inList(theirs, isList(former) ? former : [], written, own)
      else
        found.push({
          path: own,
          record: part,
          values: { mine: { [name]: written }, theirs: { [name]: theirs } },
          isDisputed: !isUntouched,
          take: () => (part[name] = written),
        })
    }
  }
  compare(record as Thing, was, now)

  const groups: Change[][] = []
  for (const change of found) {
    const act = bundles.find(paths => paths.includes(change.path))
    const own = act && groups.find(([first]) => act.includes(first!.path))
    if (own) own.push(change)
    else groups.push([change])
  }
  return groups.filter(group => {
    const disputed = group.filter(change => change.isDisputed)
    if (disputed.some(({ path }) => given.includes(path))) return false
    if (disputed.length && !isNew) return true
    for (const change of group) change.take()
    return false
  })
}
