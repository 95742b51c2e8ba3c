/*
 * Plays everyday use of the app around the actual field work: deciding tasks, reading messages,
 * choosing shortcuts, moving between pages, and loading from servers that fail. Each test signs in
 * with `signedIn`, drives the phone by what is visible, and checks the screen or what the sandbox
 * has recorded. `switchSandbox` sets failures and lost answers for the steps that follow it, so
 * its place among the taps matters. Results that arrive some time after a tap are polled or waited
 * for.
 */
import { expect, it } from 'vitest'
import { enlargeText } from '../scripts/textSize'
import { state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  card,
  fromMenu,
  inFooter,
  loseNetwork,
  openWithoutMenu,
  pullDown,
  scan,
  signedIn,
  startAgain,
} from './steps'

useSandbox()

interface Command {
  defineKey: string
  outcome?: string
  steps: { msg?: string }[]
}
/**
 * Takes the latest command of that kind. Before a decision has arrived there is none, hence the
 * `?.` in the polls below.
 */
const decided = async (kind: string) =>
  (await state<Command[]>('workflow')).findLast(command => command.defineKey === kind)

it('a supervisor rejects one task with a reason and approves another', async () => {
  const phone = await signedIn('supervisor')
  const refuse = async () => {
    await phone.tap('待办')
    await phone.tap('驳回')
  }
  // Built on each call, so it looks in whatever page the phone has at that time, also after
  // `startAgain`.
  const opinion = () => phone.page.getByPlaceholder('请输入审批意见...')
  await refuse()
  await opinion().fill('照片看不清')
  // The restart comes between typing and confirming, so the text can come back only from what the
  // app has stored.
  await startAgain(phone)
  await refuse()
  expect(await opinion().inputValue()).toBe('照片看不清')
  await phone.tap('确认')
  await expect.poll(async () => (await decided('VIOLATION_APPEAL'))?.outcome).toBe('拒绝')
  expect((await decided('VIOLATION_APPEAL'))?.steps.at(-1)?.msg).toBe('照片看不清')
  // Until the rejected task has left the list, the tap on 同意 below could land on its button.
  await phone.page.locator('article', { hasText: '违章申诉' }).waitFor({ state: 'detached' })
  await phone.tap('同意')
  await phone.tap('确认')
  await expect.poll(async () => (await decided('VIOLATION_CORRECT'))?.outcome).toBe('同意')
  await phone.page.getByRole('tab', { name: '已办' }).click()
  await phone.sees('违章整改')
})

it('a decision whose answer got lost leaves no task behind', async () => {
  const phone = await signedIn('supervisor')
  await phone.tap('待办')
  await phone.tap('同意')
  // Set after the dialog is open, so that the one lost answer is that of the decision. The app has
  // to report success without having read it.
  await switchSandbox({ loseAnswer: { path: 'operationTask', times: 1 } })
  await phone.tap('确认')
  await phone.sees('操作成功')
  await phone.page.getByText('确认', { exact: true }).waitFor({ state: 'hidden' })
  await phone.page.locator('article', { hasText: '违章申诉' }).waitFor({ state: 'detached' })
})

it('who decides about an admission on its own page finds it gone from the list, however slow that is read', async () => {
  const phone = await signedIn('leader')
  await fromMenu(phone, '人员准入', 'pages/quorlin/outsourcing/personnel')
  await card(phone, '吴新').first().click()
  await phone.at('pages/quorlin/outsourcing/personnelExamine')
  // A handler that does nothing leaves the request pending for good. The list can't be read again,
  // so the app itself has to take the decided person out.
  await phone.page.route(/task\/page/, () => undefined)
  await inFooter(phone).getByRole('button', { name: '同意' }).click()
  await phone.sees('审核成功')
  await phone.page.goBack()
  await phone.at('pages/quorlin/outsourcing/personnel')
  // Another person's card shows that the list has been drawn. Without this wait an empty page
  // would pass the count of 0.
  await card(phone, '姚刚').waitFor()
  expect(await card(phone, '吴新').count()).toBe(0)
})

it('who pulls the list of tasks down reads how many there are now', async () => {
  // Both phones belong to the same account. The second one decides, which leaves the number on the
  // first one out of date.
  const [phone, other] = [await signedIn('supervisor'), await signedIn('supervisor')]
  const counted = async () =>
    Number(/\d+/.exec(await phone.page.getByText('条待办即将过期').innerText())?.[0])
  await phone.tap('待办')
  await phone.sees('违章申诉')
  const before = await counted()
  await other.tap('待办')
  await other.tap('同意')
  await other.tap('确认')
  // The decision has to be recorded before the pull, or the refresh could still read the old
  // number. With 3 tasks before, the poll below waits for 2.
  await expect.poll(async () => (await decided('VIOLATION_APPEAL'))?.outcome).toBe('同意')
  await pullDown(phone)
  await expect.poll(counted).toBe(before - 1)
})

