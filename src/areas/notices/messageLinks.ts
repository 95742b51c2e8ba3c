/*
 * Opens the page that a link inside a message points to, chosen by the link's data attributes.
 */
import type { PageHandle } from '@/platform/pages'

/** Opens what a link inside a message speaks of. */
export function followMessageLink(open: PageHandle['open'], link: Record<string, string>): void {
  const id = link['data-id']
  // The targets are functions so that looking one up opens nothing yet.
  const targets: Record<string, () => unknown> = {
    1: () => open('pages/comm/userInfo', { personId: id }),
    2: () => open('pages/comm/tempOrganize', { id }),
    3: () => open('pages/comm/ranksDetail', { id }),
    4: () => open('pages/comm/contractorDetail', { id }),
    5: () =>
      open('pages/comm/illegalDetails', { id: link['data-violationid'], personId: link['data-violatorid'] }),
  }
  // A missing or unknown kind finds no target, and the tap does nothing.
  void targets[link['data-fl'] ?? '']?.()
}
