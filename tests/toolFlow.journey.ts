/*
 * Plays one periodic test of tools from two stores through a whole round: the order is made, each
 * store sends its tools out, the test centre takes them in and hands them back, and the stores
 * receive them. The steps share one sandbox, so each builds on the state left by the one before
 * and their order matters. Two phones take turns, the director's and the tester's. Along the way
 * answers get lost, a colleague scans in parallel and a tool is replaced. The end is checked in
 * the server's state and not just on the screen.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox, type Phone } from './harness'
import { accept, openWithoutMenu, pick, scan, signedIn } from './steps'

useSandbox()

const list = 'pages/into/periodicExperiment/backlogList'
const folder = 'pages/into/periodicExperiment/equipProcess'
const [first, second] = [
  ['013000000000001', '013000000000004'],
  ['013000000000040', '013000000000118'],
]

interface Test {
  tools: { toolId: string }[]
}

const openOrder = async (phone: Phone) => {
  await phone.sees('查看流程')
  await phone.page.locator('article h3').locator('visible=true').first().click()
}
/**
 * For an order that still concerns several stores: a list of stores comes before the delivery
 * page. With one store left the order leads straight to the delivery page, so the journey then
 * calls openOrder alone.
 */
async function chooseStore(phone: Phone, name: string): Promise<void> {
  await openOrder(phone)
  await phone.at(`${folder}/storeList`)
  await phone.tap(name)
  await phone.at(`${folder}/store-delivery`)
}
/** Scans these, of so many that are missing. */
async function scanAll(phone: Phone, tools: string[], missing: number): Promise<void> {
  // With 2 missing, the first scan leaves 2 - 0 - 1 = 1 and the page says one is lacking; the
  // second leaves 0 and it says all are recognised. A wrong number for missing fails at the first
  // scan.
  for (const [at, text] of tools.entries()) {
    await scan(phone, '扫码', text)
    const left = missing - at - 1
    await phone.sees(left ? `还差 ${left} 件` : '已全部识别')
  }
}
/** Goes on although something is missing. */
async function goOn(phone: Phone, word: string): Promise<void> {
  await phone.tap(word)
  // The button on the page and the one in the dialog bear the same word, so the second click is
  // looked for inside the dialog.
  await phone.page.getByRole('dialog', { name: '提示' }).getByRole('button', { name: word }).click()
}

it('tools of two stores are tested, and a new one comes back for the one that failed', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, list)
  await phone.sees('查看流程')
  await phone.tap('新建')
  await phone.at(`${folder}/new-store`)
  for (const [at, text] of [...first!, ...second!].entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`共${at + 1}件`)
  }
  await phone.tap('提交')
  await accept(phone, '请选择试验中心')
  await pick(phone, '区域试验中心', '云溪试验中心')
  await switchSandbox({ loseAnswer: { path: '/appliance/save', times: 1 } })
  await phone.tap('提交')
  await accept(phone, '提交成功')
  await phone.at(list)

  await chooseStore(phone, '配电一班1号库房')
  await scanAll(phone, first!.slice(0, 1), 2)
  // A colleague scans the other one meanwhile.
  await phone.page.evaluate(async tool => {
    const body = JSON.stringify([{ id: tool, applianceId: tool, isDiscern: 1 }])
    await fetch('/into/api/experiment/exp/period/leave/0/G-director', { method: 'POST', body })
  }, first![1]!)
  await goOn(phone, '确认出库')
  await accept(phone, '出库成功')
  await phone.at(list)
  // One store is left, so nobody asks for it. Its second tool follows later.
  await openOrder(phone)
  await phone.at(`${folder}/store-delivery`)
  await scanAll(phone, second!.slice(0, 1), 2)
  await goOn(phone, '确认出库')
  await accept(phone, '存在未识别器具，请扫码完成后出库')
  await phone.at(list)
  await openOrder(phone)
  await phone.at(`${folder}/store-delivery`)
  await scanAll(phone, second!.slice(1), 1)
  await phone.tap('确认出库')
  await accept(phone, '出库成功')
  await phone.at(list)

  const centre = await signedIn('tester')
  await openWithoutMenu(centre, list)
  await openOrder(centre)
  await centre.at(`${folder}/test-warehouse`)
  await switchSandbox({ loseAnswer: { path: '/entering/leave', times: 1 } })
  await goOn(centre, '确认入库')
  await accept(centre, '部分器具入库成功')
  await centre.at(list)
  await openOrder(centre)
  await centre.at(`${folder}/test-warehouse`)
  await centre.sees('增补器具列表')
  await goOn(centre, '确认配发')
  await accept(centre, '部分器具入库成功')
  await centre.at(list)

  const [test] = await state<Test[]>('toolFlow')
  // The replacement gets its number during the run, so it is read from the state; it is the last
  // tool of the test.
  const fresh = test!.tools.at(-1)!.toolId
  expect(second).not.toContain(fresh)
  await openWithoutMenu(phone, list)
  await chooseStore(phone, '配电一班1号库房')
  await scanAll(phone, first!, 2)
  await phone.tap('确认入库')
  await accept(phone, '入库成功')
  await phone.at(list)
  await openOrder(phone)
  await phone.at(`${folder}/store-delivery`)
  await scanAll(phone, [second![0]!, fresh], 2)
  await phone.tap('确认入库')
  await accept(phone, '入库成功')
  await phone.at(list)

  await phone.tap('已办结')
  await phone.sees('结束时间')
  await phone.tap('查看流程')
  await phone.sees('完结')
  const { tools } = await state<{ tools: { id: string; lastExpTime: string; given?: number }[] }>('tools')
  // The Swedish locale writes a date as year-month-day, and the fixed time zone keeps the result
  // the same wherever the test runs.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
  // Four tools come back: both of the first store, the first of the second store, and the new one.
  // The second store's other tool is left out, because the new one takes its place.
  const back = tools.filter(({ id }) => [...first!, second![0], fresh].includes(id))
  expect(back.map(({ lastExpTime, given }) => [lastExpTime, given])).toEqual(
    Array(4).fill([today, undefined]),
  )
})
