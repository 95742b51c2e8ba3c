export type QueryValue = string | number | boolean | null | undefined | object

const encode = encodeURIComponent

/** Adds members to a path, encoded; null, undefined and the empty text are left out. */
export function withQuery(path: string, members: Record<string, QueryValue>): string {
  const pairs = Object.entries(members)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${encode(name)}=${encode(String(value))}`)
  return pairs.length ? `${path}${path.includes('?') ? '&' : '?'}${pairs.join('&')}` : path
}

/** The data of a GET request as its query; -1 stands for "all" and is left out too. */
export const queryOfData = (path: string, data: Record<string, unknown>): string =>
  withQuery(
    path,
    Object.fromEntries(Object.entries(data).filter(([, value]) => String(value) !== '-1')) as Record<
      string,
      QueryValue
    >,
  )
