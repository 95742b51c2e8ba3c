export function toBase64(bytes: Uint8Array): string {
  let text = ''
  // More arguments than this some phones don't take in one call.
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  return btoa(text)
}

/**
 * The content of a reply: parsed JSON, or the text when it is none. What is empty or null counts as missing. An ID number
 * has more digits than a number can hold, so it stays a text. A `period` is the day of a plan, "yyyyMMdd", which may come
 * as a number.
 */
export function replyOf(text: string): unknown {
  if (!text) return undefined
  try {
    const reply: unknown = JSON.parse(text, function (this: unknown, name, value: unknown) {
      if (name === 'period' && typeof value === 'number') return String(value)
      return value === null && !Array.isArray(this) ? undefined : value
    })
    return typeof reply === 'number' && Math.abs(reply) > Number.MAX_SAFE_INTEGER ? text : reply
  } catch {
    return text
  }
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const signs = atob(text)
  const bytes = new Uint8Array(signs.length)
  for (let at = 0; at < signs.length; at++) bytes[at] = signs.charCodeAt(at)
  return bytes
}

export const toBase64Text = async (content: Blob): Promise<string> =>
  toBase64(new Uint8Array(await content.arrayBuffer()))
