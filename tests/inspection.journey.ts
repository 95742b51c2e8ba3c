import { expect, it } from 'vitest'
import { workOffline } from './daySteps'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  accept,
  addViolation,
  card,
  goBack,
  fromMenu,
  loseNetwork,
  noon,
  openAssignment,
  openWithoutMenu,
  pick,
  press,
  sendInVain,
  sendUnanswered,
  setNoon,
  signedIn,
  startAgain,
  type,
} from './steps'

useSandbox()

interface Inspection {
  id: string
  state: string
  attachmentIds?: string[]
  violations?: { attachmentIds: string[]; violators: { personName: string; fines: number }[] }[]
  sharedImplicators?: { personName: string }[]
}
const inspections = async () => (await state<{ inspections: Inspection[] }>('fieldwork')).inspections
const dateOf = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 10)
/** Since the world began. */
const filed = async () =>
  (await inspections()).filter(each => each.state === 'COMPLETED' && !each.id.startsWith('A7'))

it('an inspection with a violation survives the app being killed, and is filed once', async () => {
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await phone.page.getByPlaceholder('请输入工作建议').fill('加强现场监护')
  await addViolation(phone, '漏挂接地线或漏合接地刀闸', '23 号杆小号侧未挂接地线')
  await phone.sees('林小川 · 记')
  await startAgain(phone)
  await openAssignment(phone)
  await phone.sees('23 号杆小号侧未挂接地线')
  expect(await phone.page.getByPlaceholder('请输入工作建议').inputValue()).toBe('加强现场监护')

  await switchSandbox({ loseAnswer: { path: '_commit', times: 1 } })
  await phone.page.getByRole('button', { name: '提交', exact: true }).dblclick()
  await expect.poll(async () => (await filed()).length, { timeout: 10_000 }).toBe(1)
  const [inspection] = await filed()
  expect(inspection!.violations).toHaveLength(1)
  expect(inspection!.violations![0]!.attachmentIds).toHaveLength(2)
  await phone.at('pages/quorlin/myBusiness_zq_tab')
})

it('an assignment that was written but not sent is reached on the next day, and filed as of its own', async () => {
  await setNoon()
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  await phone.tap('本地保存')
  await phone.sees('本地保存成功')
  await phone.kill()
  const { days } = await state<{ days: { location?: string }[] }>('fieldwork')
  const day = days.find(({ location }) => location?.includes('河口村 1 号台区'))!
  await switchSandbox({ clockAhead: noon - Date.now() + 86_400_000 })
  await phone.start()
  // Its work is over by now.
  const over = { ...day, state: 'COMPLETED', completeTime: `${dateOf(noon)} 16:40:00` }
  await phone.page.route(/plans\/planId(\?|$)/, route => route.fulfill({ json: over }))
  await fromMenu(phone, '监督管控', 'pages/quorlin/control/majorControl')
  await card(phone, '河口村 1 号台区').getByRole('button', { name: '执行' }).click()
  await phone.sees('示例省')
  await press(phone, '提交')
  await expect.poll(async () => (await filed()).length).toBe(1)
  const [inspection] = await filed()
  expect(inspection).toMatchObject({ date: dateOf(noon), inspectors: [{ personName: '沈安' }] })
})

it('an assignment is carried out without a network and filed later', async () => {
  const phone = await signedIn('supervisor')
  await phone.sees('曝光台')
  await loseNetwork(phone)
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  const card = phone.page.locator('article', { hasText: '河口村 1 号台区' })
  await card.getByRole('button', { name: '执行计划' }).click()
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await photograph(phone, '现场采集', 1)
  await phone.page.getByRole('button', { name: '离线提交' }).dblclick()
  await phone.sees('离线保存成功')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await card.waitFor({ state: 'detached' })
  await phone.offline(false)
  await phone.tap('确定')
  await expect.poll(async () => (await filed()).length, { timeout: 20_000 }).toBe(1)
})

