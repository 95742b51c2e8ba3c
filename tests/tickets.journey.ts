/*
 * Follows tickets from the plan they belong to: opening them as forms, retrying, enlarging,
 * approving, and photographing the paper original. The photo journeys compare the page with the
 * fieldwork state of the sandbox, since a message alone does not prove what was stored. They also
 * restart the app or move the clock between taking and submitting, so photos have to be kept on
 * the phone under the right day.
 */
import { expect, it } from 'vitest'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { accept, card, noon, press, setNoon, signedIn, startAgain } from './steps'

useSandbox()

const details = 'pages/quorlin/daily/dailyDetails'

/**
 * Several cards may carry the same content, so the first one is taken.
 */
async function openPlan(phone: Phone, content: string): Promise<void> {
  await phone.page.locator('article', { hasText: content }).first().click()
  await phone.at(details)
}

it('each ticket of a plan opens as its own paper form', async () => {
  const phone = await signedIn('director')
  // Each row gives the plan, the ticket's number as printed on the plan, the page it must open,
  // and texts found on that form.
  const tickets: [plan: string, ticket: string, form: string, prints: string[]][] = [
    ['更换跌落式熔断器', '云配停操2026-12-0046', 'roadGate', ['配电倒闸操作票', '拉开东线 22 号杆联络开关']],
    ['更换跌落式熔断器', '云配一票2026-12-0031', 'distribution', ['配电第一种工作票', '10kV 东线 24 号杆']],
    ['低压接户线消缺', '云低票2026-12-0117', 'lowPressure', ['低压用户申校', '1 号台区低压母线']],
    ['配电变压器增容改造', '云工卡2026-12-0008', 'jobCard', ['现场作业工作卡', '云溪纺织厂']],
    ['配电变压器增容改造', '云基建2026-12-0003', 'infrastructure', ['箱变吊装施工方案', '夜间照明']],
    ['电缆分支箱巡视', '云配二票2026-12-0054', 'distributionQuv', ['工作终结报告', '程审之']],
  ]
  for (const [plan, ticket, form, prints] of tickets) {
    await openPlan(phone, plan)
    await phone.tap(ticket)
    await phone.at(`pages/quorlin/ticket/${form}`)
    for (const text of prints) await phone.sees(text)
    // Two steps back, from form to details and from details to home, because the next row looks
    // for its plan on the home page.
    await phone.page.goBack()
    await phone.at(details)
    await phone.page.goBack()
    await phone.at('pages/comm/home')
  }
})

it('a ticket that could not be loaded says so, and is there after another try', async () => {
  const phone = await signedIn('director')
  await openPlan(phone, '低压接户线消缺')
  await switchSandbox({
    fail: { path: '/tickets/ticketId', status: 500, message: '票务系统维护中', times: 1 },
  })
  await phone.tap('云低票2026-12-0117')
  await phone.sees('工作票加载失败')
  // Counting does not wait, so it has to follow the failure message. It shows that no empty form
  // stands behind that message.
  expect(await phone.page.getByText('工作负责人签名').count()).toBe(0)
  await phone.tap('重试')
  await phone.sees('工作负责人签名')
})

it('two fingers enlarge a ticket, and what lies between them stays there', async () => {
  const phone = await signedIn('director')
  await openPlan(phone, '低压接户线消缺')
  await phone.tap('云低票2026-12-0117')
  await phone.at('pages/quorlin/ticket/lowPressure')
  const place = phone.page.getByText('云溪镇河口村 1 号台区低压接户线消缺')
  const before = (await place.boundingBox())!
  // The middle of the line of text is also the middle between the fingers, so zooming must leave
  // it where it is.
  const [x, y] = [before.x + before.width / 2, before.y + before.height / 2]
  const client = await phone.page.context().newCDPSession(phone.page)
  // Places the fingers evenly around that middle: 80 apart means 40 to the left and 40 to the
  // right. Without a distance the list of points is empty, as the protocol wants it for the end of
  // a touch.
  const touch = (type: string, apart?: number) =>
    client.send('Input.dispatchTouchEvent', {
      type: type as 'touchStart',
      touchPoints: apart ? [-1, 1].map((side, id) => ({ x: x + (side * apart) / 2, y, id })) : [],
    })
  await touch('touchStart', 80)
  for (const apart of [100, 130, 160]) await touch('touchMove', apart)
  await touch('touchEnd')
  const after = (await place.boundingBox())!
  // The fingers go from 80 to 160 apart, so the text must be twice as wide, give or take 0.05.
  expect(after.width / before.width).toBeCloseTo(2, 1)
  expect(Math.abs(after.x + after.width / 2 - x)).toBeLessThan(4)
  expect(Math.abs(after.y + after.height / 2 - y)).toBeLessThan(4)
})

