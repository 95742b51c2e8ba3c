import { shallowRef } from 'vue'
import { get, getCurrentUrl, getToken, isFullUrl, withQuery } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { builtInHelp } from './helpTexts'

/** The help card that lies over the page; empty text shows that there is none. */
export const helpCard = shallowRef<{ text: string }>()

/** The first marker becomes the access token, in addresses of the main server only. */
export function withAccessToken(link: string): string {
  const base = getCurrentUrl()
  const own = isFullUrl(link)
    ? base !== '' && link.startsWith(`${base}/`)
    : link.startsWith('/') && !link.startsWith('//')
  return own ? link.replace('[[TKN]]', encodeURIComponent(getToken())) : link
}

/** Shows the help of a page. Some pages work before anybody signed in and have their text in the app. */
export async function showHelp(key: string, inApp = false): Promise<void> {
  if (inApp || !key || getNetStateIsOffline_sync()) {
    helpCard.value = { text: builtInHelp[key] ?? '' }
    return
  }
  const path = withQuery('/commons-feedback/prompt/get/category/key', { key, category: 'APP' })
  const reply = await get<{ data?: unknown }>(path, {}, { loading: true })
  if (reply.success && typeof reply.data?.data === 'string') helpCard.value = { text: reply.data.data }
}
