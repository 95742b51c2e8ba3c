/*
 * These journeys take tools out of a store and bring them back by an order, by a work ticket and
 * by a day's plan. Each signs in as the director, scans codes through the pages, and then reads
 * the pages or the sandbox's state to see what was kept. Sandbox switches set the phone's
 * position, deliver a request twice, refuse it or drop its answer. The steps build on each other:
 * what is scanned, refused or left behind early decides the counts that later lines expect.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox, type Phone } from './harness'
import { accept, openWithoutMenu, pick, scan, signedIn, startAgain, type } from './steps'

useSandbox()

interface Stock {
  tools: { id: string; specId: string; given?: number }[]
}
interface Issues {
  issues: {
    number: string
    lines: { toolId: string; workStatus: number; reason?: string; specId?: string }[]
    returnedAt?: string
  }[]
}

const list = 'pages/into/appliances/appliancesList'
const folder = 'pages/into/appliances/appliancesStore'
/**
 * The index is one less than the last digit: own[3] is tool 4, which goes onto the order by its
 * tag instead of this code.
 */
const own = [1, 2, 3, 4, 5].map(number => `01300000000000${number}`)
/** The fourth has a short tag. */
const tag = 'E2003412000000000004A1B2'

/** The phone hears where it is with the next answer. */
async function goTo(phone: Phone, ...position: number[]): Promise<void> {
  // The position is given as longitude, then latitude. Scanning a tool's code where a store's is
  // wanted brings an answer that carries the position, without any store being checked.
  await switchSandbox({ position })
  await scan(phone, '扫描库房', own[0]!)
  await accept(phone, '该二维码非库房二维码')
}
async function checkStore(phone: Phone, said: string): Promise<void> {
  await scan(phone, '扫描库房', 'KF0001')
  // The dialog is found by what it says about the position, so a wrong verdict fails here.
  const dialog = phone.page.getByRole('alertdialog').filter({ hasText: said })
  await dialog.getByText('取消').click()
}

