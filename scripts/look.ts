import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { parseArgs } from 'node:util'
import { launchBrowser } from './browser'
import { startDevServer } from './devServer'
import { refusalOf } from './refusal'
import { readMessages, startSandbox } from './sandbox'
import { settling } from './settled'
import { buildPhoneApp } from './setup.mjs'
import { enlargeText } from './textSize'
import { password } from '../sandbox/world/people'
import { origin } from '../tests/phone/container'
import { Handset } from '../tests/phone/handset'
import type { System } from '../tests/phone/sources'

const usage = `Signs in, opens a page, saves a picture of it and prints its errors.

npm run look -- --as director --steps "wait:500;scroll:300" pages/comm/about out.png

--as     who signs in, or nobody (director)
--size   of the screen (390x844)
--text   size of the phone's font in percent (100)
--steps  before the picture, with ; between: tap:文本  css:选择器  type:占位=文字  wait:毫秒
         scroll:像素  back  offline  online  shot:文件
--url    of another server (http://localhost:8080)
--phone  android or ios: in the container of a simulated phone`

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string', default: 'director' },
    size: { type: 'string', default: '390x844' },
    text: { type: 'string' },
    steps: { type: 'string', default: '' },
    url: { type: 'string', default: 'http://localhost:8080' },
    phone: { type: 'string' },
    help: { type: 'boolean' },
  },
})
if (values.help) {
  console.log(usage)
  process.exit()
}
const [address = '', file = 'test-results/look.png'] = positionals
const [width = 390, height = 844] = values.size.split('x').map(Number)

const browser = await launchBrowser()
const context = await browser.newContext({
  viewport: { width, height },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  serviceWorkers: 'block',
})
if (values.text) await context.addInitScript(enlargeText, Number(values.text))

/** The address of the app, and an empty page for it. */
async function openBrowser() {
  const served = await fetch(values.url).then(
    reply => reply.text(),
    () => undefined,
  )
  /** A built app, as `npm start` serves it, always begins with its first page. */
  const opensPages = !address || served?.includes('/@vite/client')
  if (served !== undefined && !opensPages) console.log(`${values.url} is a built app: looking at the sources`)
  const start = served !== undefined && opensPages ? values.url : await startDevServer()
  await readMessages(start)
  return { start, page: await context.newPage() }
}

let phone: Handset | undefined
async function openPhone(system: string) {
  buildPhoneApp()
  const sandbox = (await startSandbox()).address
  await readMessages(sandbox)
  phone = await Handset.create(sandbox, system as System)
  return { start: origin, page: await phone.open(context) }
}

const { start, page } = values.phone ? await openPhone(values.phone) : await openBrowser()
page.on('console', message => {
  if (['error', 'warning'].includes(message.type()) && !/Failed to load|Service Worker/.test(message.text()))
    console.log(`[${message.type()}] ${message.text()}`)
})
page.on('response', reply => {
  if (reply.status() >= 400) console.log(refusalOf(reply))
})
page.on('pageerror', error => console.log('[page error]', error.message))
const settled = settling(page)
page.setDefaultTimeout(15_000)
// The sources are put together at the first visit.
page.setDefaultNavigationTimeout(60_000)

const shoot = async (name: string) => {
  mkdirSync(dirname(name), { recursive: true })
  await settled()
  await page.screenshot({ path: name })
  console.log(name)
}

async function step(text: string): Promise<void> {
  const [what = '', ...rest] = text.split(':')
  const value = rest.join(':')
  if (what === 'tap') await page.getByText(value, { exact: true }).locator('visible=true').first().click()
  else if (what === 'css') await page.locator(value).locator('visible=true').first().click()
  else if (what === 'type') {
    const [field = '', ...words] = value.split('=')
    await page.getByPlaceholder(field).locator('visible=true').first().fill(words.join('='))
  } else if (what === 'wait') await page.waitForTimeout(Number(value))
  else if (what === 'back') await (phone ? phone.back() : page.goBack())
  else if (what === 'scroll') await page.mouse.wheel(0, Number(value))
  else if (what === 'offline' || what === 'online')
    await (phone ? phone.setNetwork(what === 'online') : context.setOffline(what === 'offline'))
  else if (what === 'shot') await shoot(value)
  else throw new Error(`unknown step ${text}`)
}

try {
  await page.goto(`${start}/${address ? `#${address}` : ''}`)
  if (values.as !== 'nobody') {
    await page.getByPlaceholder('请输入账号').fill(values.as)
    await page.getByPlaceholder('请输入密码').fill(password)
    await page.getByRole('button', { name: '登录' }).click()
    await page.locator('[data-page="pages/comm/login"]').waitFor({ state: 'hidden' })
  }
  // A phone learns from its servers that they are a sandbox: only then it takes an address.
  if (phone && address) await page.reload()
  await settled()
  for (const each of values.steps.split(';').filter(Boolean)) await step(each.trim())
} catch (error) {
  console.log('[stopped]', (error as Error).message.split('\n').slice(0, 4).join(' '))
}
await shoot(file)
await phone?.throwAway()
await browser.close()
process.exit()
