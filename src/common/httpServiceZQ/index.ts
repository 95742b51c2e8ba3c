import { autoBaseHttpRequest, type RequestData } from './client'

export * from './addresses'
export { withQuery, type QueryValue } from './query'
export {
  autoBaseHttpRequest,
  autoHttpRequest,
  getUrlHeard,
  setReLogin,
  startSession,
  versionText,
  withFreshToken,
  type Method,
  type RequestData,
} from './client'

interface Options {
  loading?: boolean
}

const shorthand =
  (method: 'GET' | 'POST' | 'PUT') =>
  <T = unknown>(path: string, data: RequestData = {}, { loading = false }: Options = {}) =>
    autoBaseHttpRequest<T>(loading, path, data, method)

export const get = shorthand('GET')
export const post = shorthand('POST')
export const put = shorthand('PUT')
