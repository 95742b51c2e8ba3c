/*
 * Checks that a message list loads enough rows for a tall screen without scrolling, and that a
 * failed page can be asked for again, both at the start and further down.
 */
import { expect, it } from 'vitest'
import { switchSandbox, useSandbox } from './harness'
import { signedIn } from './steps'

useSandbox()

it('a list fills a tall screen by itself, and asks again for a page that failed', async () => {
  const { page } = await signedIn('member')
  await page.setViewportSize({ width: 820, height: 1180 })
  // Spent by one request, so the retry that follows gets through.
  const failOnce = () => switchSandbox({ fail: { path: '/commons-notify/messages/getMessage', times: 1 } })
  const rows = page.locator('[data-page="pages/comm/messages"] article')

  await failOnce()
  await page.getByRole('button', { name: '通知', exact: true }).click()
  await page.getByRole('button', { name: '重试', exact: true }).click()
  // Two pages are enough for this screen.
  await expect.poll(() => rows.count()).toBe(20)

  await failOnce()
  await rows.last().scrollIntoViewIfNeeded()
  const again = page.getByRole('button', { name: '点击重试' })
  await again.waitFor()
  // The failure must leave the 20 rows standing; the retry then adds to them.
  expect(await rows.count()).toBe(20)
  await again.click()
  await expect.poll(() => rows.count()).toBeGreaterThan(20)
})
