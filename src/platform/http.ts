import { replyOf } from './encoding'
import { readFile } from './files'
import { within } from './patience'
import { hearSandbox } from './sandbox'

// On a phone the container hands these calls to native HTTP, since the servers answer no web view's cross-origin
// questions.

export interface HttpAnswer {
  answered: true
  status: number
  headers: Record<string, string>
  /** Parsed JSON, or the text when it is none. */
  body: unknown
}
export interface NoAnswer {
  answered: false
  timedOut: boolean
  /** Nothing was sent: a file of it is no longer on the phone. */
  fileGone?: true
}

interface Call {
  url: string
  headers?: Record<string, string>
  timeout?: number
}

const requestTimeout = 20_000
/** Beside the time that its files take. */
const uploadTimeout = 60_000
const downloadTimeout = 60_000

async function exchange<T>(
  { url, headers, timeout = requestTimeout }: Call,
  init: RequestInit,
  open: (response: Response) => Promise<T>,
  late?: (answer: Promise<T | NoAnswer>) => void,
): Promise<T | NoAnswer> {
  const control = new AbortController()
  const ask = async (): Promise<T | NoAnswer> => {
    try {
      const response = await fetch(url, { ...init, headers, signal: control.signal, cache: 'no-store' })
      hearSandbox(response)
      return await open(response)
    } catch {
      return { answered: false, timedOut: false }
    }
  }
  // Native HTTP does not hear of the signal, so its answer is not waited for.
  const asked = ask()
  const overtime = { answered: false, timedOut: true } as const
  const answer = await within(timeout, asked, overtime)
  if (answer === overtime) late?.(asked)
  control.abort()
  return answer
}

/** What the container of an iPhone puts in place of JSON that it can't read, as of a reply without content. */
const unread = /^"未能读取数据，/

async function answerOf(response: Response): Promise<HttpAnswer> {
  const headers = Object.fromEntries(response.headers)
  const text = await response.text()
  return { answered: true, status: response.status, headers, body: replyOf(unread.test(text) ? '' : text) }
}

/** Never rejects. */
export const send = (request: Call & { method: string; body?: string }): Promise<HttpAnswer | NoAnswer> =>
  exchange(request, { method: request.method, body: request.body }, answerOf)

export interface UploadFile {
  /** Name of the form field. */
  name: string
  filePath: string
  fileName?: string
}

/** Bytes a second. A video from the edge of the network takes longer than a request may. */
const slowestUpload = 40_000

/** The last one that ran out of time: a phone goes on with it. */
let lateUpload: Promise<void> | undefined
/** Its connection may have died without a word. */
const latePatience = 15_000
/** What arrived after all, until it is asked for again. */
const lateAnswers = new Map<string, HttpAnswer>()

function takeLate(what: string): HttpAnswer | undefined {
  const answer = lateAnswers.get(what)
  lateAnswers.delete(what)
  return answer
}

/** One multipart POST. Never rejects. What is still going up has the line for a moment, and counts whenever it arrives. */
export async function upload(
  request: Call & { fields?: Record<string, string>; files: UploadFile[] },
): Promise<HttpAnswer | NoAnswer> {
  const form = new FormData()
  for (const [name, value] of Object.entries(request.fields ?? {})) form.append(name, value)
  let size = 0
  for (const { name, filePath, fileName = filePath } of request.files) {
    const content = await readFile(filePath)
    if (!content) return { answered: false, timedOut: false, fileGone: true }
    form.append(name, content, fileName)
    size += content.size
  }
  const timeout = uploadTimeout + (size / slowestUpload) * 1000
  const what = JSON.stringify([request.url, request.fields, request.files])
  const earlier = lateUpload
  if (earlier) await within(latePatience, earlier, undefined)
  if (lateUpload === earlier) lateUpload = undefined
  const arrived = takeLate(what)
  if (arrived) return arrived
  const answer = await exchange({ timeout, ...request }, { method: 'POST', body: form }, answerOf, late => {
    lateUpload = late.then(its => void (its.answered && its.status === 200 && lateAnswers.set(what, its)))
  })
  return answer.answered ? answer : (takeLate(what) ?? answer)
}

export const download = (request: Call): Promise<{ answered: true; status: number; file: Blob } | NoAnswer> =>
  exchange({ timeout: downloadTimeout, ...request }, {}, async response => ({
    answered: true as const,
    status: response.status,
    file: await response.blob(),
  }))
