import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it } from 'vitest'
import { useSandbox } from './harness'
import { signedIn } from './steps'

const dist = process.env.DIST ?? 'dist'
/** What the server holds: first the former release, then a newer one. */
const served = mkdtempSync(join(tmpdir(), 'release-'))
useSandbox({ DIST: served })
afterAll(() => rmSync(served, { recursive: true }))

/** The same build, with other names for all its files. */
function serveFormer(): void {
  cpSync(dist, served, { recursive: true })
  renameSync(join(served, 'assets'), join(served, 'former'))
  for (const name of readdirSync(served, { recursive: true, encoding: 'utf8' })) {
    if (!/\.(js|html)$/.test(name)) continue
    const file = join(served, name)
    const content = readFileSync(file, 'utf8').replaceAll(/assets(\\?\/)/g, 'former$1')
    const isList = name === 'sw.js'
    writeFileSync(
      file,
      isList ? content.replace(/"integrity":"[^"]+",/g, '').replaceAll('"revision":"', '$&former') : content,
    )
  }
}

/** Fetches the newer copy, and tells what became of it. */
async function fetchCopy(): Promise<string> {
  const copies = (await navigator.serviceWorker.getRegistration())!
  const found = new Promise(resolve => copies.addEventListener('updatefound', resolve, { once: true }))
  void copies.update().catch(() => undefined)
  if (!copies.installing) await found
  const copy = copies.installing!
  await new Promise(resolve => copy.addEventListener('statechange', resolve, { once: true }))
  return copy.state
}

it('keeps the former release until the next one is there whole, and changes over when nobody is at work', async () => {
  serveFormer()
  const phone = await signedIn('director')
  await phone.offline()
  await phone.offline(false)
  const release = (page = phone.page) =>
    page
      .locator('script[src]')
      .first()
      .getAttribute('src')
      .then(name => name!.split('/')[1])

  rmSync(join(served, 'former'), { recursive: true })
  const formerPage = readFileSync(join(served, 'index.html'))
  cpSync(dist, served, { recursive: true })
  const [, first] = /src="(\/assets\/[^"]+)"/.exec(readFileSync(join(served, 'index.html'), 'utf8'))!
  rmSync(join(served, first!))
  writeFileSync(join(served, 'index.html'), formerPage)
  await phone.restart()
  await phone.at('pages/comm/home')
  expect(await phone.page.evaluate(fetchCopy)).toBe('redundant')
  await phone.restart()
  await phone.at('pages/comm/home')
  expect(await release()).toBe('former')

  cpSync(join(dist, first!), join(served, first!))
  // A cache on the way still gives the former page.
  expect(await phone.page.evaluate(fetchCopy)).toBe('redundant')
  // A gateway writes into the pages that it passes on.
  const page = readFileSync(join(dist, 'index.html'), 'utf8')
  writeFileSync(join(served, 'index.html'), page.replace('</body>', '<script></script></body>'))
  const second = await phone.page.context().newPage()
  await second.goto(phone.page.url())
  await second.getByText('应用已在另一个标签页打开').waitFor()
  await phone.tap('工作台')
  await phone.tap('编辑')
  await phone.sees('保存')
  await phone.page.evaluate(() => window.keepCopy?.())
  expect(await phone.page.evaluate(fetchCopy)).toBe('installed')
  // The app looks every three seconds whether somebody is at work.
  await phone.page.waitForTimeout(4000)
  expect(await release()).toBe('former')
  await phone.tap('保存')
  await expect.poll(release).toBe('assets')
  await phone.at('pages/comm/home')
  await expect.poll(() => release(second)).toBe('assets')
  await second.getByText('应用已在另一个标签页打开').waitFor()
})
