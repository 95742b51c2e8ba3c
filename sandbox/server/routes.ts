import type { World } from '../world'
import type { Person } from '../world/people'

/** A record as it comes over the wire. */
export type Json = Record<string, unknown>

export interface Call {
  method: string
  path: string
  query: Record<string, string>
  body: Json
  /** The body as it came; files are in it. */
  raw?: Buffer
  headers: Record<string, string>
  /** Who holds the token. */
  person: Person
  world: World
  now: number
}

/** The call is answered with this status and message. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly more: Json = {},
  ) {
    super(message)
  }
}

export function refuse(status: number, message: string, code?: string): never {
  throw new Refusal(status, message, code ? { code } : {})
}

interface Route {
  method: string
  path: string
  open: boolean
  answer: (call: Call) => unknown
}

const exact = new Map<string, Route>()
const beginnings: Route[] = []

function add(method: string, path: string, open: boolean, answer: Route['answer']): void {
  const route = { method, path, open, answer }
  const isThere =
    exact.has(`${method} ${path}`) ||
    beginnings.some(each => `${each.path}*` === path && each.method === method)
  if (isThere) throw new Error(`${method} ${path} is answered in two places`)
  if (path.endsWith('*')) beginnings.push({ ...route, path: path.slice(0, -1) })
  else exact.set(`${method} ${path}`, route)
}

/** What `answer` returns is the body of the reply. A path that ends in "*" stands for all that begin like it. */
export const route = (method: string, path: string, answer: Route['answer']): void =>
  add(method, path, false, answer)

/** The same for calls that need no token. */
export const openRoute = (method: string, path: string, answer: Route['answer']): void =>
  add(method, path, true, answer)

export const findRoute = (method: string, path: string): Route | undefined =>
  exact.get(`${method} ${path}`) ??
  beginnings
    .filter(route => route.method === method && path.startsWith(route.path))
    .sort((a, b) => b.path.length - a.path.length)[0]
