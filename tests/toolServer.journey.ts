/*
 * Checks that the phone tells the truth when the tool server refuses, when an answer is unclear,
 * or when a colleague changes the same record first. Some cases are handed to toldTruly as
 * descriptions: how to open the page, what to send, and how to count the records. The others play
 * a second person, either on another phone or by a direct request, after the first phone has
 * loaded its page and before it submits. That order makes the first phone's view outdated, so it
 * must not be changed.
 */
import { expect, it } from 'vitest'
import { address, glance, state, switchSandbox, useSandbox, type Phone } from './harness'
import { toldTruly } from './once'
import { accept, card, openWithoutMenu, pick, press, scan, signedIn, type } from './steps'

useSandbox()

const [belt, gloves, boots] = ['013000000000001', '013000000000004', '013000000000005'] as const
const wires = ['013000000000007', '013000000000019', '013000000000043'] as const
const ticket = '云配一票2026-12-0031'

/** A colleague's phone asks the tool server, which takes no token. */
const colleague = async (path: string, body: unknown): Promise<unknown> =>
  (await fetch(`${address}/into/api/${path}`, { method: 'POST', body: JSON.stringify(body) })).json()
/** As this server says no. */
const refuse = (path: string, body: object = { success: 0 }) =>
  switchSandbox({ fail: { path, status: 200, body } })
/**
 * The tab picks the part of the ticket: the cases here use 0 for who is in charge, 1 for the
 * members and 3 for the places on the line. The number holds Chinese characters, so it is escaped.
 */
const openTicket = (phone: Phone, tab: number) =>
  openWithoutMenu(
    phone,
    `pages/into/wmq/workManage/workManageDetail?workTicket=${encodeURIComponent(ticket)}&tab=${tab}`,
  )
/**
 * Counts at once and does not wait. To prove that a text is absent, first wait for something that
 * shows the outcome; otherwise 0 may just mean that nothing has happened yet.
 */
const sees = (phone: Phone, text: string) => phone.page.getByText(text).locator('visible=true').count()

const newTest = 'pages/into/periodicExperiment/equipProcess/new-store'
/**
 * Expects to start from an empty list: the first scan must show 1, the second 2.
 */
async function collect(phone: Phone, ...tools: string[]): Promise<void> {
  for (const [at, text] of tools.entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`共${at + 1}件`)
  }
}
/**
 * Leaves the form filled in but unsent, so that the caller decides when the request goes out.
 */
async function beginTest(phone: Phone, centre: string): Promise<void> {
  await openWithoutMenu(phone, newTest)
  await collect(phone, belt, gloves)
  await pick(phone, '区域试验中心', centre)
}
const feedback = 'pages/into/qualityManage/feedback'

toldTruly([
  {
    name: 'a test for another centre',
    as: 'director',
    // The same user really sends a test of the same two tools, but for another centre. That
    // similar record must not be mistaken for the one sent afterwards.
    async alike(phone) {
      await beginTest(phone, '青岚试验中心')
      await phone.tap('提交')
      await accept(phone, '提交成功')
    },
    open: phone => beginTest(phone, '云溪试验中心'),
    send: phone => phone.tap('提交'),
    path: '/appliance/save',
    says: '提交成功',
    count: async () => (await state<unknown[]>('toolFlow')).length,
    keeps: '共2件',
  },
])

