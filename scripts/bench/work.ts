export type Tree = string | { tag: string; attributes: Record<string, string>; children: Tree[] }

export interface Call {
  url: string
  method: string
  headers: Record<string, string>
  body?: string
}

export interface BareWork {
  css: string
  /** Requests that the app had to wait for, in the order in which it did; those in one list went out together. */
  requests: Call[][]
  home: Tree
  page: Tree
}
