/*
 * These journeys check that the app tells the truth about tools when the server's state has
 * changed behind its back or an answer is missing. Most of it is a table of cases: the user gets a
 * page ready, a colleague changes the same data by direct requests, and then the user sends what
 * has become stale. Each case checks what the user reads and what the server holds in the end. The
 * later tests cover tools found bad after they were scanned, records that must be made once
 * despite a lost answer, and a deletion that the server refuses.
 */
import { expect, it } from 'vitest'
import { address, state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  accept,
  card,
  inDialog,
  openWithoutMenu,
  pick,
  press,
  scan,
  sendInVain,
  sendUnanswered,
  shown,
  signedIn,
  startAgain,
} from './steps'
import { beginPatrol, openTools } from './toolSteps'

useSandbox()

/**
 * The digits are the last ones of the tools' codes. The cast is needed because map yields
 * string[], from which each name might be undefined under strict index checks.
 */
const [helmet, gloves, boots, detector] = [1, 4, 5, 6].map(number => `01300000000000${number}`) as [
  string,
  string,
  string,
  string,
]

/**
 * In given, 2 is handed out, 3 is gone to a test and 5 is found bad, as the checks below read it.
 */
interface Tools {
  tools: { id: string; given?: number }[]
  orders: { id: string; expOrder: string; expStatus: number }[]
  patrols: { inspectNum: string }[]
}
interface Order {
  id: string
  collectNumber: string
  collectStatus: number
  lines: { applianceId: string }[]
}
const isBad = async (id: string) =>
  (await state<Tools>('tools')).tools.find(tool => tool.id === id)?.given === 5
/**
 * Requisitions and patrols have the newest first, test orders have it last. Reading the wrong end
 * would check another record.
 */
const newestOrder = async () => (await state<Order[]>('requisitions'))[0]!

/** What somebody does on another phone. */
type Elsewhere = (path: string, body: unknown) => Promise<{ result: Record<string, string> }>
async function elsewhere(phone: Phone): Promise<Elsewhere> {
  // This hears only requests made after it is called. The caller must start it, then do something
  // that makes the app ask the server, and only then await it; awaited first, it would wait in
  // vain.
  const asked = await phone.page.context().waitForEvent('request', {
    predicate: request => !!request.headers().authorization,
  })
  const { authorization } = asked.headers() as { authorization: string }
  // The colleague borrows the signed-in user's authorization, so the server sees the same user id
  // acting from outside the page.
  const headers = { authorization, currentuserid: 'G-director' }
  return async (path, body) =>
    (await fetch(address + path, { method: 'POST', headers, body: JSON.stringify(body) })).json()
}
/**
 * Without tools the order stays empty, which the case with the chooser needs. The number is
 * returned because the pages are opened by it.
 */
const orderWith = async (act: Elsewhere, ...tools: string[]) => {
  const { result } = await act('/wmq/api/collectNumberMain/createCollectNumber', { stationId: '5001' })
  const { collectNumber = '' } = result
  if (tools.length)
    await act('/wmq/api/collectNumberMain/collectAppliance', { collectNumber, applianceIdList: tools })
  return collectNumber
}
/** A colleague's patrol of the store. */
async function patrolFinds(applianceId: string): Promise<void> {
  // Status 1 with a reason marks the tool as bad, and 0 marks it as fit. The user id differs from
  // the director's, so the finding counts as somebody else's.
  const row = { id: `X${applianceId}`, applianceId, status: 1, reason: '外观破损', userId: 'G-leader' }
  const body = JSON.stringify([row])
  await fetch(`${address}/into/api/inspect/manage/inspectTransact`, { method: 'POST', body })
}
const wmq = 'pages/into/wmq'
/**
 * This returns an open step for a case. The step makes a patrol, scans the gloves and picks a
 * reason, but leaves the confirming tap to send.
 */
