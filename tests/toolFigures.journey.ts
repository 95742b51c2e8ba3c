/*
 * Compares figures in the tool statistics with what opens behind them, for several roles and many
 * pages. A figure is read from a tile or a table line, tapped, and set against the number of cards
 * counted by scrolling the list to its end. Figures are polled before they are trusted, because a
 * page can show a zero or nothing until its data has arrived.
 */
import { expect, it } from 'vitest'
import { glance, switchSandbox, useSandbox, type Phone } from './harness'
import { inView, openWithoutMenu, signedIn } from './steps'

useSandbox()

/**
 * Matches the closing line of a list as well as the text of an empty one. It is bound to the
 * start, so the same words inside a longer text do not count.
 */
const end = /^(没有更多了|暂无|没有)/

/** How many cards a list has, from its first page to its last. */
async function cardsOf(phone: Phone): Promise<number> {
  const view = inView(phone)
  const cards = view.locator('article.card')
  // Either a card or the closing text settles the first load. Both may be there at once, and the
  // last first() keeps Playwright from objecting to two matches.
  await cards.first().or(view.getByText(end)).first().waitFor()
  // Bringing the last card into view makes the list load more. Each round waits for a higher count
  // or the closing text, and fails after 5 seconds without either, so a stuck list cannot loop
  // forever. An empty list skips the loop and gives 0.
  while (!(await view.getByText(end).count())) {
    const known = await cards.count()
    await cards.last().evaluate(card => card.scrollIntoView())
    await expect
      .poll(async () => (await cards.count()) > known || (await view.getByText(end).count()) > 0, {
        timeout: 5000,
      })
      .toBe(true)
  }
  return cards.count()
}

/** Opens the first figure that opens something, and tells what it said. Long lists would take too long. */
async function openFirst(phone: Phone): Promise<number> {
  const figures = inView(phone).locator('tbody button.figure:not(.none)')
  await figures.first().waitFor()
  const counts = (await figures.allInnerTexts()).map(Number)
  // With 340, 120 and 17 the third figure is opened and 17 returned. The page needs at least one
  // figure below 100.
  const at = counts.findIndex(count => count < 100)
  await phone.page.waitForTimeout(glance)
  await figures.nth(at).click()
  // The pages behind the figures differ, so the vanishing table is the sign that the tap has led
  // somewhere.
  await inView(phone).locator('table').waitFor({ state: 'hidden' })
  return counts[at]!
}

/**
 * Finds a table line by its exact row heading, so a name that is part of a longer one does not
 * match a second line.
 */
const lineOf = (phone: Phone, name: string) =>
  inView(phone)
    .locator('tbody tr')
    .filter({ has: phone.page.getByRole('rowheader', { name, exact: true }) })

it('from what is late on the home tab somebody comes to a team, and to the tool itself', async () => {
  const phone = await signedIn('leader')
  const tile = phone.page.getByRole('button', { name: '超期统计' })
  // Text without a leading number parses to NaN, which is not above 0 either, so this waits for a
  // real figure.
  await expect.poll(async () => parseInt(await tile.innerText())).toBeGreaterThan(0)
  const late = parseInt(await tile.innerText())
  await tile.click()
  await phone.at('pages/into/wmq/overdueStatistics/overdueStatistics')
  await expect.poll(() => lineOf(phone, '全部').locator('.figure').first().innerText()).toBe(String(late))
  await phone.tap('配电运检部')
  // From here on the figure concerns one team, so it is read again and not compared with the total
  // on the home tab.
  const figure = lineOf(phone, '配电二班').getByRole('button').first()
  const count = parseInt(await figure.innerText())
  await figure.click()
  await phone.at('pages/into/wmq/overdueStatistics/detect/detect')
  expect(await cardsOf(phone)).toBe(count)
  await inView(phone).locator('article.card').first().click()
  await phone.at('pages/into/wmq/applianceDetail/applianceDetail')
  await phone.sees('配电二班')
})

it('a tile of the dashboard and the first line of its page agree', async () => {
  const phone = await signedIn('leader')
  for (const tap of ['工作台', '使用管理', '统计分析']) await phone.tap(tap)
  await phone.at('pages/into/wmq/listMan/listMan')
  const tile = inView(phone)
    .locator('section', { hasText: '异常监控' })
    .getByRole('button', { name: '即将过期' })
  await expect.poll(async () => parseInt(await tile.innerText())).toBeGreaterThan(0)
  // Read before the tap, since the tile is out of view once the page behind it opens.
  const count = parseInt(await tile.innerText())
  await tile.click()
  await phone.at('pages/into/wmq/applianceStatistics/report3-6')
  await expect.poll(() => lineOf(phone, '全部').locator('.figure').first().innerText()).toBe(String(count))
})

it('a figure has as many cards behind it', async () => {
  const phone = await signedIn('leader')
  const reports = '1-1 1-3 1-4 2 2-1 2-2 2-3 3-1 3-2 3-3 3-4 3-5 3-6 3-7 3-8 7 8'.split(' ')
  // Report 4-2 stands apart from the others because it needs a category in its address.
  const pages = [
    ...reports.map(name => `applianceStatistics/report${name}`),
    'applianceStatistics/report4-2?categoryId=104&categoryName=绝缘手套',
    'ledger/ledger',
    'overdueStatistics/overdueStatistics',
    'overdueStatistics/ganzitaizhang/ganzitaizhang',
    'groundWire/groundWire',
    'collectNumber/collectNumberStat/collectNumberStat',
    'spareRequirements/stats/stats',
  ]
  for (const page of pages) {
    await openWithoutMenu(phone, `pages/into/wmq/${page}`)
    const figure = await openFirst(phone)
    // The page is part of both sides only so that a failure names the page it happened on.
    expect({ page, cards: await cardsOf(phone) }).toEqual({ page, cards: figure })
  }
})

it('somebody of the province goes down to the insulating tools of a team', async () => {
  const phone = await signedIn('province')
  // The classes are asked for again where they are needed.
  await switchSandbox({ fail: { path: 'applianceCategory/allTree', times: 1 } })
  await openWithoutMenu(phone, 'pages/into/wmq/ledger/ledger')
  // Taken before filtering, as the measure for whether the filter has had an effect.
  const all = parseInt(await lineOf(phone, '总数').locator('.figure').innerText())
  await phone.page.locator('[data-button="filter"]').click()
  const drawer = phone.page.getByRole('dialog')
  await drawer.getByText('绝缘类', { exact: true }).click()
  await drawer.getByText('10kV', { exact: true }).click()
  await drawer.getByRole('button', { name: '查询' }).click()
  // The old total stays readable until the filtered table arrives, so only a smaller number shows
  // that it is safe to go on.
  await expect
    .poll(async () => parseInt(await lineOf(phone, '总数').locator('.figure').innerText()))
    .toBeLessThan(all)
  await phone.tap('云溪供电公司')
  await phone.tap('配电运检部')
  await phone.sees('配电二班')
  const figure = lineOf(phone, '配电二班').getByRole('button')
  const count = parseInt(await figure.innerText())
  await figure.click()
  await phone.at('pages/into/wmq/applianceManage/applianceManage')
  expect(await cardsOf(phone)).toBe(count)
  // One mark of this voltage per card shows that the filter was carried down from the province to
  // the team's list.
  const voltages = await inView(phone).locator('article.card').getByText('10kV', { exact: true }).count()
  expect(voltages).toBe(count)
})
