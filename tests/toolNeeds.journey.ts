/*
 * Follows orders for tools from the first request through two reviews to the store, and a quality
 * complaint beside them. Helpers sign someone in, bring the phone to a given page and find an
 * order again by the note typed into it, so each note must be unique within its test. Quantities
 * are the thread: what was asked for, handed out, scanned and received must agree on the screen
 * and in the sandbox's state. Requests are repeated or their answers dropped at the steps that
 * write, to show that a record is neither doubled nor lost without a word.
 */
import { toBuffer } from 'qrcode'
import { expect, it } from 'vitest'
import { handOutTools, state, switchSandbox, useSandbox, type Phone } from './harness'
import { toldTruly } from './once'
import { accept, card, confirm, openRow, openWithoutMenu, pick, scan, signedIn, type } from './steps'

useSandbox()

const folder = 'pages/into/wmq/spareRequirements'
const list = `${folder}/spareRequirements`
const detail = `${folder}/detail/detail`

interface Need {
  needOrder: string
  needNote?: string
  needStatus: number
  tools: { applianceId: string }[]
}
/**
 * Reads the state anew at each call, so tools that were handed out after an earlier call show up.
 * A note that no order bears gives undefined despite the type, and the caller then fails on the
 * first property.
 */
const needOf = async (note: string): Promise<Need> =>
  (await state<Need[]>('needs')).find(({ needNote }) => needNote === note)!

async function atOrders(account: string): Promise<Phone> {
  const phone = await signedIn(account)
  await openWithoutMenu(phone, list)
  return phone
}
/**
 * Makes an order and ends on its detail page. What choose fills in must be there before the order
 * is sent; settle answers a question that comes up afterwards, as when the answer was lost.
 * Exactly one card with the note may be in the list, so an order made twice fails here.
 */
async function begin(
  phone: Phone,
  kind: string,
  note: string,
  choose?: () => Promise<void>,
  settle?: () => Promise<void>,
) {
  await phone.tap('新增')
  await phone.tap(kind)
  await phone.at(`${folder}/create/create`)
  await choose?.()
  await type(phone, '请输入需求描述', note)
  await phone.tap('创建需求单')
  await settle?.()
  await phone.at(list)
  expect(await card(phone, note).count()).toBe(1)
  await card(phone, note).click()
  await phone.at(detail)
}
/**
 * Stops before any decision, so a caller can hold this page open while somebody else decides.
 */
async function atReview(account: string, note: string): Promise<Phone> {
  const phone = await atOrders(account)
  await card(phone, note).getByRole('button', { name: '审核' }).click()
  await phone.at(`${folder}/audit/audit`)
  return phone
}
/**
 * The label of the button is also part of the question that follows it, so one argument serves
 * both. Each call signs in afresh and does not touch phones opened earlier.
 */
async function approve(account: string, note: string, button: string, says: string) {
  const phone = await atReview(account, note)
  await phone.tap(button)
  await accept(phone, `是否确认${button}`)
  await phone.sees(says)
  await phone.at(list)
}

toldTruly([
  {
    name: 'an order for tools',
    as: 'director',
    async open(phone) {
      await openWithoutMenu(phone, list)
      await phone.tap('新增')
      await phone.tap('新品试验单')
      await phone.at(`${folder}/create/create`)
      await type(phone, '请输入需求描述', '绝缘手套')
    },
    send: phone => phone.tap('创建需求单'),
    path: '/need/saveOrUpdate',
    says: '创建成功',
    // The state is read at the time of the call, so counts taken before and after sending can be
    // compared.
    count: async () => (await state<Need[]>('needs')).length,
    keeps: '绝缘手套',
  },
])