const judgeGloves = (reason: string) => async (phone: Phone, act: Elsewhere) => {
  const { result } = await act('/wmq/api/inspection/createStationInspection', { stationId: '5001' })
  await openWithoutMenu(phone, `${wmq}/inspection/inspectionDetail?inspectNum=${result.inspectNum}`)
  await scan(phone, '扫码', gloves)
  await inDialog(phone).getByText(reason, { exact: true }).click()
}
/** In a patrol of their store. */
async function findGlovesBad(phone: Phone, query = ''): Promise<void> {
  // The page takes its store as JSON in the address, so it has to be encoded. The key inspectNUum
  // is spelt as the page is given it.
  const head = encodeURIComponent(JSON.stringify({ stationId: '5001', inspectNUum: 'XJ1' }))
  await openWithoutMenu(
    phone,
    `pages/into/inspectionManage/manage/inspection-begin?stationlist=${head}${query}`,
  )
  await scan(phone, '扫码', gloves)
  await inDialog(phone).getByText('异常', { exact: true }).click()
  await inDialog(phone).getByText('确定').click()
  // The remaining count shows that the finding is noted on the page. Nothing has been submitted
  // yet.
  await phone.sees('还差')
}

/**
 * The steps run in the order open, meanwhile, send, says, then, holds. The page must be loaded
 * before meanwhile, or it would show the colleague's change and nothing would be stale.
 */
