import type { Failure, Result } from '@/common/result'

/** Trouble on the way, or with signing in: nobody has judged the record. */
const passing = [401, 408, 429, 502, 503, 504]

/**
 * What a failure says about the record that was sent.
 * refused: the server does not want it. failing: the server could not cope with it, and may do better the next time.
 * open: the server has said nothing, and may have it or not.
 */
export function verdictOn({ why, status = 0, body, isTrouble }: Failure): 'refused' | 'failing' | 'open' {
  // A photo that the phone has lost does not come back by waiting.
  if (why === 'unsent') return 'refused'
  // What the app makes of an answer by itself, as of one without the record that was asked for.
  if (why === 'refused' && !status) return 'failing'
  // What comes without JSON was said by somebody in between.
  if (why !== 'refused' || typeof body !== 'object' || body === null) return 'open'
  const { code, status_code } = body as { code?: unknown; status_code?: unknown }
  if (['2001', '2004'].includes(String(status_code))) return 'open'
  if (isTrouble) return 'failing'
  if (String(code).startsWith('BUS/') || status === 200) return 'refused'
  if (passing.includes(status)) return 'open'
  return status >= 400 && status < 500 && status !== 403 ? 'refused' : 'failing'
}

/** The server hasn't said anything, though somebody in between may have. */
export const gotLost = (reply: Result<unknown>): boolean => !reply.success && verdictOn(reply) === 'open'
