/*
 * These journeys hold the figures of the statistics pages against the lists that they open. A
 * figure is read, tapped, and compared with the number of cards in its list once that has been
 * scrolled to its end. The same is done for lines of companies, departments and kinds of tools,
 * and one list is also narrowed to a department and opened down to a single tool.
 */
import { expect, it } from 'vitest'
import { useSandbox, type Phone } from './harness'
import { goBack, inView, openRow, openWithoutMenu, signedIn } from './steps'

useSandbox()

const folder = 'pages/into/applianceStatistics'

/** Reads a list to its end. */
async function countOf(phone: Phone): Promise<number> {
  const view = inView(phone)
  const cards = view.locator('article')
  const end = view.getByText(/^(没有更多了|暂无数据)$/)
  // The list loads on as its last card comes into view, so its cards are complete only when the
  // closing text appears. An empty list shows its own text and gives 0. The loop has no limit of
  // its own.
  while (!(await end.count())) {
    if (await cards.count()) await cards.last().scrollIntoViewIfNeeded()
    await phone.page.waitForTimeout(100)
  }
  return cards.count()
}

/** Compares the figures of a line with the lists that they open. Long ones would take their time. */
async function compare(phone: Phone, about: string, unit: string): Promise<number> {
  await phone.settled()
  const figures = inView(phone).locator('tbody tr', { hasText: unit }).first().locator('button.figure')
  let compared = 0
  // These locators go by position, so they find their buttons again after each way back.
  for (const figure of await figures.all()) {
    const text = await figure.innerText()
    // A zero, a dash or a percentage is skipped, and so is a figure above 30.
    if (text.includes('%') || !Number(text) || Number(text) > 30) continue
    await figure.click()
    // Until the old page is hidden, the count could be taken from it instead of from the list.
    await figure.waitFor({ state: 'hidden' })
    expect({ about, unit, count: await countOf(phone) }).toEqual({ about, unit, count: Number(text) })
    await goBack(phone)
    compared++
  }
  // The caller needs this number: a line without a usable figure would otherwise pass unchecked.
  return compared
}

it('a figure opens as many tools, which are narrowed to a department and looked at one by one', async () => {
  const phone = await signedIn('province')
  await openWithoutMenu(phone, `${folder}/libraryPage/index`)
  await phone.page.getByRole('button', { name: '云溪供电公司' }).click()
  await phone.sees('输电运检部')
  expect(await compare(phone, '在库', '输电运检部')).toBeGreaterThan(0)

  const late = inView(phone).locator('tr', { hasText: '云溪供电公司' }).locator('.figure').nth(2)
  const count = Number(await late.innerText())
  await late.click()
  await phone.at(`${folder}/applianceTotal/applianceInfo`)
  expect(await countOf(phone)).toBe(count)
  await openRow(phone, '所属单位')
  const dialog = phone.page.getByRole('dialog')
  await dialog.getByRole('button', { name: '展开云溪供电公司' }).click()
  await dialog.getByRole('button', { name: '输电运检部', exact: true }).click()
  // The narrowed list arrives late, so it is read again until it is shorter.
  await expect.poll(() => countOf(phone)).toBeLessThan(count)
  await inView(phone).locator('article').first().click()
  await phone.at(`${folder}/applianceTotal/applianceDetail`)
})

it('each figure opens a list of just as many', async () => {
  const phone = await signedIn('province')
  const pages =
    'libraryPage trialPage cycleTrialPage inspectionPage dueSoon overdueInspectionPage abnormalInspection'
  for (const name of pages.split(' ')) {
    await openWithoutMenu(phone, `${folder}/${name}/index`)
    await phone.sees('青岚供电公司')
    const compared = [await compare(phone, name, '青岚供电公司'), await compare(phone, name, '临江供电公司')]
    // One of the two companies must have had a usable figure: 0 and 3 pass, 0 and 0 fail. The name
    // is compared along so that a failure tells which page it was.
    expect({ name, compared: Math.max(...compared) }).not.toEqual({ name, compared: 0 })
  }
  const kinds = {
    'supplier/supplier': '登高',
    'applianceClassification/index': '登高',
    'Scrap/Scrap': '个体防护',
  }
  for (const [name, kind] of Object.entries(kinds)) {
    await openWithoutMenu(phone, `${folder}/${name}`)
    await phone.sees(kind)
    expect(await compare(phone, name, kind)).toBeGreaterThan(0)
  }
  // One was scrapped without a reason: no kind tells of how many that is so.
  await phone.sees('–')
})