interface Case {
  name: string
  /** Up to the tap that sends it. */
  open: (phone: Phone, act: Elsewhere) => Promise<unknown>
  /** What a colleague does before that tap. */
  meanwhile: (act: Elsewhere) => Promise<unknown>
  send: (phone: Phone) => Promise<unknown>
  /** What the user reads, and what he does then. */
  says: string
  then?: (phone: Phone) => Promise<unknown>
  /** How it stands afterwards. */
  holds: () => Promise<unknown>
}
const cases: Case[] = [
  {
    name: 'gloves that a colleague found damaged are not fit again by a choice that is older',
    open: judgeGloves('正常'),
    async meanwhile(act) {
      // The newest patrol is the first, and it is the one that open has just made.
      const [{ inspectNum }] = (await state<Tools>('tools')).patrols as [{ inspectNum: string }]
      const found = { applianceId: gloves, status: 1, reason: '外观破损' }
      await act('/wmq/api/inspection/updateToAppliance', {
        id: `${inspectNum}-${gloves}`,
        inspectNum,
        ...found,
      })
    },
    send: phone => phone.tap('确认异常'),
    says: '该器具已由他人巡视为“异常：外观破损”',
    // The user lets the colleague's finding stand, and the page must then list the gloves as bad.
    async then(phone) {
      await phone.tap('不改')
      await phone.sees('巡视异常器具(1)')
    },
    holds: () => isBad(gloves),
  },
  {
    name: 'who finds gloves damaged in a patrol that a colleague has closed is told to keep them out of use',
    open: judgeGloves('外观破损'),
    async meanwhile(act) {
      const [{ inspectNum }] = (await state<Tools>('tools')).patrols as [{ inspectNum: string }]
      // The colleague enters one fit helmet and closes the patrol, so the user's finding about the
      // gloves comes too late for it.
      const fit = { id: `${inspectNum}-${helmet}`, applianceId: helmet, status: 0, reason: '正常' }
      await act('/wmq/api/inspection/updateToAppliance', { inspectNum, ...fit })
      await act('/wmq/api/inspection/confirm', { inspectNum })
    },
    send: phone => phone.tap('确认异常'),
    says: '该巡视单已完成',
    then: phone => accept(phone, '异常器具未能上报，请停用并告知库房负责人'),
    // The finding could not be stored, so the server still doesn't count the gloves as bad. That
    // is why the user must be told to act himself.
    holds: async () => !(await isBad(gloves)),
  },
  {
    name: 'an order is not told as confirmed with a tool that a colleague has taken off',
    open: async (phone, act) => {
      const collectNumber = await orderWith(act, gloves, boots)
      await openWithoutMenu(phone, `${wmq}/collectNumber/collectNumberDetail?collectNumber=${collectNumber}`)
      await phone.sees(boots)
    },
    async meanwhile(act) {
      const { id, collectNumber } = await newestOrder()
      // The boots are taken off before the order is confirmed, so it goes out with the gloves
      // alone while the user's page still shows both.
      await act('/wmq/api/collectNumberMain/deleteToAppliance', { id: `${id}-${boots}`, collectNumber })
      await act('/wmq/api/collectNumberMain/collectConfirm', { collectNumber })
    },
    async send(phone) {
      // The 2 on the button is the stale count: the page has not noticed that one tool is gone.
      await phone.tap('(2)确认领用出库')
      await accept(phone, '请确认是否要领用出库')
    },
    says: '单中的器具已有变化',
    then: phone => phone.sees('已领用'),
    holds: async () => (await newestOrder()).lines.length === 1,
  },
  {
    name: 'who takes out tools of which one was found bad since they were put on the order is asked',
    open: async (phone, act) => {
      const collectNumber = await orderWith(act, gloves, boots)
      await openWithoutMenu(phone, `${wmq}/collectNumber/collectNumberDetail?collectNumber=${collectNumber}`)
      await phone.sees(boots)
    },
    meanwhile: () => patrolFinds(gloves),
    async send(phone) {
      await phone.tap('(2)确认领用出库')
      await accept(phone, '请确认是否要领用出库')
    },
    says: '绝缘手套 长袖 #4：巡视异常',
    then: phone => phone.tap('取消'),
    // A status that is unset or 0 means that the order has not gone out: cancelling has sent
    // nothing.
    holds: async () => !(await newestOrder()).collectStatus,
  },
  {
    name: 'an order for needed tools is not handed in with a kind that a colleague has added',
    async open(phone) {
      await openWithoutMenu(phone, `${wmq}/spareRequirements/detail/detail?id=XQ0001`)
      await phone.sees('共 1 类')
    },
    // The colleague's kind makes two where the user has seen one, so handing in must stop and show
    // both.
    meanwhile: act =>
      act('/wmq/api/need/detail/saveOrUpdate', {
        needOrder: '7701',
        categoryId: '109',
        specId: '1091',
        needNum: 1,
      }),
    async send(phone) {
      await phone.tap('提交需求')
      await accept(phone, '确定要提交需求单吗')
    },
    says: '单中的器具已有变化',
    then: phone => phone.sees('共 2 类'),
    // The order must still be open, with no needStatus, because the user agreed to one kind only.
    holds: async () =>
      (await state<{ id: string; needStatus: number }[]>('needs')).some(
        ({ id, needStatus }) => id === '7701' && !needStatus,
      ),
  },
  {
    name: 'an order for a test is not told as sent out with a tool that a colleague has taken off',
    open: async (phone, act) => {
      const { result } = await act('/wmq/api/experimentmain/startExp', { expCenterId: 'S1' })
      const { id, expOrder } = result
      // This request wants the order's id in its field expOrder, while the page and the
      // confirmation take the value that is itself called expOrder.
      const tools = { applianceIdList: [gloves, boots], expStatus: 2, expOrder: id }
      await act('/wmq/api/experimentToAppliance/expOut', tools)
      await openWithoutMenu(phone, `${wmq}/experimentManage/editExperiment?expOrder=${expOrder}`)
      await phone.sees(boots)
    },
    async meanwhile(act) {
      // Test orders grow at the end, so the last is the one that open has made.
      const { id, expOrder } = (await state<Tools>('tools')).orders.at(-1)!
      await act('/wmq/api/experimentToAppliance/deleteExpAppliance', { id: `${id}-${boots}` })
      await act('/wmq/api/experimentmain/expOutConfirm', { expOrder })
    },
    send: phone => phone.tap('(2)确认出库'),
    says: '单中的器具已有变化',
    holds: async () => (await state<Tools>('tools')).orders.at(-1)!.expStatus === 2,
  },
  {
    name: 'of three chosen tools only the one stays behind that a colleague has taken, and it is named',
    open: async (phone, act) => {
      // The user's own order is made empty here, and the three tools are merely ticked in the
      // chooser.
      const query = `collectNumber=${await orderWith(act)}&stationId=5001`
      await openWithoutMenu(phone, `${wmq}/collectNumber/views/selectApp?${query}`)
      for (const id of [helmet, gloves, boots])
        await shown(phone, '.pick-row').filter({ hasText: id }).click()
    },
    meanwhile: async act => {
      const { collectNumber } = await newestOrder()
      // The colleague puts the gloves on an order of his own, which makes that one the newest.
      await orderWith(act, gloves)
      return collectNumber
    },
    send: phone => phone.tap('确认添加（3）'),
    says: `绝缘手套 #4 ${gloves}：该器具已在领用单`,
    then: phone => accept(phone, gloves),
    // The colleague's order is now at index 0 and the user's at 1. Of three chosen tools the
    // gloves are refused, which leaves 2 lines.
    holds: async () => (await state<Order[]>('requisitions'))[1]!.lines.length === 2,
  },
  {
    name: 'what the second patroller of a store alone has found bad is reported, and nothing else of his',
    // The wrapper keeps the second argument of open, the colleague's requests, from landing in the
    // query parameter.
    open: phone => findGlovesBad(phone),
    // The colleague submits first and has found the helmet bad, so the gloves are what the user
    // alone knows of.
    async meanwhile(act) {
      const found = {
        id: `X${helmet}`,
        applianceId: helmet,
        status: 1,
        reason: '外观破损',
        userId: 'G-leader',
      }
      await act('/into/api/inspect/manage/inspectTransact', [found])
    },
    async send(phone) {
      await phone.tap('提交')
      await accept(phone, '件器具未巡视')
    },
    says: '该库房已由',
    async then(phone) {
      await accept(phone, '该库房已由')
      // The question is waited for each time, because the report is made twice: once in vain and
      // once with success.
      const report = async () => {
        await phone.page.getByText('1 件异常器具只有您发现').waitFor()
        await phone.tap('补报')
      }
      await sendInVain(phone, /inspectTransact/, report, /manage\/list/)
      await accept(phone, '异常器具未能上报')
      // After the failure the whole way is gone again, since the finding must still be on the page
      // to be offered once more.
      await phone.tap('提交')
      await accept(phone, '件器具未巡视')
      await accept(phone, '该库房已由')
      await report()
      await accept(phone, '提交成功')
    },
    // The helmet is bad by the colleague's report and the gloves by the user's: neither submission
    // may undo the other.
    holds: async () => (await isBad(helmet)) && (await isBad(gloves)),
  },
  {
    name: 'a tool that is still bad goes to a test, though a colleague has called another one fit meanwhile',
    async open(phone) {
      // Both tools are bad before the page opens, and the user then confirms this for the gloves
      // alone.
      for (const id of [gloves, boots]) await patrolFinds(id)
      await findGlovesBad(phone, '&supple=1')
    },
    async meanwhile(act) {
      const fit = { id: `X${boots}`, applianceId: boots, status: 0, userId: 'G-leader' }
      await act('/into/api/inspect/manage/inspectTransact', [fit])
    },
    async send(phone) {
      await phone.tap('提交')
      // Of the two tools the gloves are judged and the boots are not, hence one.
      await accept(phone, '1 件器具未巡视')
      await pick(phone, '检测中心', '云溪试验中心')
      await phone.tap('一键送检')
    },
    says: '提交成功',
    holds: async () => (await state<Tools>('tools')).tools.find(({ id }) => id === gloves)!.given === 3,
  },
]

