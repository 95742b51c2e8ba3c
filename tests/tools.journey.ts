/*
 * Walks the tool pages in a browser as director and as leader, and holds what the pages show
 * against the sandbox state 'tools'. Each case signs in for itself, moves on by taps and scans,
 * and names the page it expects before the next step, so that a tap is meant for the right page.
 * The patrol is the long one: scanned tools become a test order, whose number ties together the
 * patrol, the test centre's view and the return of the tools.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, testTools, useSandbox } from './harness'
import { accept, pick, scan, signedIn, type } from './steps'
import { beginPatrol, openTools } from './toolSteps'

useSandbox()

const helmet = '013000000000001'

/**
 * Only what the cases read of that state. The type is erased at run time, so a renamed field shows
 * up as undefined in an expectation.
 */
interface Stock {
  tools: { id: string; userAccount: string; given?: number }[]
  patrols: { inspectStatus: number; expOrder: string; rows: { applianceId: string; status?: number }[] }[]
  orders: { expOrder: string; toolIds: string[]; expCenterName: string }[]
}

it('a helmet is scanned, its last test looked at, and a colleague gets it', async () => {
  const phone = await signedIn('director')
  await openTools(phone)
  await scan(phone, '器具识别', helmet)
  await phone.at('pages/into/wmq/applianceDetail/applianceDetail')
  await phone.sees('可使用')

  await phone.tap('查看试验报告')
  await phone.at('pages/into/wmq/applianceDetail/report/reportList')
  // Hidden articles are dropped before first() picks one, since a click on a hidden one would wait
  // until it times out.
  await phone.page.locator('article').locator('visible=true').first().click()
  await phone.sees(`器具ID:${helmet}`)
  await phone.sees('冲击吸收')
  await phone.page.goBack()
  await phone.at('pages/into/wmq/applianceDetail/report/reportList')
  await phone.page.goBack()
  await phone.at('pages/into/wmq/applianceDetail/applianceDetail')

  await phone.tap('绑定')
  await phone.at('pages/into/wmq/applianceDetail/views/bindUser/bindUser')
  // Who mistyped it finds the text still there.
  await type(phone, '请输入用户账号', 'worker')
  await phone.tap('保存')
  await phone.sees('用户账号不存在')
  await type(phone, '请输入用户账号', 'worker1')
  await phone.tap('保存')
  await phone.sees('解除绑定')
  const { tools } = await state<Stock>('tools')
  expect(tools.find(({ id }) => id === helmet)?.userAccount).toBe('worker1')
})

it('each tap on the button of a popup tries again after a refusal', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  await beginPatrol(phone)
  await switchSandbox({ fail: { path: 'createStationInspection', status: 400, message: '库房正在盘点' } })
  let tries = 0
  page.on('request', asked => (tries += Number(asked.url().includes('createStationInspection'))))
  for (const expected of [1, 2, 3, 4]) {
    // The tap goes to the middle of the button by coordinates, as a finger does: a button at x 100
    // with a width of 80 is hit at 140. A click on the locator would first wait until nothing
    // covers the button, and so hide a message that swallows the tap.
    const { x, y, width, height } = (await page.getByRole('button', { name: '创建巡视' }).boundingBox())!
    await page.mouse.click(x + width / 2, y + height / 2, { delay: 80 })
    await phone.settled()
    await phone.sees('库房正在盘点')
    // The count runs on over the rounds, so a tap that sends no request or two of them ends the
    // case here.
    expect(tries).toBe(expected)
    // The message goes with a tap only when it was there for long enough to be read.
    await page.waitForTimeout(1200)
  }
})