it('the number at the to-do tab is right after its list was opened from a menu and left', async () => {
  const phone = await signedIn('auditor')
  const badge = phone.page.getByRole('button', { name: /待办/ }).locator('b')
  // The badge has to be seen once, as the final wait for its absence would also pass if it had
  // never appeared.
  await badge.waitFor()
  await openWithoutMenu(phone, 'pages/quorlin/myBusiness_zq')
  await card(phone, '作业计划审核').first().waitFor()
  await phone.page.goBack()
  // A successful answer with an empty list, not an error: the number has to fall to nothing, and
  // the badge with it.
  await switchSandbox({ fail: { path: 'todo/agent', status: 200, body: [] } })
  await phone.page.getByRole('button', { name: '刷新' }).click()
  await badge.waitFor({ state: 'detached' })
})

it('who loads the list of tasks again after a failure reads how many there are', async () => {
  const phone = await signedIn('supervisor')
  await switchSandbox({ fail: { path: '2.0/todo/agent' } })
  await phone.tap('待办')
  await phone.sees('加载失败')
  // An empty list lifts the failure, so the tap on 重试 meets a working server.
  await switchSandbox({ fail: [] })
  await phone.tap('重试')
  await phone.sees('条待办即将过期')
})

it('reading all messages clears the badge, also when the answer is lost', async () => {
  await switchSandbox({ reset: true, unread: true })
  const phone = await signedIn('member')
  await phone.closeMessages()
  const bell = phone.page.getByRole('button', { name: '通知', exact: true })
  // Waits until the number has loaded. An empty bell at this point would make the last check
  // meaningless.
  await expect.poll(() => bell.innerText()).toMatch(/[23]/)
  await bell.click()
  await phone.at('pages/comm/messages')
  // The server takes the request but its answer is lost once. The unread marks and the badge have
  // to go all the same.
  await switchSandbox({ loseAnswer: { path: '/commons-notify/messages/message?', times: 1 } })
  await phone.page.locator('[data-page="pages/comm/messages"] [data-button="allRead"]').click()
  await phone.page.getByText('未读', { exact: true }).first().waitFor({ state: 'detached' })
  await phone.page.goBack()
  await expect.poll(() => bell.innerText()).toBe('')
})

it('shortcuts chosen on the workbench stand on the home tab, and a fifth one is refused', async () => {
  const phone = await signedIn('leader')
  const page = phone.page
  await phone.tap('工作台')
  await phone.sees('承包商准入')
  await phone.tap('编辑')
  for (const name of ['承包商准入', '车辆登记', '人员准入'])
    await page.getByRole('button', { name, exact: true }).first().click()
  await phone.sees('最多只允许添加4个')
  await phone.tap('保存')
  await phone.sees('保存成功')
  await phone.tap('首页')
  // The search stays inside the home page's element, because the workbench has a button of the
  // same name.
  await page.locator('[data-page="pages/comm/home"]').getByText('车辆登记').waitFor()
  // After a restart the shortcut can't come from the memory of the running app.
  await phone.restart()
  await phone.sees('车辆登记')
})

it('without a network the app leads to the offline page, and back', async () => {
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  await loseNetwork(phone)
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await phone.sees('跌落式熔断器')
  await phone.offline(false)
  await phone.sees('是否切换到在线状态')
  await phone.tap('确定')
  await phone.at('pages/comm/home')
})

it("scans a colleague's card", async () => {
  const phone = await signedIn('director')
  await phone.tap('快捷操作')
  await scan(phone, '信息识别', 'RY:worker1')
  await phone.at('pages/quorlin/daily/infoIdentify')
})

it('two quick taps open team control once', async () => {
  const phone = await signedIn('director')
  await phone.page.getByRole('button', { name: '开工', exact: true }).first().dblclick()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  // Gives a second copy of the page time to open. Counting at once would miss it.
  await phone.page.waitForTimeout(500)
  expect(await phone.page.locator('[data-page="pages/quorlin/daily/workFlow_zq"]').count()).toBe(1)
})