// Each case is paired with its name because %s prints the first value of a row.
it.each(cases.map(each => [each.name, each] as const))(
  '%s',
  async (_, { open, meanwhile, send, says, then, holds }) => {
    const phone = await signedIn('director')
    // The listener must stand before the tap whose request it is to catch, so the promise is
    // awaited only afterwards.
    const asked = elsewhere(phone)
    await phone.tap('待办')
    const act = await asked
    await open(phone, act)
    await meanwhile(act)
    await send(phone)
    await phone.sees(says)
    await then?.(phone)
    // In none of the cases has the user's own tap taken anything out, so this success must not be
    // on the screen.
    expect(
      await phone.page
        .getByText(/出库成功/)
        .locator('visible=true')
        .count(),
    ).toBe(0)
    expect(await holds()).toBe(true)
  },
)

const ticket = '云配一票2026-12-0031'
/**
 * The page reads its ticket from a JSON object in the address, under the key ph.
 */
const ticketRow = encodeURIComponent(JSON.stringify({ ph: ticket }))
it.each([
  ['an order', 'pages/into/appliances/appliancesStore/new-appliances', '提交', '提交成功'],
  [
    'a ticket',
    `pages/into/workEquipment/workAppliance/appliances-collect?item=${ticketRow}`,
    '确认出库',
    '出库成功',
  ],
  [
    "a day's plan",
    'pages/into/wareInfo/appliances-delivery?item=A2000000000000000000000000000005',
    '确认出库',
    '出库成功',
  ],
])(
  'a tool that a patrol found bad is handed out for %s only by whoever was told',
  async (_, path, word, says) => {
    const phone = await signedIn('director')
    const kind = { categoryId: '106', specId: '1062', categoryName: '验电器', specName: '伸缩式', aCount: 1 }
    // The ticket gets a line for one detector, so that the scan below has something to match. The
    // other two kinds run through this as well.
    await fetch(`${address}/into/api/ticket/appliance/save/ticket/appliance/${encodeURIComponent(ticket)}`, {
      method: 'POST',
      body: JSON.stringify([{ ...kind, taskNumber: ticket }]),
    })
    await openWithoutMenu(phone, path)
    await phone.sees('共')
    await scan(phone, '扫码', detector)
    const bar = phone.page.getByRole('status').filter({ hasText: '验电器 伸缩式' })
    // The pages word it differently, as added or as recognised, so either will do.
    await bar
      .getByText(/已(添加|识别)/)
      .first()
      .waitFor()
    // It stands so by the time that the app was started again.
    await patrolFinds(detector)
    // The finding comes after the scan. The new start makes the page load its kept tools again,
    // and it must then mark the detector as bad.
    await startAgain(phone)
    await openWithoutMenu(phone, path)
    await phone.page.getByText('巡视异常').first().waitFor()
    await phone.tap(word)
    const question = phone.page.getByRole('alertdialog').filter({ hasText: '1 件器具不宜使用' })
    await question.getByText('验电器 伸缩式').waitFor()
    await question.getByRole('button', { name: '取消' }).click()
    // Whoever leaves it here needn't scan the others again.
    await phone.page.getByRole('button', { name: '删除' }).first().waitFor()
    const isOut = async () =>
      (await state<Tools>('tools')).tools.find(({ id }) => id === detector)!.given === 2
    // Cancelling the warning must not have handed out the tool. The same tap is then repeated and
    // accepted.
    expect(await isOut()).toBe(false)
    await phone.tap(word)
    await accept(phone, '1 件器具不宜使用')
    // The plan has more lines without a tool, so it asks a second question. Its path is the one
    // that contains this word.
    if (path.includes('delivery')) await accept(phone, '存在未领用器具')
    await accept(phone, says)
    expect(await isOut()).toBe(true)
  },
)

