import { Refused, type Native, type Options } from './native'
import type { System } from './sources'

interface Question {
  method: string
  url: string
  headers: Record<string, string>
  body?: string | Buffer
}
export interface Reply {
  status: number
  headers: Record<string, string>
  body: Buffer
}

/** Every server of the simulated phone has a name in this domain, and is the sandbox. */
const domain = '.example'

/** What the connection itself settles. */
const ofConnection = /^(host|connection|content-length|transfer-encoding|accept-encoding|content-encoding)$/i

/** The phone's way to the servers. */
export class Web {
  isThere = true
  /** Each path that the app has asked a server for. */
  readonly asked: string[] = []
  private life = new AbortController()

  constructor(
    private readonly sandbox: string,
    private readonly system: System,
    private readonly move: (place: string) => void,
  ) {}

  /** The process ends, and with it all that is under way. */
  drop(): void {
    this.life.abort()
    this.life = new AbortController()
  }

  async ask({ method, url, headers, body }: Question): Promise<Reply> {
    const { hostname, pathname, search } = new URL(url)
    this.asked.push(pathname)
    if (!this.isThere || !hostname.endsWith(domain))
      throw new Refused(
        `Unable to resolve host "${hostname}": No address associated with hostname`,
        'UnknownHostException',
      )
    const sent = Object.entries(headers).filter(([name]) => !ofConnection.test(name))
    try {
      const reply = await fetch(this.sandbox + pathname + search, {
        method,
        headers: sent,
        body: body as BodyInit | undefined,
        signal: this.life.signal,
      })
      const place = reply.headers.get('x-sandbox-position')
      if (place) this.move(place)
      const content = Buffer.from(await reply.arrayBuffer())
      const told = [...reply.headers].filter(([name]) => !ofConnection.test(name))
      return { status: reply.status, headers: Object.fromEntries(told), body: content }
    } catch {
      throw new Refused('unexpected end of stream', 'IOException')
    }
  }

  private async request({ url, method = 'GET', headers = {}, ...rest }: Options) {
    const asked = { ...(headers as Record<string, string>) }
    const body = /^(DELETE|PATCH|POST|PUT)$/.test(method) ? bodyOf(rest, asked) : undefined
    const reply = await this.ask({ method, url, headers: asked, body })
    return {
      status: reply.status,
      headers: reply.headers,
      url,
      data: dataOf[this.system](reply, rest.responseType),
      ...(reply.status >= 400 && { error: true }),
    }
  }

  readonly plugin: Native = {
    request: options => this.request(options),
    ...Object.fromEntries(
      ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'].map(method => [
        method.toLowerCase(),
        (options: Options) => this.request({ ...options, method }),
      ]),
    ),
  }
}

/** As native code writes a body, from what the container made of the page's. */
function bodyOf({ data, dataType }: Options, headers: Record<string, string>): string | Buffer | undefined {
  const name = Object.keys(headers).find(each => each.toLowerCase() === 'content-type')
  const type = name && headers[name]
  if (data === undefined || data === null || !type) return undefined
  const text = typeof data === 'string' ? data : JSON.stringify(data)
  if (type.includes('application/json')) return text
  if (dataType === 'file') return Buffer.from(text, 'base64')
  if (type.includes('application/x-www-form-urlencoded') && typeof data === 'object')
    return new URLSearchParams(data as Record<string, string>).toString()
  if (dataType !== 'formData') return text
  const boundary = /boundary="?([^";]+)/.exec(type)?.[1] ?? crypto.randomUUID()
  headers[name] = `multipart/form-data; boundary=${boundary}`
  // It writes names byte by byte: of other letters than Latin ones only half remains.
  const latin = (line: string) => Buffer.from(`${line}\r\n`, 'latin1')
  const parts = (data as Options[]).flatMap(({ key, type: kind, value, fileName, contentType }) => [
    latin(`--${boundary}`),
    ...(kind === 'string'
      ? [latin(`Content-Disposition: form-data; name="${key}"`), latin(''), Buffer.from(String(value))]
      : [
          latin(`Content-Disposition: form-data; name="${key}"; filename="${fileName}"`),
          latin(`Content-Type: ${contentType}`),
          latin('Content-Transfer-Encoding: binary'),
          latin(''),
          Buffer.from(String(value), 'base64'),
        ]),
    latin(''),
  ])
  return Buffer.concat([...parts, latin(`--${boundary}--`)])
}

const textOf = (body: Buffer) => body.toString().replace(/\r\n?/g, '\n').replace(/\n$/, '')

const dataOf: Record<System, (reply: Reply, responseType?: string) => unknown> = {
  android: ({ status, headers, body }, responseType) => {
    const type = headers['content-type'] ?? ''
    if (/application\/(vnd\.api\+)?json/.test(type)) return parsed(textOf(body))
    if (status < 400 && /^(arraybuffer|blob)$/i.test(responseType ?? '')) return body.toString('base64')
    return status < 400 && responseType === 'json' ? parsed(textOf(body)) : textOf(body)
  },
  ios: ({ headers, body }, responseType) => {
    if (!/application\/json/i.test(headers['content-type'] ?? '') && responseType !== 'json')
      return /^(arraybuffer|blob)$/i.test(responseType ?? '') ? body.toString('base64') : body.toString()
    try {
      return JSON.parse(body.toString())
    } catch {
      // What is wrong with a reply, as one without any content, stands in its place.
      return '未能读取数据，因为它的格式不正确。'
    }
  },
}

/** It looks at a reply before it parses it: texts keep their escapes, and a number has to be a small one. */
function parsed(text: string): unknown {
  const content = text.trim()
  if (content === '') return ''
  if (/^".*"$/.test(content)) return content.slice(1, -1)
  if (/^-?\d+$/.test(content) && Number(content) !== (Number(content) | 0))
    throw new Refused(`For input string: "${content}"`, 'NumberFormatException')
  try {
    return JSON.parse(content)
  } catch {
    return text
  }
}