it('a team gets three helmets of the four tools that it asked a test centre for', async () => {
  const note = '新人安全帽'
  const director = await atOrders('director')
  // The order is made once, though the phone never hears of it.
  await switchSandbox({ loseAnswer: { path: '/need/saveOrUpdate', times: 1 } })
  const choose = async () => {
    await pick(director, '库房', '配电一班1号库房')
    await pick(director, '试验中心', '云溪试验中心')
  }
  // Nothing on an order tells who in the team has made it.
  await begin(director, '备品试验单', note, choose, () => accept(director, '是刚才提交的吗'))
  await director.tap('添加器具')
  await pick(director, '器具类型', '安全帽')
  await pick(director, '规格', 'ABS蓝色')
  await director.sees('4 个')
  // The store has 4, so 5 is refused and the form stays open; the 3 typed next goes into the same
  // form.
  await type(director, '请输入需求数量', '5')
  await director.tap('确定')
  await director.sees('需求数量大于库存')
  await type(director, '请输入需求数量', '3')
  await switchSandbox({ loseAnswer: { path: '/need/detail/saveOrUpdate', times: 1 } })
  await director.tap('确定')
  await accept(director, '是刚才提交的吗')
  await director.sees('共 1 类')
  await director.tap('添加器具')
  await pick(director, '器具类型', '绝缘棒')
  await pick(director, '规格', '3米两节')
  // No quantity is typed for the rod. It counts as one: with the 3 helmets it makes the 4 that the
  // store's button later shows.
  await director.tap('确定')
  await director.sees('共 2 类')
  await director.tap('提交需求')
  await accept(director, '确定要提交需求单吗')
  await director.at(list)

  // Requests that are repeated on their way, and answers that get lost: everything counts once.
  await switchSandbox({ twice: { path: '/reviewPass', times: 1 } })
  await approve('leader', note, '审批通过', '审核成功！')
  await approve('supervisor', note, '审批通过', '安监审核成功！')
  const { needOrder } = await needOf(note)
  // One tool is held back here: the order asked for 4 and holds 3 afterwards.
  await handOutTools(needOrder, 1)

  await openWithoutMenu(director, list)
  await card(director, note).getByRole('button', { name: '入库' }).click()
  await director.at(`${folder}/warehousingDetail/warehousingDetail`)
  // Any tool of a different order will do, to show that scanning it is refused and does not count.
  const [other] = (await state<Need[]>('needs')).filter(need => need.needOrder === 'XQ0003')
  await scan(director, '扫码', other!.tools[0]!.applianceId)
  await director.sees('该器具不属于此需求单')
  // Asked for again, since the order read before the handing out did not have these tools yet.
  const { tools } = await needOf(note)
  expect(tools).toHaveLength(3)
  await director.tap('(0/4)确认入库')
  await director.sees('请扫码入库全部器具')
  // The same step meets both troubles, a repeated request and a lost answer, yet the counter below
  // must rise by exactly one with each scan.
  await switchSandbox({
    loseAnswer: { path: '/allocateEnd', times: 1 },
    twice: { path: '/allocateEnd', times: 1 },
  })
  for (const [at, { applianceId }] of tools.entries()) {
    await scan(director, '扫码', applianceId)
    await director.sees(`(${at + 1}/4)确认入库`)
  }
  // All 3 tools that were sent are scanned, but 4 were ordered, so the button stays at 3 of 4 and
  // the shortage has to be accepted before the order can be finished.
  await director.tap('(3/4)确认入库')
  await accept(director, '试验中心少配发1件')
  await director.at(detail)
  await director.tap('完成确认')
  await accept(director, '确认前请仔细核对')
  await director.sees('已完结')
  await openWithoutMenu(
    director,
    `pages/into/wmq/applianceDetail/applianceDetail?applianceId=${tools[2]!.applianceId}`,
  )
  await director.sees('配电一班1号库房')
})

it('five new rods arrive in two deliveries, and no sixth', async () => {
  const note = '新车绝缘棒'
  const director = await atOrders('director')
  await begin(director, '新品试验单', note)
  // Submitted while still empty, to see that an order without a type of tool is held back.
  await director.tap('提交需求')
  await director.sees('请添加器具类型')
  await director.tap('添加器具')
  await pick(director, '器具类型', '绝缘棒')
  await pick(director, '电压等级', '10kV')
  await pick(director, '库房', '配电一班1号库房')
  await type(director, '请输入需求数量', '5')
  await director.tap('确定')
  await director.sees('共 1 类')
  await director.tap('提交需求')
  await director.at(list)
  // This page is opened before the order is approved on another phone, so it still offers a
  // decision that is out of date by the time it is pressed.
  const slower = await atReview('leader', note)
  await approve('leader', note, '审批通过转安监', '审核转安监成功！')
  // It waits for the safety department: nobody has approved it.
  await slower.tap('审批通过')
  await accept(slower, '是否确认审批通过')
  await slower.sees('该需求单已审核，请刷新')
  await approve('supervisor', note, '审批通过', '安监审核成功！')

  // The sandbox holds other tools as well, so the difference from before is what counts.
  const count = async () => (await state<{ tools: unknown[] }>('tools')).tools.length
  const before = await count()
  await openWithoutMenu(director, list)
  await card(director, note).click()
  await director.at(detail)
  // Fills in one delivery and sends it, but does not wait for an outcome, because each call ends
  // differently: the first in a question, the second in a refusal that leaves the form open.
  const receive = async (number: number) => {
    await director.tap('收货建档')
    await openRow(director, '生产日期')
    await confirm(director)
    await pick(director, '规格', '3米两节')
    await pick(director, '供应商名称', '中联绝缘制品')
    await type(director, '请输入收货数量', String(number))
    await confirm(director)
  }
  // Its answer is lost: the goods are counted once.
  await switchSandbox({ loseAnswer: { path: '/buildAppliance', times: 1 } })
  await receive(2)
  await accept(director, '是刚才提交的吗')
  await expect.poll(() => card(director, '已收货数量').innerText()).toMatch(/已收货数量\s*2/)
  // 5 ordered less 2 received leaves 3, so 4 is too many. Correcting the number to 3 in the open
  // form brings the total to 5, and the button for receiving goes away.
  await receive(4)
  await director.sees('收货数量不能大于未收货数量3')
  await type(director, '请输入收货数量', '3')
  await confirm(director)
  await expect.poll(() => card(director, '已收货数量').innerText()).toMatch(/已收货数量\s*5/)
  expect(await director.page.getByRole('button', { name: '收货建档' }).count()).toBe(0)
  await director.tap('收货完成')
  await director.sees('已完结')
  expect((await count()) - before).toBe(5)
})