// Each row gives the steps up to the creating tap, the button, the creating request, the requests
// that ask afterwards, and the list in the state that must grow by one.
it.each([
  ['patrol', beginPatrol, '创建巡视', /createStationInspection/, /inspection\/page/, 'patrols'],
  [
    'test order',
    async (phone: Phone) => {
      await openTools(phone)
      await phone.tap('送检编制')
      await phone.tap('创建')
      await pick(phone, '试验中心', '云溪试验中心')
    },
    '创建送检',
    /startExp/,
    /experimentmain\/page/,
    'orders',
  ],
] as const)(
  'a %s is made once, also after a lost answer and a new start of the app',
  async (_, begin, word, path, questions, list) => {
    const phone = await signedIn('director')
    await begin(phone)
    // Beginning creates nothing by itself, so counting here still gives the number before the
    // first tap.
    const before = (await state<Tools>('tools'))[list].length
    await sendUnanswered(phone, path, () => press(phone, word), questions)
    // The user does it all again as if nothing had happened. The second tap must lead to the
    // record that was already made.
    await begin(phone)
    await press(phone, word)
    // Nothing on a patrol tells who has made it.
    if (list === 'patrols') await accept(phone, '是刚才提交的吗')
    await phone.sees(list === 'patrols' ? '巡视器具列表' : '选器具')
    // A second record would make it before + 2.
    expect((await state<Tools>('tools'))[list]).toHaveLength(before + 1)
  },
)

it('an order that the server keeps is not called deleted, even if it says nothing of it', async () => {
  const phone = await signedIn('director')
  await openTools(phone)
  await phone.tap('送检编制')
  await phone.tap('创建')
  await pick(phone, '试验中心', '云溪试验中心')
  await press(phone, '创建送检')
  await phone.sees('选器具')
  const { expOrder } = (await state<Tools>('tools')).orders.at(-1)!
  await phone.page.goBack()
  // Both the deletion and the lookup answer with status 200 but success false. Looking at the
  // status alone would take that for a deletion, and the lookup can't clear it up.
  await switchSandbox({
    fail: ['experimentmain/delete', 'getExperiment'].map(path => ({
      path,
      status: 200,
      body: { success: false, message: '系统繁忙' },
    })),
  })
  await card(phone, expOrder).getByRole('button', { name: '删除' }).click()
  await accept(phone, '确定删除')
  await phone.sees('系统繁忙')
  // The card must stay, since nothing has confirmed that the order is gone.
  await card(phone, expOrder).waitFor()
})