// Nothing in these lists tells whose a record is, so the user is asked.
toldTruly(
  [
    {
      name: 'a member whose helmet nobody knows',
      as: 'director',
      // No preparation here; the similar record is made within open, since it has to appear after
      // this phone has loaded the ticket.
      alike: async () => undefined,
      async open(phone) {
        await openTicket(phone, 1)
        await phone.sees('周明远')
        const other = await signedIn('leader')
        await openTicket(other, 1)
        await other.sees('周明远')
        await scan(other, '绑定成员', 'worker1')
        await other.sees('添加成功')
      },
      send: phone => scan(phone, '绑定成员', 'somebody'),
      path: '/addWorkTicketMember',
      says: '添加成功',
      // Members of all tickets are counted together, so a record added to any of them shows.
      count: async () =>
        (await state<{ members: unknown[] }[]>('toolTickets')).flatMap(({ members }) => members).length,
      keeps: '是刚才提交的吗',
    },
    {
      name: 'who installs a wire',
      as: 'director',
      alike: async () => undefined,
      async open(phone) {
        await openTicket(phone, 3)
        await phone.sees('东线 22 号杆')
        const other = await signedIn('leader')
        await openTicket(other, 3)
        const pole = card(other, '东线 22 号杆')
        // The colleague names an installer for the same pole that this phone is about to use,
        // after this phone has loaded it.
        await scan(other, () => pole.getByRole('button', { name: '扫码装设人' }).click(), 'worker1')
        await other.sees('设置装设人成功')
      },
      send: phone =>
        scan(
          phone,
          () => card(phone, '东线 22 号杆').getByRole('button', { name: '扫码装设人' }).click(),
          'member',
        ),
      path: '/bindPlace',
      says: '设置装设人成功',
      count: async () =>
        (await state<{ places: { installBy?: string }[] }[]>('toolTickets')).flatMap(({ places }) =>
          places.filter(({ installBy }) => installBy),
        ).length,
      keeps: '是刚才提交的吗',
    },
    {
      name: 'a complaint in the same words',
      as: 'director',
      alike: async () => undefined,
      async open(phone) {
        await openWithoutMenu(phone, feedback)
        await phone.sees('暂无数据')
        await scan(phone, '扫码', belt)
        await accept(phone, '扫码成功，提交质量反馈')
        await type(phone, '输入说明', '卡扣松动')
        await phone.choose(() => phone.tap('拍照'), '1.jpg', 'image/jpeg', 'photo')
        await phone.page.getByRole('dialog').locator('.tile').first().waitFor()
        // The upload has to be over before the complaint is sent, as it refers to the picture.
        await expect.poll(() => phone.page.getByText('上传中').count()).toBe(0)
        // The colleague's complaint has the same tool, reason and words. The sender and the
        // picture differ, so the words alone cannot show whose it is.
        await colleague('quality/feedback/addDataList', {
          ...{ applianceId: belt, reason: '器具问题', describe: '卡扣松动' },
          ...{ feedBackBy: 'G-leader', url: 'http://photos.example/9.jpg,' },
        })
      },
      send: phone => phone.page.getByRole('dialog').getByRole('button', { name: '提交' }).click(),
      path: '/addDataList',
      says: '提交成功',
      count: async () => (await state<unknown[]>('toolComplaints')).length,
      keeps: '卡扣松动',
    },
  ],
  ['refused'],
)

it('whoever was in charge of a ticket before is not told that he is again when that was refused', async () => {
  const phone = await signedIn('director')
  await openTicket(phone, 0)
  await phone.sees('周明远')
  // The colleague takes charge after the first phone has loaded the ticket, so that phone does not
  // know of the change when it binds.
  const other = await signedIn('leader')
  await openTicket(other, 0)
  await other.tap('绑定')
  await other.sees('添加成功')
  // The service knows him as a former one.
  await phone.tap('绑定')
  await phone.sees('该成员已绑定')
  // The refusal has been seen by now, so a count of 0 does mean that no success was claimed beside
  // it.
  expect(await sees(phone, '添加成功')).toBe(0)
})

