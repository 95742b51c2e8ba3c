/*
 * Describes how papers, tools, vehicles, patrol findings and companies are handed in as deeds for
 * doneOnce, with the new tool also going to toldTruly. Small helpers lead a phone to a form or
 * count what the sandbox holds, and the deeds and the tests at the end share them. Those tests
 * change a form after an answer was lost, or let a paper run out while the form is open, and then
 * check what is sent the second time.
 */
import { addCredential, describeCompany, insure, openForm, pickUnit } from './companySteps'
import { expect, it } from 'vitest'
import { photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { countCommands, doneOnce, toldTruly } from './once'
import { completeRecord } from './recordSteps'
import { accept, openWithoutMenu, pick, press, scan, sendUnanswered, signedIn, type } from './steps'
import { beginPatrol } from './toolSteps'
import { capture, openVideo } from './videoSteps'

useSandbox()

const tools = () => state<{ tools: unknown[]; orders: unknown[]; patrols: { inspectNum: string }[] }>('tools')
/**
 * While the sandbox has no list of cars, the count is taken as 2. The corrected plate test then
 * starts at 2 and has to end at 4.
 */
const countVehicles = async () => (await state<unknown[] | null>('cars'))?.length ?? 2
async function writeVehicle(phone: Phone) {
  await phone.tap('工作台')
  await phone.tap('车辆登记')
  await type(phone, '请输入车辆号码', '云A20001')
  // Each of the seven titles gets one photo of its own.
  for (const title of [
    '车牌号照片',
    '车牌正面照',
    '车辆侧面照',
    '车辆背面照',
    '车牌行驶证',
    '车辆合格证',
    '保险单照片',
  ])
    await photograph(phone, title, 1)
}
const newcomer = 'P0000000000000000000000000000007'
/**
 * Without any papers, or without an entry for this person, the count is 0. Once the entry exists,
 * it must hold the asked list, because the length is then read without a further check.
 */
const countPapers = (list: 'exams' | 'insurances') => async () =>
  (await state<Record<string, Record<typeof list, unknown[]> | undefined> | null>('papers'))?.[newcomer]?.[
    list
  ].length ?? 0

const openPapers = async (phone: Phone) => {
  await openWithoutMenu(phone, 'pages/comm/contractorDetail?id=K1')
  await phone.tap('变更资质')
  await phone.at('pages/comm/contractorQualifications')
}
const savePapers = async (phone: Phone) => {
  await phone.tap('保存')
  // The tap on 保存 only brings up a question. Nothing counts as sent until its yes button is
  // clicked, so both steps belong together.
  await phone.page.getByRole('alertdialog').locator('.yes').click()
}
/** One of its insurances is over: it is not sent again. */
const openAgain = (phone: Phone) => openWithoutMenu(phone, 'pages/comm/contractorRegistration?id=K6')

/**
 * Here send is the bare tap. toldTruly takes the deed with that, while the copy for doneOnce below
 * adds the confirmation to it.
 */
const newTool = {
  name: 'a tool comes to the ledger',
  as: 'director',
  async open(phone: Phone) {
    await openWithoutMenu(phone, 'pages/into/wmq/applianceManage/applianceEdit')
    await pick(phone, '库房', '配电一班1号库房')
    await pick(phone, '类型', '安全帽')
    await pick(phone, '规格', 'ABS蓝色')
  },
  send: (phone: Phone) => phone.tap('确认提交器具入台账'),
  path: 'appliance/addAppliance',
  says: '添加成功',
  count: async () => (await tools()).tools.length,
}
toldTruly([{ ...newTool, keeps: 'ABS蓝色' }])

doneOnce([
  {
    name: 'a company registers',
    as: 'outside',
    async open(phone) {
      await openForm(phone)
      await describeCompany(phone, '正和监理公司', '正和')
      await pick(phone, '厂家类型', '监理')
      await addCredential(phone, '营业执照')
      await addCredential(phone, '法人代表资格证书')
      await insure(phone)
      await pickUnit(phone)
    },
    send: phone => phone.tap('保存'),
    path: '_committed',
    says: '保存成功',
    count: countCommands('OUT_COMPANY_PERMIT'),
  },
  ...(
    [
      ['a company changes its papers', insure],
      ['a company is introduced by another unit', pickUnit],
    ] as const
  ).map(([name, change]) => ({
    name,
    as: 'leader',
    // The two deeds differ only in their name and in this change: insure adds an insurance,
    // pickUnit adds a unit. Both are saved the same way and raise the same count of COMPANY_ALTER.
    async open(phone: Phone) {
      await openPapers(phone)
      await change(phone)
    },
    send: savePapers,
    path: 'companyId/materials',
    says: '保存成功',
    count: countCommands('COMPANY_ALTER'),
  })),
  {
    name: 'a company is admitted again',
    as: 'leader',
    async open(phone) {
      await openAgain(phone)
      await pickUnit(phone)
    },
    send: phone => phone.tap('保存'),
    path: 'reAccess',
    says: '提交成功,请等待审核',
    count: countCommands('OUT_COMPANY_PERMIT'),
  },
  {
    name: 'a problem is seen on a video',
    as: 'supervisor',
    async open(phone) {
      await openVideo(phone)
      const plans = phone.page.getByRole('dialog', { name: '已存在检查计划' })
      // The dialog about an existing plan may cover the page at a moment the test cannot foresee.
      // Playwright runs this handler whenever the dialog blocks an action, closes it and goes on
      // with the action.
      await phone.page.addLocatorHandler(plans, () => plans.getByRole('button', { name: '关闭' }).click())
      await capture(phone, '发现问题')
      await phone.at('pages/quorlin/onDuty/findProblem')
      await phone.tap('未设围栏')
    },
    send: phone => press(phone, '提交'),
    path: 'createProblemAndInspection',
    says: '提交成功',
    count: async () => (await state<{ inspections: unknown[] }>('fieldwork')).inspections.length,
  },
  {
    name: 'what a patrol found goes to a test',
    as: 'director',
    async open(phone) {
      await beginPatrol(phone)
      await press(phone, '创建巡视')
      await phone.at('pages/into/wmq/inspection/inspectionDetail')
      await scan(phone, '扫码', '013000000000004')
      const dialog = phone.page.getByRole('dialog', { name: '异常原因' })
      await dialog.getByText('外观破损', { exact: true }).click()
      await phone.tap('确认异常')
      // The button for the test lies on the page behind this dialog, so the dialog has to be gone
      // before it is tapped.
      await dialog.waitFor({ state: 'hidden' })
      await phone.tap('1/一键送检')
      await pick(phone, '试验中心', '云溪试验中心')
    },
    // The page behind has a button with the same words, so the search is limited to the dialog.
    send: ({ page }) => page.getByRole('dialog').getByRole('button', { name: '一键送检' }).click(),
    path: 'inspection/toExperiment',
    says: '提交试验成功',
    count: async () => (await tools()).orders.length,
  },
  {
    name: 'a vehicle is registered',
    as: 'director',
    open: writeVehicle,
    send: phone => press(phone, '保存'),
    path: '/quv-car/cars',
    says: '保存成功',
    count: countVehicles,
  },
  {
    ...newTool,
    async send(phone) {
      await newTool.send(phone)
      await accept(phone, '是刚才提交的吗')
    },
    // This service has no means to know a second copy.
    troubles: ['loseAnswer'],
  },
  ...(
    [
      ['exams', 'person_exams'],
      ['insurances', 'materials/_batch'],
    ] as const
  ).map(([list, path]) => ({
    name: `a newcomer hands in ${list}`,
    as: 'newcomer',
    home: 'pages/comm/meZQ',
    open: completeRecord,
    // One tap hands in the whole record. The two deeds repeat the same steps, but each watches the
    // request and the count of its own list.
    send: (phone: Phone) => phone.tap('提交'),
    path,
    says: '保存成功',
    count: countPapers(list),
  })),
])

it('a vehicle whose plate was corrected after a lost answer is registered with the same photos', async () => {
  const phone = await signedIn('director')
  const before = await countVehicles()
  await writeVehicle(phone)
  // Set only after the form is filled in, so the loss strikes the saving and not the photos before
  // it.
  await switchSandbox({ loseAnswer: { path: '/quv-car/cars', times: 2 } })
  await press(phone, '保存')
  await phone.sees('请求失败')
  await type(phone, '请输入车辆号码', '云A20002')
  await press(phone, '保存')
  await accept(phone, '车辆“云A20001”此前已登记成功，将保留')
  await phone.sees('保存成功')
  // Both plates are expected: 云A20001 arrived although its answer was lost, and 云A20002 is a
  // vehicle of its own. A result of before + 1 would mean that one of them is missing.
  expect(await countVehicles()).toBe(before + 2)
})

it.each([
  ['changes its papers', 'COMPANY_ALTER', openPapers, savePapers],
  ['is admitted again', 'OUT_COMPANY_PERMIT', openAgain, (phone: Phone) => phone.tap('保存')],
] as const)(
  'a company that %s applies once, though a paper was added after a lost answer and a new start of the app',
  async (_, kind, open, save) => {
    const phone = await signedIn('leader')
    const count = countCommands(kind)
    const before = await count()
    await open(phone)
    await pickUnit(phone)
    // One pattern serves both rows of the table, since one company form posts to the materials and
    // the other to reAccess.
    await sendUnanswered(phone, /companyId\/materials|reAccess/, () => save(phone), /task\/page/)
    await open(phone)
    await insure(phone)
    await save(phone)
    await phone.sees('此前已提交成功，之后修改的内容没有提交')
    // The insurance was added after the application had arrived. It must not cause a second one,
    // so the count rises by 1 and the page says that the later change was not sent.
    expect(await count()).toBe(before + 1)
  },
)

it('a paper that has ended while its form was open is not sent among the new ones of a company', async () => {
  const phone = await signedIn('leader')
  await openPapers(phone)
  await insure(phone)
  // Moves the clock of the page ahead by 200 years of 365 days, which is 73,000 days, so that any
  // usual end date lies in the past. The insurance was entered before, while it was still valid.
  // Only the dates are fixed; timers keep running.
  await phone.page.clock.setFixedTime(Date.now() + 200 * 365 * 86_400_000)
  await phone.tap('保存')
  await phone.sees('有效时间应该是今天以后')
})