it('tools go out on an order and come back, each by its code, at their own store', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  await openWithoutMenu(phone, list)
  await phone.sees('待归还')
  await phone.tap('新建')
  await phone.at(`${folder}/new-appliances`)
  for (const [at, text] of [...own.slice(0, 3), tag, own[4]!].entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`共${at + 1}件`)
  }
  // Tool 4 is on the list by its tag already. Its own code must be recognised as the same tool, or
  // the order would hold it twice.
  await scan(phone, '扫码', own[3]!)
  await accept(phone, '该器具已在列表中')
  // The network delivers it twice, and the answer to the second copy is a refusal.
  await switchSandbox({ twice: { path: '/newAndGet', times: 1 } })
  await phone.tap('提交')
  await accept(phone, '提交成功')
  await phone.at(list)

  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-form`)
  for (const [at, text] of own.slice(0, 3).entries()) {
    await scan(phone, '扫码', text)
    // Five are out, so after the three scans 4, 3 and 2 are missing.
    await phone.sees(`还差 ${4 - at} 件`)
  }
  // 400 m away.
  await goTo(phone, 112.1, 28.2036)
  // A degree of latitude is about 111 km, so the 0.0036 added to 28.2 makes the 400 m.
  await checkStore(phone, '定位失败')
  await phone.tap('确认入库')
  await phone.tap('输入ID')
  await type(phone, '请输入器具ID', own[3]!)
  await phone.page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  const question = page.getByRole('dialog', { name: '提示' })
  // Three were scanned and the fourth was typed in, so the question names the one kind still
  // missing, that of the fifth.
  await question.getByText('绝缘靴').waitFor()
  await question.getByRole('button', { name: '确认入库' }).click()
  // The scan made too far away doesn't count as a scan of the store, so nothing is taken back yet.
  await accept(phone, '库房二维码未扫描,请扫描库房二维码')
  await goTo(phone, 112.1, 28.2)
  await checkStore(phone, '定位成功')
  // The answer is lost, and for a while nobody can tell what became of the tools. Whoever scans on meanwhile is told
  // that the fifth one is still out.
  await switchSandbox({
    loseAnswer: { path: '/repay', times: 1 },
    fail: { path: '/collectList', status: 500, times: 1 },
  })
  await phone.tap('确认入库')
  await question.getByRole('button', { name: '确认入库' }).click()
  await accept(phone, '失败')
  // Tool 5 joins the form while the fate of the first four is unknown. The form looks complete,
  // but what was sent had four tools.
  await scan(phone, '扫码', own[4]!)
  await phone.sees('已全部识别')
  await phone.tap('确认入库')
  // The second tap must find out that the first one worked, and must not claim that the fifth tool
  // came back with it.
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.sees('合计:1')
  await page.goBack()
  await accept(phone, '确定离开吗')
  await phone.at(list)

  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-form`)
  // Four of five were taken back by the request whose answer was lost.
  await phone.sees('还差 1 件')
  await scan(phone, '扫码', own[4]!)
  await phone.sees('已全部识别')
  // The form was opened anew, so its store is scanned again. The phone still stands where the last
  // goTo put it.
  await checkStore(phone, '定位成功')
  await phone.tap('确认入库')
  await accept(phone, '入库成功')
  await phone.at(list)
  await phone.tap('已办结')
  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-detail`)
  await expect.poll(() => page.getByText('已归还', { exact: true }).locator('visible=true').count()).toBe(5)

  const { tools } = await state<Stock>('tools')
  // A tool in the store has no given. Putting a word in its place lets a failure show the number
  // of a tool that is still out.
  expect(tools.slice(0, 5).map(({ given }) => given ?? '可使用')).toEqual(Array(5).fill('可使用'))
  const { issues } = await state<Issues>('toolIssues')
  // The server keeps latitude first, the reverse of the order that goTo takes.
  expect(issues[0]).toMatchObject({ returnedAt: '28.2,112.1' })
})

const wires = ['013000000000007', '013000000000019', '013000000000043']
const gloves = '013000000000004'

it('a third grounding wire leaves the store only with a reason, whatever else is missing', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  const tickets = 'pages/into/workEquipment/workList'
  await openWithoutMenu(phone, tickets)
  await phone.tap('绑定器具')
  await phone.at('pages/into/workEquipment/workAppliance/work-bind')
  // The name type_ keeps the imported step type usable inside the loop.
  for (const [type_, spec, count] of [
    ['携带型短路接地线', '25mm²三相式', '2'],
    ['绝缘手套', '长袖', '1'],
  ] as const) {
    await pick(phone, '器具类型', type_)
    await pick(phone, '器具规格', spec)
    await type(phone, '请输入数量', count)
    // It stands in the fields, but not on the list.
    await phone.tap('确认')
    // A confirmation with filled fields is refused until they are added, so that a line isn't
    // silently left out.
    await phone.sees(`${spec}尚未添加`)
    await phone.tap('取消')
    await phone.tap('添加')
  }
  // This counts lines, not pieces: two wires and one pair of gloves are 2 here, not 3.
  await phone.sees('共2件')
  await phone.tap('确认')
  await accept(phone, '提交成功')
  await phone.at(tickets)

  await phone.tap('领用出库')
  await phone.at('pages/into/workEquipment/workAppliance/appliances-collect')
  for (const [at, text] of wires.entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`共${at + 1}件`)
  }
  const reason = '三处来电方向'
  // Two wires are bound to the ticket and three are scanned. The gloves are missing too, but the
  // question about the wires must not wait for them.
  await phone.tap('确认出库')
  await accept(phone, '您多领取了接地线,需要添加说明')
  await page.getByRole('dialog', { name: '接地线器具多领用说明' }).getByText('取消').click()
  await scan(phone, '扫码', gloves)
  await phone.sees('共4件')
  // The code of a wrong ticket, which needs no tools.
  await scan(phone, '扫码', '云低票2026-12-0117')
  // Cancelling must leave the page on its own ticket with its four tools.
  const question = page.getByRole('alertdialog').filter({ hasText: '工作票未绑定对应器具' })
  await question.getByRole('button', { name: '取消' }).click()
  await phone.sees('云配一票2026-12-0031')
  await phone.sees('共4件')

  // The server says no once: everything is still there, the reason too.
  await switchSandbox({ fail: { path: '/work/ticket/get', status: 500, times: 1 } })
  await phone.tap('确认出库')
  await accept(phone, '您多领取了接地线,需要添加说明')
  await type(phone, '输入说明', reason)
  await phone.tap('确认')
  await accept(phone, '提交失败')
  await startAgain(phone)
  await openWithoutMenu(phone, tickets)
  // The scans outlive a new start of the app: nothing is scanned again before the four are seen.
  await phone.tap('领用出库')
  await phone.sees('共4件')
  // Then it does as asked, but its answer never arrives.
  await switchSandbox({ loseAnswer: { path: '/work/ticket/get', times: 1 } })
  await phone.tap('确认出库')
  await accept(phone, '您多领取了接地线,需要添加说明')
  await type(phone, '输入说明', reason)
  await phone.tap('确认')
  // The app has to learn by itself that the tools went out, since no answer told it.
  await accept(phone, '出库成功')
  await phone.at(tickets)

  const { issues } = await state<Issues>('toolIssues')
  const { lines } = issues.at(-1)!
  // Exactly four lines in the order of scanning: the refused attempt and the lost answer have
  // doubled nothing.
  expect(lines.map(({ toolId }) => toolId)).toEqual([...wires, gloves])
  expect(lines.every(line => line.reason === reason && line.workStatus === 1)).toBe(true)
})

it("a day's plan gets a tool for each of its lines, and gives them back where the phone is", async () => {
  const phone = await signedIn('director')
  const plan = 'A2000000000000000000000000000005'
  const pages = 'pages/into/wareInfo'
  await openWithoutMenu(phone, `${pages}/appliances-delivery?item=${plan}`)
  await phone.sees('还差 5 件')
  const lines = (await state<Issues>('toolIssues')).issues.find(({ number }) => number === plan)!.lines
  const { tools } = await state<Stock>('tools')
  // The helmet is never scanned for the delivery but is taken back below, so it isn't among the
  // five that are missing.
  const helmet = lines[0]!.toolId
  // The plan's second line gives a spec, and any free tool of it will do whose last three digits
  // are at most 20.
  const glove = tools.find(
    ({ id, specId, given }) => specId === lines[1]!.specId && !given && Number(id.slice(-3)) <= 20,
  )!.id

  await scan(phone, '扫码', glove)
  await phone.sees('还差 4 件')
  await scan(phone, '扫码', glove)
  await accept(phone, '该器具已在列表中')
  // Deleting a line lowers what is missing as a scan does: 5, then 4 with the glove, then 3.
  const detector = phone.page.locator('.entry').filter({ hasText: '验电器' })
  await detector.getByText('删除').click()
  await accept(phone, '是否确定删除')
  await accept(phone, '删除成功')
  await phone.sees('还差 3 件')
  await switchSandbox({ loseAnswer: { path: '/modifyDetails', times: 1 } })
  await phone.tap('确认出库')
  await accept(phone, '存在未领用器具，是否继续确认出库')
  await accept(phone, '出库成功')
  await phone.at('pages/into/listMan/listMan')

  await openWithoutMenu(phone, `${pages}/collection_form?item=${plan}`)
  for (const text of [helmet, glove]) {
    await scan(phone, '扫码', text)
    // Two tools are out, the helmet and the glove, so one is missing after the first scan.
    await phone.sees(text === helmet ? '还差 1 件' : '已全部识别')
  }
  await phone.tap('确认入库')
  await accept(phone, '请先进行定点归库')
  await phone.tap('定点归库')
  await accept(phone, '定位成功')
  await phone.tap('确认入库')
  await accept(phone, '入库成功')
  await phone.at('pages/into/listMan/listMan')
  await openWithoutMenu(phone, `${pages}/appliances-detail?item=${plan}`)
  // The three lines that never got a tool must not appear as returned.
  await expect
    .poll(() => phone.page.getByText('已归还', { exact: true }).locator('visible=true').count())
    .toBe(2)
})
