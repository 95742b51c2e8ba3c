/*
 * Drives the page where a director readies the helmets and the fence of a day's work, and checks
 * what the sandbox holds afterwards. Helmets arrive as QR pictures from the album, fence marks as
 * taps made while the sandbox clock moves on. The later journeys sign in two phones: both work on
 * the same server state, while what has not been submitted stays with the phone it was entered on.
 * The order of steps matters there, because the second phone has to submit between the first
 * phone's entry and its submission.
 */
import { expect, it } from 'vitest'
import { toBuffer } from 'qrcode'
import { state, switchSandbox, useSandbox, type Phone } from './harness'
import { pick, pullDown, signedIn, startAgain } from './steps'

useSandbox()

/**
 * Leaves the phone on the work page with its first notice dismissed. The button is matched exactly
 * inside the one card that contains the work's name, so neither a similar label nor another card
 * is hit.
 */
async function openWork(phone: Phone, work: string, button: string): Promise<void> {
  const card = phone.page.locator('article', { hasText: work })
  await card.getByText(button, { exact: true }).click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
}

/**
 * Draws the text as a real QR picture and hands it over through the album choice, so no camera is
 * needed. It returns without looking at the result, because callers expect either a refusal or a
 * bound helmet.
 */
async function scanHelmet(phone: Phone, wearer: string, text: string): Promise<void> {
  const row = phone.page.getByRole('row', { name: wearer })
  await row.getByRole('button', { name: '扫码' }).click()
  await phone.sees('从相册选择')
  const code = await toBuffer(text, { width: 300 })
  await phone.choose(() => phone.tap('从相册选择'), 'helmet.png', 'image/png', code)
}

it('who leaves the fence that was drawn with a helmet is among the alarms', async () => {
  const phone = await signedIn('director')
  await openWork(phone, '更换跌落式熔断器', '开工')
  await phone.tap('数字终端准备')
  await phone.at('pages/quorlin/daily/digitalTerminal')
  // This code is plain text and not the JSON used below, so the page has to refuse it and quote
  // what it read.
  await scanHelmet(phone, '周明远', 'RY:worker1')
  await phone.sees('绑定失败。二维码信息：RY:worker1')
  for (const [wearer, devCode] of [
    ['周明远', '86130000001111'],
    ['陈立', '86130000002222'],
  ] as const) {
    // The page shows only the end of a number: 86130000001111 is looked for as 001111.
    await scanHelmet(phone, wearer, JSON.stringify({ devType: 'helmet', devCode }))
    await phone.sees(devCode.slice(-6))
  }
  await phone.page.getByRole('button', { name: '提交' }).click()
  await phone.sees('绑定成功')

  await phone.tap('围栏及布控球设置')
  const submit = phone.page.getByRole('button', { name: '提交' })
  const add = phone.page.getByRole('button', { name: '添加标注' })
  await phone.sees('周明远(001111安全帽)')
  // Both conditions must hold for the same element, so this waits until the button can be used and
  // not merely until it is drawn.
  await add.and(phone.page.locator(':enabled')).waitFor()
  // The director needs a minute to walk round the site.
  let ahead = 0
  // The sandbox takes the whole offset and not a step, hence the running sum: 13000 ms at the
  // first mark, 65000 at the fifth and 78000 before the direction is set.
  const walkOn = () => switchSandbox({ clockAhead: (ahead += 13_000) })
  // The direction is left out on purpose, so that the first submission is refused and the marks
  // have to survive the refusal.
  for (const mark of ['添加标注', '添加标注', '添加标注', '添加标注', '设置布控球位置']) {
    await walkOn()
    await phone.tap(mark)
    await phone.page.waitForTimeout(700)
  }
  await submit.click()
  await phone.sees('请设置布控球位置或方向')
  await walkOn()
  await phone.tap('设置布控球方向')
  await phone.page.waitForTimeout(700)
  // One answer to the fence request gets lost. The button is clicked once afterwards, so the page
  // itself has to arrive at the success message.
  await switchSandbox({ loseAnswer: { path: 'send/rail_draw', times: 1 } })
  await submit.click()
  await phone.sees('保存成功')

  await phone.page.locator('[data-button="toTerminalWork"]').locator('visible=true').click()
  await phone.at('pages/quorlin/daily/digitalwork')
  // Adds a minute to the 78000 ms already passed, which makes 138000. An offset of 60000 alone
  // would set the clock back.
  await switchSandbox({ clockAhead: ahead + 60_000 })
  await pullDown(phone)
  await phone.sees('陈立离开作业区')
})