it('a signed ticket shows what it was about and who signed it', async () => {
  const phone = await signedIn('auditor')
  await phone.tap('待办')
  // The locator is evaluated anew at each use: first it finds the card among the pending ones,
  // later the one on the tab of finished ones.
  const card = phone.page.locator('article', { hasText: '电缆分支箱巡视' }).locator('visible=true')
  await card.getByRole('button', { name: '同意' }).click()
  await phone.sees('是否确认审批通过')
  await phone.page.waitForTimeout(glance)
  await phone.tap('确认')
  await card.waitFor({ state: 'detached' })
  await phone.page.getByRole('tab', { name: '已办' }).click()
  await card.click()
  await phone.at('pages/quorlin/ticket/ticketCardSheet')
  for (const text of ['云配二票2026-12-0054', '周明远', '云溪镇新城小区', '程审之']) await phone.sees(text)
})

it('photos of the paper ticket are kept until they are submitted, each in the name of who took them', async () => {
  interface Day {
    ticketAttachmentIds?: string[]
    workers: { personName: string; ticketAttachmentIds?: string[] }[]
  }
  // Gives the number of photos on the first day that has some, followed by the workers who have
  // photos of their own. [2] therefore means two photos and no worker named.
  const photos = async () => {
    const { days } = await state<{ days: Day[] }>('fieldwork')
    const day = days.find(each => each.ticketAttachmentIds)
    const workers = day?.workers.filter(worker => worker.ticketAttachmentIds) ?? []
    return [day?.ticketAttachmentIds?.length, ...workers.map(worker => worker.personName)]
  }
  const open = async (phone: Phone) => {
    const card = phone.page.locator('article', { hasText: '更换跌落式熔断器' })
    await card.getByText('票卡单', { exact: true }).click()
    await phone.at('pages/quorlin/daily/workFlow_pkd')
  }
  // A double click, so that a page which sent both presses could store the photos twice.
  const submit = (phone: Phone) => phone.page.getByRole('button', { name: '提交' }).dblclick()

  const director = await signedIn('director')
  await open(director)
  await photograph(director, '票卡单', 2)
  await startAgain(director)
  // No photo is taken after the restart, so the two that are submitted must have been kept on the
  // phone.
  await open(director)
  await switchSandbox({ fail: { path: 'ticketAttachmentId', status: 500, message: '维护中', times: 1 } })
  await submit(director)
  await director.sees('维护中')
  await submit(director)
  await director.at('pages/comm/home')
  expect(await photos()).toEqual([2])

  const member = await signedIn('member')
  await open(member)
  await member.sees('周明远')
  await photograph(member, '票卡单', 1)
  await submit(member)
  await member.at('pages/comm/home')
  // The director's two photos are untouched, and the member's single one is recorded under the
  // member.
  expect(await photos()).toEqual([2, '林小川'])
})

it("photos of another day's paper ticket never take the place of today's", async () => {
  await setNoon()
  const phone = await signedIn('director')
  const work = '更换跌落式熔断器'
  // Counts the photos of each day of this work from the test's first day on. That day comes from
  // the fixed noon and not from the moved clock, so the positions in the list stay the same
  // throughout.
  const photos = async () =>
    (
      await state<{ days: { content: string; period: string; ticketAttachmentIds?: string[] }[] }>(
        'fieldwork',
      )
    ).days
      .filter(({ content, period }) => content.includes(work) && period >= day(0))
      .map(({ ticketAttachmentIds = [] }) => ticketAttachmentIds.length)
  // Year, month and day without dashes sort as text in the order of time, which the comparison
  // with the period relies on.
  const day = (days: number) =>
    new Date(noon + days * 86_400_000).toISOString().slice(0, 10).replaceAll('-', '')
  await card(phone, '明日作业', work).click()
  await phone.at('pages/quorlin/daily/dailyDetails')
  await phone.tap('作业操作')
  await phone.page.waitForTimeout(glance)
  await phone.tap('票卡单')
  await phone.at('pages/quorlin/daily/workFlow_pkd')
  await photograph(phone, '票卡单', 1)
  await press(phone, '提交')
  await phone.sees('请在当天提交')
  // Tomorrow's photo was refused today, so nothing may have been stored.
  expect(await photos()).toEqual([0, 0, 0])

  // The offset counts from the real time, so the time already passed is subtracted to land on noon
  // of the next day.
  await switchSandbox({ clockAhead: noon + 86_400_000 - Date.now() })
  await startAgain(phone)
  const open = async () => {
    await card(phone, '今日作业', work).getByRole('button', { name: '票卡单' }).click()
    await phone.at('pages/quorlin/daily/workFlow_pkd')
  }
  await open()
  // Submitted without taking a photo: the one from the day before is sent, now that its day has
  // come.
  await press(phone, '提交')
  await phone.at('pages/comm/home')
  expect(await photos()).toEqual([0, 1, 0])

  // Left open overnight.
  await open()
  await photograph(phone, '票卡单', 1)
  await switchSandbox({ clockAhead: noon + 2 * 86_400_000 - Date.now() })
  // The page stays open across midnight. Losing and regaining the network is all that happens to
  // it before the button is pressed.
  await phone.offline()
  await phone.sees('无网络')
  await phone.offline(false)
  await press(phone, '提交')
  await accept(phone, '照片已转到该日作业的开工阶段')
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.sees('有 1 张照片未上传')
  // The photo left over from yesterday moved to the start stage and waits there. It was neither
  // added to yesterday's count nor stored for today.
  expect(await photos()).toEqual([0, 1, 0])
})
