import { autoBaseHttpRequest, type Options, type RequestContent } from './client'

export * from './addresses'
export { withQuery, type QueryValue } from './query'
export {
  appAgent,
  autoBaseHttpRequest,
  autoHttpRequest,
  currentSession,
  getUrlHeard,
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
