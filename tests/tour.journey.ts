/*
 * Builds the app, serves it from the sandbox and runs one test per registered page in a real
 * browser. A test borrows a signed-in visitor from idle, or signs one in, opens the page and
 * gathers into the visitor's faults what the listeners of watch, the readable text and hardToRead
 * report; an empty list passes. Visitors go back to idle for the next page of the same account,
 * which is why the pages are sorted by account. A last case draws on a photo and compares the
 * pixels of both copies.
 */
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { promisify } from 'node:util'
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { launchBrowser } from '../scripts/browser'
import { refusalOf } from '../scripts/refusal'
import { readMessages, startSandbox } from '../scripts/sandbox'
import { enlargeText } from '../scripts/textSize'
import { loadingText, settling } from '../scripts/settled'
import { password } from '../sandbox/world/people'
import { hardToRead } from './hardToRead'
import { registry } from '../src/app/registry'

// Opens every page that is built, by the example in its entry, and looks for what can't be meant or read. Its phone has a
// larger font, in percent: TEXT=160 npm run tour

const pages = Object.entries(registry)
  // The first page is seen at every start.
  .filter(([path]) => path !== 'pages/comm/index' && existsSync(`src/${path}.vue`))
  .map(([path, { example = '', as = 'director' }]) => ({ path, example, as }))
  .sort((a, b) => a.as.localeCompare(b.as))

/**
 * Tested line by line: the word bounds let 'nullable' pass and stop 'NaN kg', and 没有找到 counts only
 * at the start of a line.
 */
const slips = /\b(undefined|NaN|null|Invalid Date)\b|\[object \w+\]|加载失败|^没有找到/

/** Somebody who has signed in and opens one page after the other. */
interface Visitor {
  account: string
  page: Page
  settled: () => Promise<void>
  faults: string[]
}

let browser: Browser
let address = ''
let stop: () => void
const idle: Visitor[] = []

beforeAll(async () => {
  // A build for developers: its pages can be opened by their address, and the framework says what it finds wrong.
  const DIST = 'test-results/tour'
  const options = ['--mode', 'development', '--minify', 'false', '--outDir', DIST, '--logLevel', 'error']
  const env = { ...process.env, NODE_ENV: 'development' }
  await promisify(execFile)('node_modules/.bin/vite', ['build', ...options], { env })
  ;({ address, stop } = await startSandbox({ DIST, TZ: 'Asia/Shanghai', STRICT: '1' }))
  await readMessages(address)
  browser = await launchBrowser()
})
afterAll(async () => {
  // Both are still undefined when the setup failed before it reached them.
  await browser?.close()
  stop?.()
})

function watch(page: Page, faults: string[]): void {
  page.on('pageerror', error => void faults.push(`page error: ${error.message}`))
  page.on('console', message => {
    const text = message.text()
    // Failed loads are left to the two listeners below, or one failure would count twice.
    const isError = message.type() === 'error' && !text.startsWith('Failed to load resource')
    if (isError || text.startsWith('[Vue warn]')) faults.push(text)
  })
  page.on('requestfailed', request => {
    const { errorText = '' } = request.failure() ?? {}
    // Of a page that was left.
    if (errorText !== 'net::ERR_ABORTED') faults.push(`${errorText} ${request.url()}`)
  })
  page.on('response', reply => {
    // A refusal can come with a status below 400, so the header is looked at too.
    if (reply.status() >= 400 || 'x-sandbox-refusal' in reply.headers()) faults.push(refusalOf(reply))
  })
}

const landings: Record<string, string> = { nobody: 'login', newcomer: 'meZQ', retired: 'loginCheckOutPerson' }

/**
 * The list of idle visitors is emptied in one go before the first context is closed, so a test
 * that runs at the same time can't pick one that is about to go.
 */
async function signIn(account: string): Promise<Visitor> {
  // Pages are sorted by who opens them: the others are done.
  for (const other of idle.splice(0)) await other.page.context().close()
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    reducedMotion: 'reduce',
  })
  await context.addInitScript(enlargeText, Number(process.env.TEXT ?? 130))
  const page = await context.newPage()
  const visitor: Visitor = { account, page, settled: settling(page), faults: [] }
  watch(page, visitor.faults)
  await page.goto(address)
  if (account !== 'nobody') {
    await page.getByPlaceholder('请输入账号').fill(account)
    await page.getByPlaceholder('请输入密码').fill(password)
    await page.getByRole('button', { name: '登录' }).click()
  }
  await page.locator(`[data-page="pages/comm/${landings[account] ?? 'home'}"]`).waitFor()
  // The tests call openInstead without a check, so it has to be there before the visitor is handed
  // out.
  await page.waitForFunction(() => window.openInstead)
  await visitor.settled()
  return visitor
}

