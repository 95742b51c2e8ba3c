export type QueryValues = Record<string, unknown>

/** Values travel as text, records as JSON; what is missing is left out. */
export function toQueryText(query: QueryValues): Record<string, string> {
  return Object.fromEntries(
    Object.entries(query)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  )
}

export function queryJson<T>(text: string | undefined): T | undefined {
  try {
    return text ? (JSON.parse(text) as T) : undefined
  } catch {
    return undefined
  }
}

/** Text that was never encoded, or badly, stays as it is. */
export const decode = (text: string): string => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Takes "/pages/a/b?x=1", "b?x=1" and "../c/d" apart; relative ones count from the folder of `from`. */
export function splitAddress(address: string, from: string): { path: string; query: Record<string, string> } {
  const cut = address.indexOf('?')
  const way = cut < 0 ? address : address.slice(0, cut)
  const pairs =
    cut < 0
      ? []
      : address
          .slice(cut + 1)
          .split('&')
          .filter(Boolean)
  const steps =
    way.startsWith('/') || /^(pages|components|other|pelk-safety-home)\//.test(way)
      ? []
      : from.split('/').slice(0, -1)
  for (const step of way.split('/')) {
    if (step === '..') steps.pop()
    else if (step && step !== '.') steps.push(step)
  }
  const query = pairs.map(pair => {
    const at = pair.indexOf('=')
    return at < 0 ? [decode(pair), ''] : [decode(pair.slice(0, at)), decode(pair.slice(at + 1))]
  })
  return { path: steps.join('/'), query: Object.fromEntries(query) as Record<string, string> }
}
