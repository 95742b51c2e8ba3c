/*
 * Builds the app and a bare page, drives both in a slowed Chromium and prints their times as
 * ratios. The app goes first: its requests, element trees and style rules are recorded into
 * work.json and list.json, from which the bare page then shows the same content. Both are timed by
 * the same helpers, so a wait means the same on either side. The order matters, since the
 * recording must be on disk before the bare page is first opened.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Request } from 'playwright-core'
import { build } from 'vite'
import { password } from '../sandbox/world/people'
import type { BareWork, Call, Tree } from './bench/work'
import { chromiumPath } from './chromium.mjs'
import { firstLoad } from './firstLoad'
import { readMessages, startSandbox } from './sandbox'

// npm run bench: how fast the app is, against a page that does the same work with nothing but the framework.

const dist = 'test-results/bench'
const times = 5
process.env.VITE_SAMPLES = '1'
await build({ logLevel: 'error', build: { outDir: dist, emptyOutDir: true } })
// Has to come after the first build, whose emptyOutDir would delete this output. outDir is
// resolved from root, hence the two steps up.
await build({
  configFile: false,
  root: 'scripts/bench',
  base: '/bare/',
  logLevel: 'error',
  build: { outDir: `../../${dist}/bare`, target: 'es2022' },
})

const { address } = await startSandbox({ DIST: dist })
await readMessages(address)
const profile = mkdtempSync(join(tmpdir(), 'bench-'))
const context = await chromium.launchPersistentContext(profile, {
  executablePath: chromiumPath(),
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  serviceWorkers: 'block',
})
// The names that the loader gives to functions don't exist in the browser.
await context.addInitScript('globalThis.__name = own => own')
const page = context.pages()[0]!
const longest = 60_000
page.setDefaultTimeout(longest)
// A phone of the field is about four times slower than this machine.
await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })

/**
 * Sorts a copy, so the caller's list keeps its order. Five values give index 2, the middle one;
 * ten give index 5, the upper of the two in the middle.
 */
const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]!
const repeated = async (measure: () => Promise<number>) => {
  const all: number[] = []
  for (let turn = 0; turn < times; turn++) all.push(await measure())
  return median(all)
}

/** From a tap until what it opens is on the screen; without a tap, since the page was asked for. */
const opened = (tap: string, selector: string) =>
  page.evaluate(
    ([button, wanted, limit]) =>
      new Promise<number>((resolve, reject) => {
        // performance.now() counts from the start of the navigation, so a start of 0 includes the
        // whole load, while a tap is timed from just before the click.
        const start = button ? performance.now() : 0
        // On the bare page this reaches the open that it puts on window: "open:list" calls it with
        // "list".
        if (button.startsWith('open:'))
          (window as unknown as { open(name: string): void }).open(button.slice(5))
        else if (button)
          [...document.querySelectorAll('button')].find(each => each.textContent?.includes(button))?.click()
        // offsetParent is null while the element or a parent is not displayed, so a page that
        // exists but is hidden does not count. The time is taken one frame after the element is
        // found, and the promise fails once 60 seconds have passed.
        const look = () => {
          if (document.querySelector<HTMLElement>(wanted)?.offsetParent)
            requestAnimationFrame(() => resolve(performance.now() - start))
          else if (performance.now() - start < limit) requestAnimationFrame(look)
          else reject(new Error(`${wanted} did not come up after "${button}"`))
        }
        look()
      }),
    [tap, selector, longest] as const,
  )
const painted = (selector: string) => opened('', selector)

/** The slow frames (95 of 100 are faster) while 1,000 cards run by. */
const scrolled = (card: string) =>
  page.evaluate(
    wanted =>
      new Promise<number>(resolve => {
        // Climbs from the first card to the nearest box whose overflow-y scrolls, or to the root
        // element if there is none.
        let box = document.querySelector<HTMLElement>(wanted)!
        while (box.parentElement && !/auto|scroll/.test(getComputedStyle(box).overflowY))
          box = box.parentElement
        const frames: number[] = []
        let last = performance.now()
        const step = () => {
          const now = performance.now()
          frames.push(now - last)
          last = now
          // Moves on by 240 pixels a frame until scrollTop no longer grows, which marks the end of
          // the list. Of 200 frame times, the sorted one at index 190 is the result.
          const before = box.scrollTop
          box.scrollTop += 240
          if (box.scrollTop > before) requestAnimationFrame(step)
          else resolve(frames.sort((a, b) => a - b)[Math.floor(frames.length * 0.95)]!)
        }
        requestAnimationFrame(step)
      }),
    card,
  )

const tree = (selector: string) =>
  page.evaluate(wanted => {
    // Returns a list for every node, so that comments and empty texts drop out in flatMap as empty
    // lists.
    const read = (node: Node): Tree[] => {
      if (node.nodeType === Node.TEXT_NODE) return node.textContent ? [node.textContent] : []
      if (!(node instanceof Element)) return []
      const attributes = Object.fromEntries([...node.attributes].map(({ name, value }) => [name, value]))
      return [{ tag: node.tagName.toLowerCase(), attributes, children: [...node.childNodes].flatMap(read) }]
    }
    return read(document.querySelector(wanted)!)[0]!
  }, selector)