// Each row gives a name for the title, the account, the step that the test must be at, its page,
// the button, and the message that must not appear.
it.each([
  ['a team', 'director', '班组出库', 'store-delivery', '确认出库', '出库成功'],
  ['a test centre', 'tester', '中心入库', 'test-warehouse', '确认入库', '入库成功'],
])(
  'a step of %s is not done while the server refuses everything',
  async (_, account, node, page, word, says) => {
    interface Test {
      expOrder: string
      kind: string
      node: string
      tools: { toolId: string; stationId: string }[]
    }
    const phone = await signedIn(account)
    await openWithoutMenu(phone, 'pages/into/periodicExperiment/backlogList')
    await phone.sees('查看流程')
    const tests = await state<Test[]>('toolFlow')
    // The sandbox must hold a periodic test that waits at this step; without one the journey stops
    // here.
    const { expOrder, tools } = tests.find(each => each.kind === 'period' && each.node === node)!
    const [{ toolId, stationId }] = tools as [Test['tools'][number]]
    // The page takes its order as JSON in the address. The store is that of the first tool, which
    // is also the one scanned below.
    const order = { expOrder, workNode: node, stationid: stationId }
    await openWithoutMenu(
      phone,
      `pages/into/periodicExperiment/equipProcess/${page}?item=${encodeURIComponent(JSON.stringify(order))}`,
    )
    await phone.sees(word)
    await scan(phone, '扫码', toolId)
    // The scan gets time to finish before the refusals start, as its own request could otherwise
    // be refused and the button never be put to the test.
    await phone.page.waitForTimeout(glance)
    // The refusal comes with status 200 and says no in its body alone, so a phone that looks just
    // at the status would report success.
    await refuse('/into/api/experiment')
    await phone.tap(word)
    const question = phone.page.getByRole('dialog', { name: '提示' })
    // Where tools are still missing, a question comes before the request; otherwise the result
    // comes at once. Waiting for either covers both rows, and first() is needed because both may
    // be on the page together.
    await question
      .getByRole('button', { name: word })
      .or(phone.page.getByRole('alertdialog'))
      .first()
      .waitFor()
    if (await question.count()) await question.getByRole('button', { name: word }).click()
    await phone.page.getByRole('alertdialog').getByText('失败').waitFor()
    expect(await sees(phone, says)).toBe(0)
  },
)

it('a smart store that refuses beside a "success" has not opened its door', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, 'pages/into/wareInfo/intelligent-warehouse')
  // The two fields contradict each other: success is true but the code is 500. The code has to
  // win, or the user would believe that the door is open.
  await refuse('/remoteOpen', { success: true, code: 500 })
  await phone.page.getByRole('button', { name: '开门' }).first().click()
  await accept(phone, '连接异常')
})

interface Lines {
  issues: {
    number: string
    lines: { id: string; toolId?: string; workStatus?: number; categoryId?: string }[]
  }[]
}

it("where a colleague was quicker with a plan's line, the scanned wire goes to the next one, or is named", async () => {
  const plan = 'A2000000000000000000000000000005'
  // Asks the server each time, because the lines change with every request of the colleague.
  const linesOf = async () =>
    (await state<Lines>('toolIssues')).issues.find(({ number }) => number === plan)!.lines
  const phone = await signedIn('director')
  await openWithoutMenu(phone, `pages/into/wareInfo/appliances-delivery?item=${plan}`)
  await phone.sees('还差 5 件')
  await scan(phone, '扫码', wires[0])
  await phone.sees('还差 4 件')
  // Keeps the lines from the fourth on that have no tool yet. The list is taken once, so open[0]
  // and open[1] stay the same two lines while the colleague fills them one after the other.
  const open = (await linesOf()).filter(({ toolId }, at) => !toolId && at > 2)
  const issue = (line: string, wire: string) =>
    colleague('work/appliance/modifyDetails/G-director', [{ id: line, applianceId: wire, workStatus: 1 }])
  const submit = async () => {
    await phone.tap('确认出库')
    await accept(phone, '存在未领用器具，是否继续确认出库')
  }
  // The colleague's request must have gone through, or there would be no conflict to test.
  expect(await issue(open[0]!.id, wires[1])).toMatchObject({ success: 1 })
  await submit()
  await accept(phone, '失败')
  expect(await issue(open[1]!.id, wires[2])).toMatchObject({ success: 1 })
  // The second conflict comes after the phone has had a chance to move the wire to another line.
  // This time the message names the kind of tool, and the wire must stand on no line of the plan.
  await submit()
  await accept(phone, '接地线')
  expect(await sees(phone, '出库成功')).toBe(0)
  expect((await linesOf()).some(({ toolId }) => toolId === wires[0])).toBe(false)
})

