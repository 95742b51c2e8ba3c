import { autoBaseHttpRequest, type Options, type RequestContent } from './client'

// The road to the servers: `get`, `post` and `put` add the token, seal query and body, and always answer with a `Result`.
// Of a failure the user has been told then, unless `quiet` is said. An expired token is renewed once for all who met it.
// Some services send nothing in place of an empty list or a record that is gone: `listOf` and `foundOf` tell them apart.

export * from './addresses'
export { withQuery, type QueryValue } from './query'
export {
  appAgent,
  autoBaseHttpRequest,
  autoHttpRequest,
  currentSession,
  requestHeaders,
  messageOf,
  setReLogin,
  startSession,
  unansweredText,
  versionText,
  withFreshToken,
  type Method,
  type Options,
  type RequestContent,
  type RequestData,
} from './client'

const shorthand =
  (method: 'GET' | 'POST' | 'PUT') =>
  <T = unknown>(path: string, data: RequestContent = {}, options: Options & { loading?: boolean } = {}) =>
    autoBaseHttpRequest<T>(options.loading ?? false, path, data, method, options)

export const get = shorthand('GET')
export const post = shorthand('POST')
export const put = shorthand('PUT')
