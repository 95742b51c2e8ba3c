import { md5Hex } from '@/common/cipher/digest'
import { read } from '@/common/storage'
import { now } from '@/platform/clock'
import { settings } from '@/settings'
import { withQuery } from './query'

/** Path prefixes of the servers behind the main address. */
const configurl = {
  SERVER_URL: '/quv-otp/',
  SERVER_URL2: '/file-server/',
  SERVER_URL3: '/common-activiti/',
  SERVER_URL4: '/commons-oauth/',
  SERVER_URL5: '/commons-notify/',
  SERVER_URL6: '/quv-pla/',
  SERVER_URL7: '/commons-feedback/',
  SERVER_URL8: '/quv-controlcenter-schedule/',
  SERVER_URL9: '/smartDevice',
  SERVER_URL10: '/quv-car',
  SERVER_URL_77: '/quv-sl',
} as const

let base = settings.server

export const getCurrentUrl = (): string => base

/** Takes over a replacement of the address that was stored on this phone. */
export const getDomaiName = (): string => (base = read('saveUrl') || base)

export const getToken = (): string => read('lgmessage')

const getUrl = (path: string): string => `${base}${configurl.SERVER_URL4}${path}`

/** Where a path that names no server goes: accounts to the account service, the rest to the person service. */
export const routedUrl = (path: string): string =>
  [0, 1].includes(path.indexOf('user/')) ? getUrl(path) : `${base}${configurl.SERVER_URL}${path}`

export const uploadFileUrl = (name: string): string => `${base}${configurl.SERVER_URL2}${name}`

export const isFullUrl = (path: string): boolean => /^https?:/i.test(path)

/** The token goes to our own servers only. Where an address leads is known once it is read as a browser reads it. */
export function isOwnServer(url: string): boolean {
  const app = globalThis.location?.href ?? 'http://localhost'
  try {
    return new URL(url, app).href.startsWith(new URL(`${base}/`, app).href)
  } catch {
    return false
  }
}

export const isFileId = (fileId: unknown): fileId is string =>
  typeof fileId === 'string' && /^[0-9a-f]{32}$/.test(fileId)

/** A signed link to a stored file; nothing for an id that no file can have. */
export function getFileUrl(fileId: string | undefined): string | undefined {
  if (!isFileId(fileId)) return undefined
  const timestamp = now()
  return withQuery(`${base}/file-server/downloadFile/file`, {
    token: getToken(),
    timestamp,
    sign: md5Hex(`${fileId}${timestamp}${settings.fileSignText}`),
    fileId,
  })
}
