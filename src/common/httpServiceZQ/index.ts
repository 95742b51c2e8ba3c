import { autoBaseHttpRequest, type RequestContent } from './client'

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
  type RequestContent,
  type RequestData,
} from './client'

interface Options {
  loading?: boolean
}

const shorthand =
  (method: 'GET' | 'POST' | 'PUT') =>
  <T = unknown>(path: string, data: RequestContent = {}, { loading = false }: Options = {}) =>
    autoBaseHttpRequest<T>(loading, path, data, method)

export const get = shorthand('GET')
export const post = shorthand('POST')
export const put = shorthand('PUT')