async function swipe({ page }: Phone, over: string) {
  const box = (await page.locator(over).locator('visible=true').first().boundingBox())!
  // Playwright's own touchscreen offers a tap but no drag, so the touches go through the browser's
  // debugging protocol.
  const touch = await page.context().newCDPSession(page)
  // The finger moves right in steps of 40 px at a fixed height: x is 80 at step 0 and 240 at step
  // 4.
  const at = (step: number) => [{ x: 80 + 40 * step, y: box.y + 20 }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
  for (const step of [1, 2, 3, 4])
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(step) })
  // The protocol wants an empty list of points when the touch ends.
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

it('the back key hit twice in haste does not leave the app', async () => {
  const phone = await signedIn('director')
  await phone.tap('作业计划编制')
  await phone.at('pages/quorlin/daily/dailyPlanning')
  // One page was opened above the home tab, so two entries back in a single jump reach past it.
  // The app has to catch that and stay on the home tab.
  await phone.page.evaluate(() => history.go(-2))
  await phone.at('pages/comm/home')
})

it('a swipe over the home tab opens the quick actions, one over the exposure board turns its slide', async () => {
  const phone = await signedIn('auditor')
  const quick = phone.page.getByRole('dialog', { name: '快捷操作' })
  await phone.sees('违章时间')
  // What comes later moves the board.
  await phone.settled()
  await swipe(phone, '.van-swipe')
  // That the dialog stays away can be told only after it has had time to open.
  await phone.page.waitForTimeout(500)
  expect(await quick.isVisible()).toBe(false)
  await swipe(phone, '.shortcuts')
  await quick.waitFor()
})

it("the day's known work and the shortcuts outlive servers that fail", async () => {
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  await phone.sees('班组管控')
  // The first load has to finish while the servers still work, since what it brought is all that
  // the restart can show.
  await phone.settled()
  const fail = ['persons/plans', 'menu/custom', 'dictionaries'].map(path => ({ path, status: 500 }))
  await switchSandbox({ fail })
  await phone.restart()
  await phone.sees('今日作业')
  await phone.sees('班组管控')
})

it('words that did not come at the first start come when somebody is back on the home tab', async () => {
  await switchSandbox({ fail: { path: 'dictionaries', status: 503 } })
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  // Makes sure the word is really missing first. Otherwise its appearance at the end would prove
  // nothing.
  expect(await phone.page.getByText('自建').count()).toBe(0)
  await switchSandbox({ fail: [] })
  await phone.tap('我的')
  await phone.tap('首页')
  await phone.sees('自建')
})

it('a server that fails never reads as "nothing there"', async () => {
  const fail = ['persons/plans', 'group_model', '_exposure', 'announcement'].map(path => ({
    path,
    status: 500,
  }))
  await switchSandbox({ fail })
  const phone = await signedIn('leader')
  const count = phone.page.getByRole('button', { name: '作业总数' })
  await phone.sees('部分数据加载失败')
  // A dash stands for an unknown number. A 0 here would claim that there are no jobs.
  expect(await count.innerText()).toMatch(/^–/)
  // The texts for empty lists must not appear either, as nobody knows yet whether the lists are
  // empty.
  for (const nothing of ['暂无违章', '暂无公告']) expect(await phone.page.getByText(nothing).count()).toBe(0)

  await switchSandbox({ reset: true })
  await phone.tap('重试')
  await expect.poll(() => count.innerText()).toMatch(/^[1-9]/)
  // Another day's figures are no answer either.
  await switchSandbox({ fail })
  await phone.tap('昨日')
  await phone.sees('部分数据加载失败')
  expect(await count.innerText()).toMatch(/^–/)
})

it('in large letters on a small phone the next step is in view', async () => {
  const phone = await signedIn('director')
  await phone.page.setViewportSize({ width: 360, height: 640 })
  await phone.page.evaluate(enlargeText, 130)
  // Tests a point 4 px inside the top edge and one 4 px inside the bottom edge. Outside the
  // viewport `elementFromPoint` gives null, and under a cover it gives the cover; `contains` is
  // false for both. A button from 600 to 650 on this screen of 640 fails, because its lower point
  // is at 646.
  const isInView = (button: Element) => {
    const { left, right, top, bottom } = button.getBoundingClientRect()
    const middle = (left + right) / 2
    return [top + 4, bottom - 4].every(y => button.contains(document.elementFromPoint(middle, y)))
  }
  const start = phone.page.getByRole('button', { name: '开工', exact: true }).first()
  await expect.poll(() => start.evaluate(isInView)).toBe(true)
})
