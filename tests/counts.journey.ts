/*
 * Checks that a figure on a statistics page equals the length of the list it opens. One helper
 * walks through the first line of a table, taps each figure and returns; the other works out how
 * much the opened list holds. The journeys bring the phone to a table, run that comparison and go
 * back, so each leaves the app where the next round expects it. The later ones also change the
 * data or the clock and watch the figures follow.
 */
import { expect, it } from 'vitest'
import { glance, switchSandbox, useSandbox, type Phone } from './harness'
import {
  addViolation,
  changePlan,
  goBack,
  inView,
  openAssignment,
  openWithoutMenu,
  signedIn,
  type,
} from './steps'

useSandbox()

/** What a list holds: its cards, the number in its tab, or the vehicles in its table. */
async function countOf(phone: Phone): Promise<number> {
  const view = inView(phone)
  // A tab such as 全部（23） already states the total, so a long list need not be scrolled to its end.
  const total = view.getByRole('tab', { name: /^全部（\d+）$/ })
  // Without such a tab the cards may be counted only when the list says that it has ended or is
  // empty; before that, just a part of them may be there.
  const end = view.getByText('没有更多了').or(view.getByText(/^(暂无|没有(?!更多))/))
  await total.or(end).first().waitFor()
  // Drops everything but the digits: 全部（23） becomes 23.
  if (await total.count()) return parseInt((await total.innerText()).replace(/\D/g, ''))
  const cars = await view.locator('td .figure').allInnerTexts()
  // A table of vehicles has one number per cell and no cards, so the numbers are added up: 2 and 3
  // make 5.
  if (cars.length) return cars.reduce((sum, each) => sum + Number(each), 0)
  return view.locator('article.card').count()
}

/** Taps every figure of a line, and compares it with the list that opens. Returns how many there were. */
async function compare(phone: Phone, about: string, without: string[] = []): Promise<number> {
  const table = inView(phone).locator('table')
  await table.waitFor()
  const titles = await table.locator('thead th').allInnerTexts()
  const cells = table.locator('tbody tr').first().locator('td')
  let compared = 0
  for (let at = 0; at < (await cells.count()); at++) {
    const figure = cells.nth(at).locator('button.figure')
    // The headings include the one above the line's name, while that name is not among the td
    // cells. So cell 0 belongs to heading 1.
    const title = titles[at + 1]!
    if (without.includes(title) || !(await figure.count())) continue
    // People stand below the teams that they belong to.
    const lines = (await figure.innerText()).split(/[\n/]/)
    // An ordinary cell is counted by its first part: "3" above "12" gives 3. Under a heading in
    // counted the third part holds: "5" above "4/9" splits into 5, 4, 9 and gives 9.
    const count = Number(title in counted ? lines[counted[title]!] : lines[0])
    // Zero and unreadable figures are passed over and not counted as compared. That is why callers
    // check the returned number: a table of zeros would otherwise pass without a single
    // comparison.
    if (!count) continue
    await phone.page.waitForTimeout(glance)
    // The table is looked up within whatever page is in view, and the opened list may have one
    // too. Only the name of the page tells whether the phone has really left or come back.
    const pageInView = () => inView(phone).getAttribute('data-page')
    const from = await pageInView()
    await figure.click()
    // The list may have a table of its own.
    await expect.poll(pageInView, { timeout: 15_000 }).not.toBe(from)
    // The names stand on both sides so that a failure shows which figure of which page was wrong.
    expect({ about, title, count: await countOf(phone) }).toEqual({ about, title, count })
    await phone.page.waitForTimeout(glance)
    await phone.page.goBack()
    await expect.poll(pageInView).toBe(from)
    await table.waitFor()
    compared++
  }
  return compared
}
/** Logins show everybody in their third line. */
const counted: Record<string, number> = { 领导: 2, 中层: 2, 管理: 2, 班组: 2, 外协: 2 }

