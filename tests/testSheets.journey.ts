/*
 * Opens test report sheets directly by their path and checks what they print, how they enlarge,
 * and how they tell an empty answer from a failed one. One signed-in phone serves the whole
 * journey, and each opening replaces the page before it.
 */
import { expect, it } from 'vitest'
import { switchSandbox, useSandbox } from './harness'
import { signedIn } from './steps'

useSandbox()

it('shows what was measured of a pair of gloves, and tells a missing report from a failure', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  const open = async (reportId: string, sheet = 'insulatingBootsGlovesShoes') => {
    const path = `pages/into/taskReport/${sheet}`
    // The hook appears only once the app has started, so calling it earlier would fail.
    await page.waitForFunction(() => window.openInstead)
    await page.evaluate(
      opened => window.openInstead!(opened),
      `${path}?fcId=013000000000004&facilityTypeId=104&reportId=${reportId}`,
    )
    await page.locator(`[data-page="${path}"]`).waitFor()
  }
  await open('R1')
  const row = (label: string) => page.getByRole('row', { name: label })
  // The pattern spans line breaks, so both readings must stand in this row in this order.
  await expect.poll(() => row('试验数据').innerText()).toMatch(/6\.25mA[^]*6\.4mA/)
  expect(await row('检测结论').innerText()).toContain('合格')
  expect(await row('有效期限').innerText()).toMatch(/\d{4}-\d\d-\d\d/)
  const signature = page.getByAltText('签名')
  // An image element exists even when its picture is broken; a natural width above 0 proves that
  // it was loaded.
  await expect
    .poll(() => signature.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)

  const cell = row('检测依据')
  const before = (await cell.boundingBox())!
  // Two quick taps near the row's upper left corner make a double tap, which has to enlarge the
  // sheet by more than half.
  for (let tap = 0; tap < 2; tap++) await page.touchscreen.tap(before.x + 60, before.y + 5)
  await expect.poll(async () => (await cell.boundingBox())!.width).toBeGreaterThan(before.width * 1.5)

  await open('R10', 'insulatingRodTestReport')
  await phone.sees('暂无数据')
  // Must be set before the sheet is opened. It fails a single request, so the retry button gets a
  // real answer.
  await switchSandbox({ fail: { path: 'report/query', status: 500, times: 1 } })
  await open('R1', 'insulatingRodTestReport')
  await phone.sees('试验报告加载失败')
  await phone.tap('重试')
  await phone.sees('工频耐压试验')
})