it('a task leaves the list when its inspection, kept without a network, has arrived', async () => {
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await workOffline(phone)
  // Nobody can ask for its points now.
  await addViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
  await phone.sees('林小川 · 记 12 分')
  await phone.tap('离线提交')
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  const card = phone.page.locator('article', { hasText: '河口村 1 号台区' })
  expect(await card.count()).toBe(1)
  await phone.offline(false)
  await card.waitFor({ state: 'detached' })
})

it('whoever opens an assignment again reads that the server has refused what was kept for it', async () => {
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  await switchSandbox({ fail: { path: '_commit', status: 400, message: '请重试', times: 1 } })
  await phone.tap('离线提交')
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  await phone.tap('首页')
  await phone.sees('离线保存的记录未提交成功：请重试')
  await phone.tap('待办')
  await card(phone, '河口村 1 号台区').getByRole('button', { name: '执行' }).click()
  await phone.sees('该检查未提交成功：请重试')
})

it('what the second inspector of an assignment has found is filed by itself, at once and from the queue, but no fault twice', async () => {
  const phones = [await signedIn('supervisor'), await signedIn('supervisor'), await signedIn('supervisor')]
  const [first, second, third] = phones as [Phone, Phone, Phone]
  for (const phone of phones) {
    await openAssignment(phone)
    await addViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
    await photograph(phone, '现场采集', 1)
  }
  const settle = async (phone: Phone) => {
    await accept(phone, '是否将您填写的内容作为新的检查提交')
    await phone.sees('该检查中已有：林小川')
    await phone.tap('删除我填写的')
  }
  const submit = (phone: Phone) => phone.page.getByRole('button', { name: '提交', exact: true }).click()
  await submit(first)
  await expect.poll(async () => (await filed()).length).toBe(1)
  await submit(second)
  await settle(second)
  await expect.poll(async () => (await filed()).length).toBe(2)

  await third.tap('离线提交')
  await third.sees('离线保存成功')
  await third.at('pages/quorlin/myBusiness_zq_tab')
  await third.tap('我的')
  await third.tap('离线数据查看')
  await third.page.getByRole('tab', { name: '待上传记录' }).click()
  await submit(third)
  await settle(third)
  await expect.poll(async () => (await filed()).map(each => each.attachmentIds?.length)).toEqual([1, 1, 1])
  expect((await filed()).map(each => each.violations?.length ?? 0)).toEqual([1, 0, 0])
})

it('what was written for an assignment is reached after somebody else has carried it out', async () => {
  const [first, second] = [await signedIn('supervisor'), await signedIn('supervisor')]
  for (const phone of [first, second]) {
    await openAssignment(phone)
    await photograph(phone, '现场采集', 1)
  }
  await second.tap('本地保存')
  await second.sees('本地保存成功')
  await press(first, '提交')
  await expect.poll(async () => (await filed()).length).toBe(1)
  await startAgain(second)
  await fromMenu(second, '监督管控', 'pages/quorlin/control/majorControl')
  await card(second, '河口村 1 号台区').getByRole('button', { name: '执行' }).click()
  await second.sees('示例省')
  await press(second, '提交')
  await accept(second, '是否将您填写的内容作为新的检查提交')
  await expect.poll(async () => (await filed()).length).toBe(2)
})

const ownVisit = async (phone: Phone) => {
  await phone.tap('工作台')
  await phone.tap('检查结果录入')
  await phone.sees('示例省')
  await pick(phone, '被检单位', '安全监察部')
}
const visitToWork = async (phone: Phone) => {
  await phone.tap('工作台')
  await phone.tap('作业计划查询')
  await card(phone, '10kV 联络开关检修').getByRole('button', { name: '现场检查' }).click()
  await phone.sees('示例省')
}
it.each([
  ["of one's own", 'auditor', ownVisit],
  ['to a day of work', 'worker3', visitToWork],
])('the next visit %s begins anew although the answer to the last one got lost', async (_, account, open) => {
  const phone = await signedIn(account)
  const visit = async () => {
    await open(phone)
    await phone.sees('还差现场照片')
    await photograph(phone, '现场采集', 1)
    await press(phone, '提交')
  }
  // The question whether it has arrived gets no answer either.
  await sendUnanswered(phone, /\/quv-pla\/(persons\/personId\/|plans\/planId\/)?inspections/, visit)
  await visit()
  await expect.poll(async () => (await filed()).map(each => each.attachmentIds?.length)).toEqual([1, 1])
})

