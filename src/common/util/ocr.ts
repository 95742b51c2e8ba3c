/*
 * Reads the text on a stored photo with a recognition service in two requests: the first trades
 * the configured key for an access token, the second sends the picture with it. The token is not
 * kept, so each call fetches a new one. A missing file or an unanswered request gives an empty
 * list, which callers can't tell from a photo without text.
 */
import { appAgent } from '@/common/httpServiceZQ/client'
import { withQuery } from '@/common/httpServiceZQ/query'
import { toBase64Text } from '@/platform/encoding'
import { readFile } from '@/platform/files'
import { send } from '@/platform/http'
import { settings } from '@/settings'

export interface Line {
  words: string
  /** Where it stands on the photo. */
  location?: { left: number; top: number; width: number; height: number }
}

/** The lines of text on a photo; none when the service can't read it or does not answer. */
export async function checkSign(filePath: string): Promise<Line[]> {
  const { address, key, secret } = settings.ocr
  const grant = { grant_type: 'client_credentials', client_id: key, client_secret: secret }
  const headers = { 'App-Agent': appAgent() }
  const token = await send({ method: 'GET', url: withQuery(`${address}/oauth/2.0/token`, grant), headers })
  const photo = await readFile(filePath)
  // Without a token or a readable file the second request is not made.
  if (!token.answered || token.status !== 200 || !photo) return []
  const { access_token } = token.body as { access_token?: string }
  // The body is a form, and Base64 text may contain + and =. URLSearchParams escapes them; a bare
  // + would arrive as a space.
  const answer = await send({
    method: 'POST',
    url: withQuery(`${address}/rest/2.0/ocr/v1/accurate`, { access_token }),
    headers: { ...headers, 'Content-Type': 'application/x-www-form-urlencoded', Accept: 'application/json' },
    body: new URLSearchParams({
      image: await toBase64Text(photo),
      recognize_granularity: 'big',
      detect_direction: 'true',
    }).toString(),
  })
  return answer.answered ? ((answer.body as { words_result?: Line[] }).words_result ?? []) : []
}