const home = '[data-page="pages/comm/home"]'
const about = '[data-page="pages/comm/about"] .card'
const cards = '[data-page="pages/dev/manyCards"] .card'

await page.goto(address)
await page.getByPlaceholder('请输入账号').fill('director')
const size = await firstLoad(page)
await page.getByPlaceholder('请输入密码').fill(password)
await page.getByRole('button', { name: '登录' }).click()
await page.waitForSelector(home)
await page.waitForTimeout(1500)

/**
 * Recording begins only after the login and its pause, which keeps the calls of signing in out of
 * the start that is replayed.
 */
const calls: { call: Call; begin: number; end: number }[] = []
const begun = new Map<Request, number>()
page.on('request', request => void begun.set(request, performance.now()))
page.on('requestfinished', request => {
  if (request.resourceType() !== 'fetch' && request.resourceType() !== 'xhr') return
  const { accept, authorization, key } = request.headers()
  calls.push({
    call: {
      url: request.url(),
      method: request.method(),
      headers: Object.fromEntries(
        Object.entries({ accept, authorization, key }).filter(([, value]) => value),
      ) as Record<string, string>,
      body: request.postData() ?? undefined,
    },
    begin: begun.get(request) ?? 0,
    end: performance.now(),
  })
})
await page.goto(address)
await painted(home)
const work = { requests: [], css: '' } as unknown as BareWork
let end = 0
// A call that begins after one of the current group has ended may depend on it, so it opens a new
// group; end holds the earliest end in the group. With calls at 0 to 100, 20 to 60 and 70 to 90,
// the second joins the first and lowers end to 60, so the third starts another group.
for (const each of calls.sort((a, b) => a.begin - b.begin)) {
  if (each.begin >= end) work.requests.push([])
  work.requests.at(-1)!.push(each.call)
  end = each.begin >= end ? each.end : Math.min(end, each.end)
}
await page.waitForTimeout(1500)
work.home = await tree(home)

await page.getByText('我的', { exact: true }).last().click()
// A tap right behind another would not count.
await page.waitForTimeout(600)
const open = await repeated(async () => {
  const time = await opened('下载分享及检测更新', about)
  await page.waitForTimeout(600)
  // Copied once, and after the time was taken, so the copying is not measured.
  work.page ??= await tree('[data-page="pages/comm/about"]')
  await page.goBack()
  await page.waitForTimeout(400)
  return time
})
// An address that differs only in its hash would keep the document and its clock; the blank page
// in between forces a real load.
await page.goto('about:blank')
await page.goto(`${address}/#pages/dev/manyCards`)
await painted(cards)
await page.waitForTimeout(1000)
// A file of its own: the start doesn't load it.
writeFileSync(`${dist}/bare/list.json`, JSON.stringify(await tree('[data-page="pages/dev/manyCards"]')))
work.css = await page.evaluate(() =>
  [...document.styleSheets].flatMap(sheet => [...sheet.cssRules].map(rule => rule.cssText)).join('\n'),
)
const scroll = await scrolled(cards)

writeFileSync(`${dist}/bare/work.json`, JSON.stringify(work))
const bare = `${address}/bare/index.html`
// Turn by turn: what else this machine does slows both.
const starts: Record<'own' | 'filled' | 'bare', number[]> = { own: [], filled: [], bare: [] }
// Ten turns. Both app figures come from one load and count from its start, so filled includes the
// time of own.
for (let turn = 0; turn < 2 * times; turn++) {
  await page.goto(address)
  starts.own.push(await painted(home))
  starts.filled.push(await painted(`${home} .card`))
  await page.waitForTimeout(1500)
  await page.goto(bare)
  starts.bare.push(await painted(home))
}
/**
 * Each turn loads the bare page anew, because its open replaces the home tree and offers no way
 * back.
 */
const bareOpen = await repeated(async () => {
  await page.goto(bare)
  await painted(home)
  await page.waitForTimeout(600)
  return opened('open:page', about)
})
await opened('open:list', cards)
await page.waitForTimeout(1000)
const bareScroll = await scrolled(cards)

const line = (name: string, own: number, other: number) =>
  console.log(
    `${name}: ${(own / other).toFixed(2)} times a bare page (${own.toFixed(0)} ms to ${other.toFixed(0)} ms)`,
  )
console.log(`first load: ${size.toFixed(1)} KB of scripts, compressed`)
line('start to home tab', median(starts.own), median(starts.bare))
line('start to its first card', median(starts.filled), median(starts.bare))
line('open a page', open, bareOpen)
line('slow frame in a list of 1,000 cards', scroll, bareScroll)

await context.close()
rmSync(profile, { recursive: true, force: true })
process.exit()