it('a store is patrolled: two bad tools go to a test centre in one step, and one of them comes back fit', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  await beginPatrol(phone)
  await page.getByRole('button', { name: '创建巡视' }).dblclick()
  await phone.at('pages/into/wmq/inspection/inspectionDetail')
  await phone.sees('巡视器具列表(20)')

  await scan(phone, '扫码', '013000000000099')
  await phone.sees('此器具不在当前巡检范围内')
  for (const [tool, reason] of [
    [helmet, '正常'],
    ['013000000000004', '外观破损'],
    ['013000000000005', '变质'],
  ] as const) {
    await scan(phone, '扫码', tool)
    const dialog = page.getByRole('dialog', { name: '异常原因' })
    // The dialog must show this tool first, or the reason could be chosen for the one scanned
    // before.
    await dialog.getByText(tool).waitFor()
    await dialog.getByText(reason, { exact: true }).click()
    // The answer is lost on the way once; what was chosen is still there.
    if (reason === '变质') {
      await switchSandbox({ fail: { path: '/updateToAppliance', status: 500, times: 1 } })
      await phone.tap('确认异常')
      await phone.sees('服务异常')
    }
    await phone.tap('确认异常')
    await dialog.waitFor({ state: 'hidden' })
  }
  await phone.sees('巡视异常器具(2)')

  await phone.tap('2/一键送检')
  await pick(phone, '试验中心', '云溪试验中心')
  await page.getByRole('dialog').getByRole('button', { name: '一键送检' }).click()
  await phone.sees('试验单号')
  await phone.tap('巡视确认')
  await phone.sees('已完成')
  await expect.poll(() => page.getByText('扫码').locator('visible=true').count()).toBe(0)

  const { patrols, orders } = await state<Stock>('tools')
  expect(patrols[0]).toMatchObject({ inspectStatus: 2 })
  // An array in toMatchObject has to agree in length and order: the helmet that was found 正常 must
  // not be in the order.
  expect(orders.find(({ expOrder }) => expOrder === patrols[0]!.expOrder)).toMatchObject({
    expCenterName: '云溪试验中心',
    toolIds: ['013000000000004', '013000000000005'],
  })

  // They leave the store when both have been scanned.
  const expOrder = patrols[0]!.expOrder
  const bad = { fit: '013000000000004', failing: '013000000000005' }
  await page.goBack()
  await phone.at('pages/into/wmq/inspection/inspection')
  await page.goBack()
  await phone.at('pages/into/wmq/navigation/navigation')
  await phone.tap('送检编制')
  await phone.at('pages/into/wmq/experimentManage/experimentManage')
  await phone.tap(expOrder)
  await phone.at('pages/into/wmq/experimentManage/editExperiment')
  await phone.tap('(2)确认出库')
  await phone.sees('请扫描出库所有试验器具')
  await scan(phone, '扫码', bad.fit)
  await expect.poll(() => page.getByRole('status').locator('visible=true').innerText()).toMatch(/^还差 1 件/)
  // Who types the second one and taps at once has entered it.
  await type(phone, '录入器具ID', bad.failing)
  await phone.tap('(2)确认出库')
  await phone.at('pages/into/wmq/experimentManage/experimentDetail')
  await phone.sees('试验中心待入库')

  const centre = await signedIn('leader')
  await openTools(centre)
  await centre.tap('试验信息')
  await centre.at('pages/into/wmq/experimentExpCenter/experimentManage')
  await centre.tap(expOrder)
  await centre.at('pages/into/wmq/experimentExpCenter/experimentDetail')
  await centre.sees('试验中心待入库')

  // Only the failing one is handed over here; at the end its given is 10 and the other tool has
  // none.
  await testTools(expOrder, [bad.failing])
  await page.goBack()
  await phone.at('pages/into/wmq/experimentManage/experimentManage')
  await phone.tap(expOrder)
  await phone.at('pages/into/wmq/experimentManage/experimentDetail')
  await scan(phone, '扫码', bad.fit)
  await expect.poll(() => page.getByRole('status').locator('visible=true').innerText()).toMatch(/^还差 1 件/)
  // One of two was scanned, so this is tapped with one still missing and the question has to be
  // accepted.
  await phone.tap('确认入库')
  await accept(phone, '确定要入库吗？')
  await phone.sees('已完成')
  await phone.sees('耐压试验击穿')
  const { tools } = await state<Stock>('tools')
  // A given of null counts as undefined, like a tool that has none.
  const given = (id: string) => tools.find(tool => tool.id === id)?.given ?? undefined
  expect([given(bad.fit), given(bad.failing)]).toEqual([undefined, 10])
})

it('a figure opens just what it counts', async () => {
  const phone = await signedIn('leader')
  const { page } = phone
  await openTools(phone)
  await phone.tap('库房管理')
  const row = page.getByRole('row', { name: '配电运检部' })
  const figure = row.getByRole('button').nth(1)
  const count = Number(await figure.innerText())
  await figure.click()
  await phone.at('pages/into/wmq/warehouse/list/list')
  const cards = page.locator('[data-page="pages/into/wmq/warehouse/list/list"] article')
  // To the end of the list.
  await expect
    .poll(async () => {
      // Scrolling to the last card lets the list load on, so the count can grow from poll to poll
      // until it reaches the figure.
      await cards.last().scrollIntoViewIfNeeded()
      return cards.count()
    })
    .toBe(count)
  // The figure could be met while more cards are still to come; this text tells that the list has
  // ended there.
  await phone.sees('没有更多了')
})