it('marks that were not submitted outlive the app, and take no area away that somebody else has drawn', async () => {
  const openFence = async (phone: Phone) => {
    await openWork(phone, '低压接户线消缺', '继续作业')
    await phone.tap('数字终端过程')
    await phone.at('pages/quorlin/daily/digitalwork')
    await phone.page.locator('[data-button="toTerminalPreparation"]').locator('visible=true').click()
    await phone.at('pages/quorlin/daily/digitalTerminal')
    await phone.tap('围栏及布控球设置')
  }
  // Shared by both phones, so the clock only moves forward: three marks bring it to 27000 ms for
  // the first phone and to 54000 for the second.
  let ahead = 0
  const draw = async (phone: Phone, region: string) => {
    await openFence(phone)
    // Waits for the fence already stored before another region is picked. The second phone sees
    // these same 4 marks, which shows that the first phone's unsent marks have not reached it.
    await phone.page.getByRole('img', { name: '4 个标注，1 人' }).waitFor()
    await pick(phone, '区域类型', region)
    for (let marks = 0; marks < 3; marks++) {
      await switchSandbox({ clockAhead: (ahead += 9000) })
      await phone.tap('添加标注')
      await phone.page.waitForTimeout(700)
    }
    await phone.page.getByRole('img', { name: '3 个标注' }).waitFor()
  }
  const phone = await signedIn('director')
  await draw(phone, '基坑')
  const other = await signedIn('director')
  await draw(other, '危险区')
  await other.page.getByRole('button', { name: '提交' }).click()
  await other.sees('保存成功')
  await startAgain(phone)
  await openFence(phone)
  // Nothing was drawn since the restart, so these three marks can only come from what the phone
  // kept.
  await phone.page.getByRole('img', { name: '3 个标注' }).waitFor()
  await switchSandbox({ twice: { path: 'send/rail_draw', times: 1 } })
  await phone.page.getByRole('button', { name: '提交' }).click()
  await phone.sees('保存成功')
  const sites = await state<Record<string, { fences: { type: string; railList: object[] }[] }>>('sites')
  const fences = Object.values(sites).flatMap(site => site.fences)
  // The whole list is compared in order. A fence lost to the other phone's submission, or added
  // again by the doubled request, would change it.
  expect(fences.map(fence => [fence.type, fence.railList.length])).toEqual([
    ['2020001', 3],
    ['2020002', 6],
    ['2020003', 3],
  ])
})

it('helmets that were not submitted outlive the app, and undo nothing that was changed on another phone', async () => {
  const open = async (phone: Phone) => {
    await openWork(phone, '更换跌落式熔断器', '开工')
    await phone.tap('数字终端准备')
    await phone.at('pages/quorlin/daily/digitalTerminal')
  }
  const wears = async (phone: Phone, wearer: string, devCode: string) => {
    await scanHelmet(phone, wearer, JSON.stringify({ devType: 'helmet', devCode }))
    await phone.sees(devCode.slice(-6))
  }
  const submit = async (phone: Phone) => {
    await phone.page.getByRole('button', { name: '提交' }).click()
    await phone.sees('绑定成功')
  }
  const phone = await signedIn('director')
  await open(phone)
  await wears(phone, '周明远', '86130000001111')
  await submit(phone)
  // Scanned but not submitted, so this helmet exists only on the first phone while the other one
  // works.
  await wears(phone, '陈立', '86130000002222')

  const other = await signedIn('director')
  await open(other)
  await other.page.getByRole('row', { name: '周明远' }).getByRole('button', { name: '解绑' }).click()
  await submit(other)

  await startAgain(phone)
  await open(phone)
  await phone.sees('002222')
  await submit(phone)
  const sites = Object.values(await state<Record<string, { helmets: { devCode: string }[] }>>('sites'))
  const worn = sites.map(({ helmets }) => helmets.map(({ devCode }) => devCode))
  // One site must hold exactly this list. Had the first phone sent its old view of all helmets,
  // the one released on the other phone would be back in it.
  expect(worn).toContainEqual(['86130000002222'])
})