it('a complaint about a scanned tool stands first in the list', async () => {
  const phone = await signedIn('member')
  await openWithoutMenu(phone, 'pages/into/wmq/qualityFeedback/qualityFeedback')
  await scan(phone, '添加', '013000000000007')
  await phone.at('pages/into/wmq/qualityFeedback/addQualityFeedback')
  await phone.tap('涮电')
  await type(phone, '请输入描述', '线夹处放电')
  // A QR code serves as the photo because it is a real PNG of a known width. The list must show it
  // 800 pixels wide, so it has to be scaled down on its way.
  const picture = await toBuffer('photo', { width: 1600 })
  await phone.choose(() => phone.tap('拍照'), 'photo.png', 'image/png', picture)
  // The tile shows that the picture has been taken up; submitting earlier could send the complaint
  // without it.
  await phone.page.locator('.tile').locator('visible=true').first().waitFor()
  await switchSandbox({ loseAnswer: { path: '/addQualityFeed', times: 1 } })
  await phone.tap('提交')
  await phone.at('pages/into/wmq/qualityFeedback/qualityFeedback')
  await phone.sees('提交成功')
  const first = phone.page.locator('article').locator('visible=true').first()
  await expect.poll(() => first.innerText()).toContain('线夹处放电')
  const photo = first.locator('img')
  // An image reports a natural width of 0 until it has loaded, hence the polling.
  await expect.poll(() => photo.evaluate(({ naturalWidth: width }: HTMLImageElement) => width)).toBe(800)
  // Two in all: the lost answer must not have led to a second copy of the complaint.
  expect(await state('qualityFeedback')).toHaveLength(2)
})

it('who reviews an order adds what was forgotten, and says whose a helmet is', async () => {
  const phone = await atOrders('leader')
  await card(phone, 'XQ0002').getByRole('button', { name: '审核' }).click()
  await phone.at(`${folder}/audit/audit`)
  await phone.tap('添加器具')
  await phone.at(`${folder}/select/select`)
  await type(phone, '数量', '9')
  await phone.tap('添加')
  await phone.sees('大于库存数量!')
  await type(phone, '数量', '1')
  await switchSandbox({ loseAnswer: { path: '/intoBuyerNeedDetail/saveOrUpdate', times: 1 } })
  await phone.tap('添加')
  await accept(phone, '是刚才提交的吗')
  await phone.sees('添加成功')
  // Adding leaves the phone on the selection page, so the way back to the review is taken by hand.
  await phone.page.goBack()
  await phone.at(`${folder}/audit/audit`)
  await expect.poll(() => card(phone, '安全帽ABS').count()).toBe(2)
  // A locator is resolved at each use. The same one finds the buttons on the review page first
  // and, after the change of page, the button that confirms the chosen person. There it is used
  // without first(), so it must match a single visible button.
  const bind = phone.page.getByRole('button', { name: '绑定账号' }).locator('visible=true')
  await bind.first().click()
  await phone.at(`${folder}/users/users`)
  await phone.page.locator('.pick-row').filter({ hasText: '郑伟' }).click()
  await bind.click()
  await phone.at(`${folder}/audit/audit`)
  await phone.sees('worker2')

  await openWithoutMenu(phone, `${folder}/newProduct/newProduct?id=7706`)
  await pick(phone, '器具类型', '绝缘棒')
  await pick(phone, '商品名称', '绝缘棒3米两节')
  await pick(phone, '商品信息', '商品编码')
  await pick(phone, '器具规格', '3米两节')
  await phone.tap('确认添加')
  await phone.sees('添加成功')
  const needs = await state<{ id: string; lines: unknown[] }[]>('needs')
  // Read from the state by the same id that the page was opened with: the order must have two
  // lines after the adding.
  expect(needs.find(({ id }) => id === '7706')!.lines).toHaveLength(2)
})

it('whoever adds a line that the network orders twice is told of it', async () => {
  const director = await atOrders('director')
  await card(director, '新车随车器具').click()
  await director.at(detail)
  await director.sees('共 1 类')
  await director.tap('添加器具')
  await pick(director, '器具类型', '绝缘棒')
  await pick(director, '规格', '3米两节')
  // Here the repetition does go through: one line was there and two equal ones are added, which
  // makes 3. The user has to be told, since nothing on the page would explain the extra line.
  await switchSandbox({ twice: { path: 'detail/saveOrUpdate', times: 1 } })
  await director.tap('确定')
  await accept(director, '有 2 条相同的新记录')
  await director.sees('共 3 类')
})