it('each figure of the home tab and of the pages behind it opens a list of just as many', async () => {
  const phone = await signedIn('leader')
  const tiles = ['作业总数', '已开工', '四五级', '不停电', '配电', '10kV', '1~2人', '可视现场数', '布控球']
  for (const name of tiles) {
    const tile = phone.page.getByRole('button', { name }).locator('visible=true').first()
    // The text of a tile begins with its number, and parseInt stops where the digits end. While
    // the number is missing it gives NaN, which is not greater than 0, so the poll goes on.
    await expect.poll(async () => parseInt(await tile.innerText())).toBeGreaterThan(0)
    await tile.click()
    expect(await compare(phone, name)).toBeGreaterThan(0)
    // This page keeps a second table under another tab, which is compared before going back.
    if (name === '可视现场数') {
      await phone.tap('终端配置')
      expect(await compare(phone, '终端配置')).toBeGreaterThan(0)
    }
    await goBack(phone)
  }
})

it('so do the figures of ground wires, of arranged visits and of cancelled plans', async () => {
  // Makes the single cancelled plan that the leader's tile has to count, so this comes before the
  // leader signs in.
  const director = await signedIn('director')
  await changePlan(director, '电缆分支箱巡视', '取消作业')
  await type(director, '请输入取消原因', '下雨')
  await director.tap('确定')
  await director.sees('操作成功')

  const phone = await signedIn('leader')
  const { page } = phone
  const cancelled = page.getByRole('button', { name: '已取消' })
  await expect.poll(async () => parseInt(await cancelled.innerText())).toBe(1)
  await cancelled.click()
  expect(await compare(phone, '已取消')).toBe(1)
  await goBack(phone)

  await phone.tap('地线感知')
  expect(await compare(phone, '地线感知')).toBeGreaterThan(0)
  await goBack(phone)

  for (const kind of ['到岗', '督查']) {
    await phone.tap(kind)
    const arranged = page.locator('.control').getByRole('button', { name: '安排数' })
    const figures = await arranged.allInnerTexts()
    const at = figures.findIndex(text => parseInt(text) > 0)
    // An index of -1 has to fail here, with the kind in the message: nth(-1) would quietly take
    // the last button.
    expect({ kind, at }).not.toEqual({ kind, at: -1 })
    await arranged.nth(at).click()
    // What lies below a unit was asked for by this level of risk alone.
    const below = inView(phone).locator('tr.under').first()
    await inView(phone).locator('th button').first().click()
    await below.waitFor()
    await phone.tap('全部')
    await below.waitFor({ state: 'hidden' })
    expect(await compare(phone, kind)).toBeGreaterThan(0)
    await goBack(phone)
  }
})

it('shares of watched sites are those of the lists behind them', async () => {
  const phone = await signedIn('leader')
  await phone.tap('工作台')
  await phone.tap('视频履责统计')
  await phone.tap('管理人员应用要求')
  const figures = inView(phone).locator('tbody tr').first().locator('button.figure')
  await figures.first().waitFor()
  // All shares are read before the first list opens, since the loop leaves the page again and
  // again.
  const shares = await figures.allInnerTexts()
  const counts: number[] = []
  for (let at = 0; at < shares.length; at++) {
    await figures.nth(at).click()
    await phone.at('pages/comm/reportList')
    counts.push(await countOf(phone))
    await goBack(phone)
  }
  // The lists come in the order of the columns. A missing second one stays undefined and fails
  // below instead of passing as 0.
  const [watched = 0, timed, problems = 0] = counts
  // Also keeps the division below from having 0 as its divisor.
  expect(watched).toBeGreaterThan(problems)
  expect(timed).toBe(watched)
  // With 8 watched sites and 1 with problems the cell has to read 12.50%.
  expect(shares[2]).toBe(`${((problems / watched) * 100).toFixed(2)}%`)
})

