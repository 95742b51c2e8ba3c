import type { Page, Request } from 'playwright-core'

/** What pages say while they wait. */
export const loadingText = '加载中'

/** Watches a page from now on. The answer waits until the servers have answered it, and it has drawn what they said. */
export function settling(page: Page): () => Promise<void> {
  const asked = new Set<Request>()
  page.on('request', request => void asked.add(request))
  page.on('requestfinished', request => void asked.delete(request))
  page.on('requestfailed', request => void asked.delete(request))
  return async () => {
    for (let quiet = 0, turn = 0; quiet < 3 && turn < 600; turn++) {
      await page.waitForTimeout(50)
      const isBusy =
        asked.size || (await page.evaluate(text => document.body.innerText.includes(text), loadingText))
      quiet = isBusy ? 0 : quiet + 1
    }
  }
}
