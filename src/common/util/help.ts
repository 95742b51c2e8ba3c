import { shallowRef } from 'vue'
import { get, getCurrentUrl, getToken, isOwnServer, withQuery } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { builtInHelp, offlineHelp } from './helpTexts'

/** The help card that lies over the page; empty text shows that there is none. */
export const helpCard = shallowRef<{ text: string }>()

/** An address of the main server gets the access token for its first marker. No other address does. */
export function helpAddress(link: string): string {
  const isPath = link.startsWith('/') && !link.startsWith('//')
  const address = isPath ? getCurrentUrl() + link : link
  return isOwnServer(address) ? address.replace('[[TKN]]', encodeURIComponent(getToken())) : address
}

/** The help text that the server keeps for a page. */
async function showAppHelp(key: string): Promise<string | undefined> {
  const path = withQuery('/commons-feedback/prompt/get/category/key', { key, category: 'APP' })
  const reply = await get(path, {}, { loading: true })
  const text = reply.success ? (reply.data ?? '') : undefined
  return typeof text === 'string' ? text : undefined
}

/** What the server says about using the app as a whole. */
export async function showAppText(): Promise<void> {
  const reply = await get<string>('/commons-feedback/prompt/get/App/RichText', {}, { loading: true })
  if (reply.success) helpCard.value = { text: typeof reply.data === 'string' ? reply.data : '' }
}

/** Shows the help of a page: the app's own text where it has one, which needs neither a sign-in nor a network. */
export async function showHelp(key: string, inApp = key in builtInHelp): Promise<void> {
  if (inApp || !key || !getToken() || getNetStateIsOffline_sync()) {
    helpCard.value = { text: builtInHelp[key] ?? offlineHelp[key] ?? '' }
    return
  }
  const text = await showAppHelp(key)
  if (text !== undefined) helpCard.value = { text }
}