it('each figure of the workbench opens a list of just as many', async () => {
  const phone = await signedIn('leader')
  await phone.tap('工作台')
  // Each button of the workbench, with the headings of its table that are not to be compared.
  const pages: Record<string, string[]> = {
    作业计划查询: [],
    检查计划查询: [],
    作业现场查询: [],
    // It counts people, its list the inspections that found them.
    省内违章查询: ['违章人次', '违章率'],
    工作票查询: [],
    队伍查询: [],
    车辆查询: [],
    登录统计: [],
  }
  for (const [name, without] of Object.entries(pages)) {
    await phone.tap(name)
    expect(await compare(phone, name, without)).toBeGreaterThan(0)
    await goBack(phone)
  }
})

it('a leader finds a site that nobody has visited, and what the visit has found', async () => {
  const leader = await signedIn('leader')
  const control = leader.page.locator('.control')
  // Looks at the direct children of the panel only, so the buttons come from the block of level 四级
  // and not from a wrapper around several levels.
  const figure = (name: string) =>
    control.locator(':scope > div', { hasText: '四级' }).getByRole('button', { name })
  const counts = async () =>
    Promise.all(['未督查', '违章数'].map(async name => parseInt(await figure(name).innerText())))
  await leader.tap('督查')
  await expect.poll(counts).toEqual([1, 0])

  await figure('未督查').click()
  await leader.sees('已安排未督查数')
  await leader.page.waitForTimeout(glance)
  await inView(leader).locator('tbody tr').first().getByRole('button', { name: '1', exact: true }).click()
  await leader.tap('低压接户线消缺')
  await leader.at('pages/quorlin/daily/dailyDetails')
  // Three steps back, from the details over the list and the table to the home tab, where the
  // figures are read again.
  for (let page = 0; page < 3; page++) await goBack(leader)

  const supervisor = await signedIn('supervisor')
  await openAssignment(supervisor)
  await addViolation(supervisor, '漏挂接地线或漏合接地刀闸', '表箱侧未挂接地线')
  await supervisor.page.getByRole('button', { name: '提交', exact: true }).click()
  await supervisor.at('pages/quorlin/myBusiness_zq_tab')

  // The tab was loaded before the visit. Going to 昨日 and back gives it a reason to load again; the
  // site then moves from not visited to one violation, [1, 0] to [0, 1].
  await leader.tap('昨日')
  await leader.tap('今日')
  await expect.poll(counts).toEqual([0, 1])
  await figure('违章数').click()
  expect(await compare(leader, '违章数')).toBe(1)
  await inView(leader).locator('tbody tr').first().getByRole('button', { name: '1', exact: true }).click()
  await leader.tap('漏挂接地线或漏合接地刀闸')
  await leader.at('pages/comm/illegalDetails')
  await leader.sees('表箱侧未挂接地线')
})

it('pages that stayed open overnight show the new day under 今日', async () => {
  const phone = await signedIn('leader')
  const today = () => inView(phone).getByRole('tab', { name: '今日', selected: true }).waitFor()
  const figure = () => inView(phone).locator('tbody button.figure').first()
  await openWithoutMenu(phone, 'pages/quorlin/count/dailyScene/dailySceneCount')
  await figure().click()
  await phone.at('pages/quorlin/count/dailyCount/dailyQuery')
  await today()
  const first = inView(phone).locator('article').first()
  const before = await first.innerText()

  // Moves the clock of the sandbox on by 24 hours, in milliseconds, while the table and the list
  // are still open on the phone.
  await switchSandbox({ clockAhead: 86_400_000 })
  await first.click()
  await phone.at('pages/quorlin/daily/dailyDetails')
  await phone.settled()
  await goBack(phone)
  await today()
  // The tab said 今日 before as well, so only a changed first entry proves that the list was loaded
  // for the new day.
  await expect.poll(() => first.innerText()).not.toBe(before)

  await goBack(phone)
  await today()
  await figure().click()
  await phone.at('pages/quorlin/count/dailyCount/dailyQuery')
  await today()
})