it('a violation that was written for another kind of inspection is not given up unasked', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, 'pages/quorlin/onDuty/dealDutyPlan?type=0')
  await pick(phone, '被检单位', '安全监察部')
  await addViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
  await pick(phone, '检查类型', '到岗到位')
  await photograph(phone, '现场采集', 1)
  await press(phone, '提交')
  await phone.sees('另有 1 条违章是在其他检查类型下填写的')
  expect(await filed()).toHaveLength(0)
})

it('what was found after a try that had arrived is filed by itself, and no violation twice', async () => {
  const phone = await signedIn('auditor')
  await ownVisit(phone)
  await addViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
  await photograph(phone, '现场采集', 1)
  await sendInVain(phone, /\/quv-pla\/(persons\/personId\/)?inspections/, () => press(phone, '提交'))
  await photograph(phone, '现场采集', 1)
  await press(phone, '提交')
  await accept(phone, '之后修改的内容没有提交')
  await phone.sees('没有发现违章')
  await press(phone, '提交')
  await expect.poll(async () => (await filed()).map(each => each.violations?.length)).toEqual([1, 0])
})

it('a text that was corrected after a try that had arrived goes out with the photos of the site', async () => {
  const phone = await signedIn('auditor')
  await ownVisit(phone)
  await photograph(phone, '现场采集', 1)
  await sendInVain(phone, /\/quv-pla\/(persons\/personId\/)?inspections/, () => press(phone, '提交'))
  await type(phone, '请输入工作建议', '加强现场监护')
  await press(phone, '提交')
  await accept(phone, '之后修改的内容没有提交')
  await phone.page.waitForTimeout(glance)
  await press(phone, '提交')
  await expect.poll(async () => (await filed()).map(each => each.attachmentIds?.length)).toEqual([1, 1])
})

it.each([
  ['an inspection', 'supervisor', '河口村 1 号台区', '现场采集'],
  ["a leader's visit", 'leader', '更换跌落式熔断器', '督导附件'],
])('%s that arrived without an answer is no task any more', async (_, account, site, photos) => {
  // A visit is proposed to have begun two hours ago, which right after midnight was another day.
  await setNoon()
  const phone = await signedIn(account)
  await phone.tap('待办')
  const execute = () => card(phone, site).getByRole('button', { name: '执行' }).click()
  await execute()
  await photograph(phone, photos, 1)
  if (account === 'leader') await type(phone, '请输入领导要求', '加强监护')
  await phone.settled()
  await sendInVain(phone, /quv-pla\/inspections|upervisionRecord/, () => press(phone, '提交'))
  await goBack(phone)
  await execute()
  await phone.sees('已提交成功')
  await card(phone, site).waitFor({ state: 'detached' })
})

it('takes no photo on a page that is about to close: it would belong to nothing', async () => {
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  const { page } = phone
  const shutter = page.getByRole('button', { name: '拍照' }).first()
  await shutter.scrollIntoViewIfNeeded()
  const { x, y } = (await shutter.boundingBox())!
  await press(phone, '离线提交')
  await phone.sees('离线保存成功')
  await page.waitForTimeout(glance)
  const opened = page.waitForEvent('filechooser', { timeout: 1000 }).then(
    () => true,
    () => false,
  )
  await page.mouse.click(x + 20, y + 20)
  expect(await opened).toBe(false)
})
