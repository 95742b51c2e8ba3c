import { setLoginMessage } from '@/common/session'
import type { Launch } from '@/platform/apps'
import { decode } from '@/platform/pages/address'
import { settings } from '@/settings'

/** The value at a position of the query, whatever its name. */
function getArguments(text: string, position: number): string | undefined {
  const pair = text.slice(text.indexOf('?') + 1).split('&')[position]
  return text.includes('?') && pair?.includes('=') ? decode(pair.slice(pair.indexOf('=') + 1)) : undefined
}

/** A sibling app may hand its account over. Anybody else's launch ends an earlier hand-over. */
export async function checkArguments(launch: Launch | undefined): Promise<void> {
  if (!launch?.address) return
  const type = getArguments(launch.address, 0)
  const sibling = type === 'dpq' || type === 'lwt' ? settings.siblingApps[type] : undefined
  const isOtherJump = !!sibling && launch.caller === sibling.id
  const otherAccount = (isOtherJump && getArguments(launch.address, 1)) || ''
  await setLoginMessage({ isOtherJump, otherAccount })
}