it.each([
  ['an order', 'pages/into/appliances/appliancesStore/new-appliances', '领用'],
  ['a test', newTest, '试验'],
])(
  'of tools scanned for %s, one that a colleague has taken keeps back none of the others',
  async (_, path) => {
    const phone = await signedIn('director')
    await openWithoutMenu(phone, path)
    await collect(phone, belt, gloves, boots)
    // A test needs a centre before it can be submitted, and the colleague's request for it is sent
    // as a form; the one for an order is JSON.
    if (path === newTest) {
      await pick(phone, '区域试验中心', '云溪试验中心')
      const form = new URLSearchParams({ userId: 'G-director', experimentCenterId: 'S2', ids: boots })
      await fetch(`${address}/into/api/experiment/exp/temporary/appliance/save`, {
        method: 'POST',
        body: form,
      })
    } else await colleague('work/appliance/newAndGet/G-director', [{ id: boots }])
    await phone.tap('提交')
    // The first try names the boots and takes them off the list: 3 scanned less 1 leaves 2. The
    // second try then sends the belt and the gloves without scanning them again.
    await accept(phone, '绝缘靴')
    await phone.sees('共2件')
    await phone.tap('提交')
    await accept(phone, '提交成功')
  },
)

it('two people who say what a ticket needs do not undo each other, nor two who bind tags to a tool', async () => {
  const [first, second] = [await signedIn('director'), await signedIn('leader')]
  const bind = `pages/into/workEquipment/workAppliance/work-bind?item=${encodeURIComponent(ticket)}`
  // Both pages are loaded before either person submits, so the second one sends from a page that
  // still shows nothing of the first one's entry.
  for (const phone of [first, second]) {
    await openWithoutMenu(phone, bind)
    await phone.sees('共0件')
  }
  for (const [phone, type_, spec] of [
    [first, '绝缘手套', '长袖'],
    [second, '携带型短路接地线', '25mm²三相式'],
  ] as const) {
    await pick(phone, '器具类型', type_)
    await pick(phone, '器具规格', spec)
    await type(phone, '请输入数量', '1')
    await phone.tap('添加')
    await phone.sees('共1件')
    await phone.tap('确认')
    await accept(phone, '提交成功')
  }
  const { tickets } = await state<{ tickets: { number: string; kinds: unknown[] }[] }>('toolIssues')
  // Both kinds must be there: had the second submission replaced the list, there would be one.
  expect(tickets.find(({ number }) => number === ticket)!.kinds).toHaveLength(2)

  const tags = `pages/into/wmq/applianceDetail/views/bindSmartGrid/bindSmartGrid?applianceId=${belt}`
  for (const phone of [first, second]) {
    await openWithoutMenu(phone, tags)
    await phone.sees('绑定')
  }
  // As above, both phones have opened the tool before the first tag is bound, so the second works
  // from a view without it.
  await scan(first, () => press(first, '绑定'), 'TAG-1')
  await first.sees('操作成功')
  await scan(second, () => press(second, '绑定'), 'TAG-2')
  await second.sees('操作成功')
  const { tools } = await state<{ tools: { id: string; ulvoGroup: string }[] }>('tools')
  // The tags are kept in one string with commas between them. Their order does not matter and
  // further tags may be there, but neither of these two may be missing.
  expect(tools.find(({ id }) => id === belt)!.ulvoGroup.split(',')).toEqual(
    expect.arrayContaining(['TAG-1', 'TAG-2']),
  )
})