/** All that can be read, in fields too. */
const linesOn = (page: Page) =>
  page.evaluate(() => {
    // innerText leaves out the values and placeholders of fields, so they are gathered apart.
    const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')]
    const typed = fields.flatMap(field => [field.value, field.placeholder])
    return [...document.body.innerText.split('\n'), ...typed]
  })

// A long path stays whole in its test's name.
const named = pages.map(page => [page.path, page] as const)
it.concurrent.each(named)('%s', async (_, { path, example, as }) => {
  // Nothing is awaited between the search and the splice, so two tests can't take the same
  // visitor.
  const known = idle.findIndex(each => each.account === as)
  const visitor = known < 0 ? await signIn(as) : idle.splice(known, 1)[0]!
  const { page, faults } = visitor
  // Emptied in place, because the listeners keep pushing to this very array. What came up at
  // sign-in is dropped with it.
  faults.length = 0
  // An example 'id=5' opens the path with ?id=5. One such as 'pages/a > 详情 > 编辑' opens pages/a and
  // then taps 详情 and 编辑 to get to the page.
  const [first = '', ...taps] = /^(pages|other)\//.test(example)
    ? example.split(' > ')
    : [`${path}?${example}`]
  await page.evaluate(opened => window.openInstead!(opened), first)
  for (const tap of taps)
    await page.getByText(tap, { exact: true }).locator('visible=true').first().dispatchEvent('click')
  // Looked at twice, since a page can show and then close itself while it settles. A timeout
  // becomes false, so the text is still searched.
  const isThere = await page
    .locator(`[data-page="${path}"]`)
    .waitFor({ timeout: 10_000 })
    .then(() => visitor.settled())
    .then(() => page.locator(`[data-page="${path}"]`).isVisible())
    .catch(() => false)
  if (!isThere) faults.push('the page does not show, or has closed itself')
  faults.push(...(await linesOn(page)).filter(line => slips.test(line) || line.includes(loadingText)))
  faults.push(...(await page.evaluate(hardToRead)))
  // Given back before the expectation, which may throw; the copy made there keeps the message as
  // it was when the next test empties the array.
  idle.push(visitor)
  expect(faults.slice()).toEqual([])
})

it('keeps what is written on a photo of the album as a new one', async () => {
  const { page } = await signIn('supervisor')
  const photos = page.locator('.tile img')
  await page.evaluate(() => window.openInstead!('pages/quorlin/photo/photograph?type=0'))
  await page.getByRole('button', { name: '拍照' }).click()
  await page.getByText('已保存 1 张').waitFor()
  await page.evaluate(() => window.openInstead!('pages/quorlin/photo/photograph?type=1'))
  await page.locator('[data-button="selectPhotos"]').locator('visible=true').click()
  await photos.first().click()
  await page.getByRole('button', { name: '编辑' }).click()
  await page.locator('canvas').waitFor()
  await page.waitForTimeout(300)
  const paper = await page.locator('canvas').boundingBox()
  await page.mouse.move(paper!.x + 40, paper!.y + 40)
  await page.mouse.down()
  await page.mouse.move(paper!.x + 200, paper!.y + 120, { steps: 8 })
  await page.mouse.up()
  await page.getByText('保存', { exact: true }).click()
  await page.getByText('已存入随手拍相册').waitFor()
  await page.evaluate(() => window.openInstead!('pages/quorlin/photo/photograph?type=1'))
  await expect.poll(() => photos.count()).toBe(2)
  // The line is on the photo itself. Tiles show small copies of both.
  const [written, plain] = await photos.evaluateAll(images =>
    (images as HTMLImageElement[]).map(image => {
      const canvas = Object.assign(document.createElement('canvas'), {
        width: image.naturalWidth,
        height: image.naturalHeight,
      })
      const context = canvas.getContext('2d')!
      context.drawImage(image, 0, 0)
      const { data } = context.getImageData(0, 0, canvas.width, canvas.height)
      // Four bytes make a pixel, red first and green next. Red 230 with green 40 counts, white
      // with 255 in both doesn't.
      const red = data.filter((value, at) => at % 4 === 0 && value > 200 && data[at + 1]! < 90).length
      return { width: canvas.width, red: red / (canvas.width * canvas.height) }
    }),
  )
  expect(written!.width).toBe(plain!.width)
  expect(plain!.red).toBe(0)
  expect(written!.red).toBeGreaterThan(0)
})
