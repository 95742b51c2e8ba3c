import type { Page } from 'playwright-core'

/** Compressed size of the scripts that the page has loaded so far, in KB. */
export const firstLoad = (page: Page): Promise<number> =>
  page.evaluate(() => {
    const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const scripts = loaded.filter(each => new URL(each.name).pathname.endsWith('.js'))
    return scripts.reduce((sum, each) => sum + each.encodedBodySize, 0) / 1000
  })
