/*
 * Checks that people are told truly whether their entry was stored, when something similar was
 * stored before or a colleague was quicker. Most cases are handed to toldTruly as steps: alike
 * completes an earlier similar command, open fills in the form, send submits it, and count reads
 * the sandbox. The helpers therefore stop before submitting, so that filling in and sending stay
 * separate. The remaining journeys sign in one or two phones themselves and check that refused
 * input is still there.
 */
import { expect, it } from 'vitest'
import { addCredential, describeCompany, insure, openForm, openTeam, pickUnit } from './companySteps'
import { declare, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { countCommands, toldTruly } from './once'
import {
  accept,
  card,
  choose,
  confirm,
  describeTeam,
  equipTeam,
  fromMenu,
  inFooter,
  openWithoutMenu,
  photographPaper,
  pick,
  press,
  signedIn,
  startAgain,
  type,
} from './steps'

useSandbox()

/**
 * Expects the company form to be open already and leaves it unsaved. The name goes into both the
 * company's name and its description, so two companies of one visit can be told apart.
 */
async function writeCompany(phone: Phone, name: string): Promise<void> {
  await describeCompany(phone, `${name}监理公司`, name)
  await pick(phone, '厂家类型', '监理')
  await addCredential(phone, '营业执照')
  await addCredential(phone, '法人代表资格证书')
  await insure(phone)
  await pickUnit(phone)
}
async function writeTeam(phone: Phone, leader: string, ...people: string[]): Promise<void> {
  await describeTeam(phone, leader, '宏远电力建设公司')
  await equipTeam(phone, ...people)
}
const saveTeam = (phone: Phone) => inFooter(phone).getByRole('button', { name: '保存' }).click()

/**
 * Stops at the typed number and leaves the confirmation to the caller, because replacing a device
 * asks one question more than binding the first.
 */
async function bindDevice(phone: Phone, imei: string): Promise<void> {
  await card(phone, '云A10001').getByRole('button', { name: '绑定' }).click()
  await type(phone, '请扫描或输入IMEI', imei)
}

/**
 * The parameter hides the imported state function in here; it is the label on the card that is
 * looked for.
 */
async function openDeclaration(phone: Phone, state: string): Promise<void> {
  await fromMenu(phone, '三种人管理', 'pages/quorlin/twovotesall/twovotesall')
  await card(phone, state).first().click()
  await phone.at('pages/quorlin/twovotesall/examine')
}
/**
 * Goes down to the person and writes the reason without submitting it.
 */
async function refuseDeclared(phone: Phone, reason: string): Promise<void> {
  await openDeclaration(phone, '待审核')
  await card(phone, '吴新').first().click()
  await phone.at('pages/quorlin/twovotesall/userInfo')
  await phone.tap('退回')
  await type(phone, '请输入审批意见...', reason)
}
/**
 * Confirming the score only keeps it on the phone, which is why the page must call it unsaved.
 * Storing it takes the footer button afterwards.
 */
async function enterResult(phone: Phone, score: string): Promise<void> {
  await card(phone, '吴新').first().getByRole('button', { name: '评聘' }).click()
  await type(phone, '请输入考试成绩', score)
  await photographPaper(phone)
  await confirm(phone)
  await phone.sees('未保存')
}
const appoint = (phone: Phone) => inFooter(phone).getByRole('button', { name: '评聘' }).click()

toldTruly(
  [
    {
      name: 'the second company of one visit',
      as: 'outside',
      async alike(phone) {
        await openForm(phone)
        await writeCompany(phone, '正和')
        await phone.tap('保存')
        await phone.sees('保存成功')
        // The first message has to be gone, or it would pass for the answer to the second company.
        await phone.page.getByText('保存成功').waitFor({ state: 'hidden' })
      },
      // The form is not opened again: the second company is written into the form the first one
      // was saved from.
      open: phone => writeCompany(phone, '长青'),
      send: phone => phone.tap('保存'),
      path: 'uploadFile',
      says: '保存成功',
      count: countCommands('OUT_COMPANY_PERMIT'),
      keeps: '长青监理公司',
    },
    {
      name: 'the second team of one visit',
      as: 'leader',
      async alike(phone) {
        // Opened once for both teams; the second is written where the first was saved.
        await openWithoutMenu(phone, 'pages/comm/ranksQuery')
        await writeTeam(phone, '罗强', '丁磊')
        await saveTeam(phone)
        await phone.sees('保存成功')
        await phone.page.getByText('保存成功').waitFor({ state: 'hidden' })
      },
      open: phone => writeTeam(phone, '姚刚', '丁磊'),
      send: saveTeam,
      path: 'uploadFile',
      says: '保存成功',
      count: countCommands('OUT_TEAM_PERMIT'),
      keeps: '姚刚',
    },
    {
      name: 'an inspection that stays with whom it is',
      as: 'supervisor',
      // Nothing has to be done beforehand in this case.
      alike: async () => undefined,
      async open(phone) {
        await phone.tap('待办')
        await phone.page.getByRole('button', { name: '委托' }).first().click()
        await phone.at('pages/quorlin/control/entrust')
        await phone.sees('沈安')
      },
      send: phone => press(phone, '确定'),
      path: 'planId/inspections',
      says: '操作成功',
      // Counts the stored inspections themselves, since the name of the person in charge need not
      // change.
      count: async () => (await state<{ inspections: object[] }>('fieldwork')).inspections.length,
      keeps: '沈安',
    },
  ],
  ['refused'],
)

toldTruly([
  {
    name: "a change of a company's papers while another waits",
    as: 'leader',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/comm/contractorDetail?id=K1')
      await phone.tap('变更资质')
      await phone.at('pages/comm/contractorQualifications')
      await pickUnit(phone)
    },
    // Saving asks for a confirmation first, so the request goes out only after the second click.
    async send(phone) {
      await phone.tap('保存')
      await phone.page.getByRole('alertdialog').locator('.yes').click()
    },
    path: 'companyId/materials',
    says: '保存成功',
    count: countCommands('COMPANY_ALTER'),
    keeps: '示例省电力公司',
  },
  {
    name: 'a company that applies again while its first application waits',
    as: 'leader',
    // Only the unit is picked; everything else stays as the page fills it in for this company.
    async open(phone) {
      await openWithoutMenu(phone, 'pages/comm/contractorRegistration?id=K6')
      await pickUnit(phone)
    },
    send: phone => phone.tap('保存'),
    path: 'reAccess',
    says: '提交成功,请等待审核',
    count: countCommands('OUT_COMPANY_PERMIT'),
    keeps: '示例省电力公司',
  },
  {
    name: 'a device whose number is part of the former one',
    as: 'director',
    // Binds the longer number first: 860000000000017 begins with all 14 digits of 86000000000001,
    // which the second binding uses. A check that only looked for the digits would take the old
    // device for the new one.
    async alike(phone) {
      await phone.tap('工作台')
      await phone.tap('车辆登记')
      await phone.tap('查询')
      await bindDevice(phone, '860000000000017')
      await phone.tap('确认')
      await phone.sees('绑定成功')
      await phone.page.getByText('绑定成功').waitFor({ state: 'hidden' })
    },
    open: phone => bindDevice(phone, '86000000000001'),
    async send(phone) {
      await press(phone, '确认')
      // The car has a device by now, so the page names the former one and waits for consent before
      // it sends.
      await accept(phone, '该车辆已绑定设备860000000000017')
    },
    path: 'gps/_bind',
    says: '绑定成功',
    // Compared as a whole, because the former number contains the new one and would be counted
    // too.
    count: async () =>
      (await state<{ gpsImei?: string }[]>('cars')).filter(({ gpsImei }) => gpsImei === '86000000000001')
        .length,
    keeps: '86000000000001',
  },
  {
    name: 'another reason for refusing somebody declared',
    as: 'leader',
    // Somebody is declared and refused for one reason. The restart brings the phone back to the
    // beginning for a refusal of the same person with other words.
    async alike(phone) {
      await declare({ newcomer: 'DIRECTOR' })
      await refuseDeclared(phone, '证书过期')
      await phone.tap('提交')
      await phone.sees('审核成功')
      await startAgain(phone)
    },
    open: phone => refuseDeclared(phone, '没有培训'),
    send: phone => phone.tap('提交'),
    path: 'saveTaskVariables',
    says: '审核成功',
    // Splitting gives one more than the number of occurrences: 1 when the reason is not stored, 2
    // when it is there once. Only the difference between two counts means something.
    count: async () => JSON.stringify(await state('workflow')).split('没有培训').length,
    keeps: '没有培训',
  },
])

it('whoever could not be added to a team is still chosen', async () => {
  const phone = await signedIn('leader')
  await openTeam(phone)
  await phone.tap('编辑')
  await phone.tap('添加人员')
  await phone.at('pages/comm/addPersonnel')
  // Fails the next attempt to add people and no later one.
  await switchSandbox({ fail: { path: 'team_workers/_batch', message: '暂不受理', times: 1 } })
  await phone.page.locator('.pick-row', { hasText: '姚刚' }).click()
  await phone.page.goBack()
  // Going back with somebody chosen makes the page ask; this answer returns to the list with the
  // choice intact.
  await phone.tap('继续选择')
  await choose(phone, '丁磊')
  await phone.sees('暂不受理')
  await phone.tap('添加人员')
  await phone.at('pages/comm/addPersonnel')
  // No name is passed this time, so the two people added must be those still chosen from the
  // refused attempt.
  await choose(phone)
  await phone.sees('添加的人员已发起人员准入')
  await phone.sees('人员准入审核中：姚刚、丁磊')
})

it('of two examiners the slower one reads that his result was not saved, and keeps it', async () => {
  await declare({ newcomer: 'DIRECTOR' })
  const first = await signedIn('leader')
  await openDeclaration(first, '待审核')
  await card(first, '吴新').first().getByRole('button', { name: '同意' }).click()
  await first.sees('已审核')
  await first.tap('发起考试')
  await first.tap('提交')
  await first.sees('发起考试成功')

  const second = await signedIn('leader')
  await openDeclaration(second, '待评聘')
  // The second examiner's 95 is entered before the first one stores 92, so it rests on a state
  // that is about to be outdated.
  await enterResult(second, '95')
  await startAgain(first)
  await openDeclaration(first, '待评聘')
  await enterResult(first, '92')
  await appoint(first)
  await first.sees('评聘成功')

  // Both buttons have to tell the same story; neither may overwrite the 92 or claim to have saved.
  for (const button of ['评聘', '保存']) {
    await inFooter(second).getByRole('button', { name: button }).click()
    await accept(second, '考试成绩已由他人更新为92分')
    await second.sees('已由他人处理：顾长河 同意，您填写的内容没有提交')
  }
  await card(second, '吴新').first().click()
  await second.at('pages/quorlin/twovotesall/userInfo')
  // The refused score is still in the field, so the examiner can see what was not taken over.
  expect(await second.page.getByPlaceholder('请输入考试成绩').locator('visible=true').inputValue()).toBe('95')
})

it('whoever returns an application after a colleague reads that his reason was not sent', async () => {
  const open = (phone: Phone) => fromMenu(phone, '人员准入', 'pages/quorlin/outsourcing/personnel')
  const refuse = async (phone: Phone, reason: string) => {
    await card(phone, '吴新').first().getByRole('button', { name: '驳回' }).click()
    await type(phone, '请输入审批意见...', reason)
    await phone.tap('提交')
  }
  const [first, second] = [await signedIn('leader'), await signedIn('leader')]
  await open(first)
  // Both lists are loaded before anybody acts, so the second phone still offers a button for an
  // application that is settled in the meantime.
  await open(second)
  await refuse(first, '证书过期')
  await first.sees('审核成功')
  await refuse(second, '没有保险')
  await second.sees('已由他人处理：顾长河 拒绝，您填写的意见没有提交')
})

it("a head photo outlives the app; refused with status 200, it is told, and is nobody's photo", async () => {
  const phone = await signedIn('outside')
  await openWithoutMenu(phone, 'pages/comm/addUserFace')
  await photograph(phone, '添加头像(证件照)', 1)
  await startAgain(phone)
  await openWithoutMenu(phone, 'pages/comm/addUserFace')
  await phone.sees('已恢复上次未提交的内容')
  // A refusal dressed as a success: the status is 200 and a file id comes along. The id is one
  // letter repeated 32 times, so it is easily found again in the stored data.
  const body = { success: false, message: '没有找到人脸', data: [{ fileId: 'a'.repeat(32) }] }
  await switchSandbox({ fail: { path: 'check/file/head', status: 200, body, times: 1 } })
  await phone.tap('提交')
  await phone.sees('没有找到人脸')
  // The reason may be shown only once, and not as a passing message and a dialog together.
  expect(await phone.page.getByText('没有找到人脸').count()).toBe(1)
  await accept(phone, '没有找到人脸')
  // The id from the refused answer must not have been stored with anybody.
  expect(JSON.stringify(await state(''))).not.toContain('a'.repeat(32))
  // The photo is not chosen again, so the refusal must have left it in place.
  await phone.tap('提交')
  await phone.sees('保存成功')
})

// Each entry fills in its change and returns the function that sends it. That leaves room to put
// the interception in place between the two.
it.each([
  [
    'a team at work',
    async (phone: Phone) => {
      await openTeam(phone)
      await phone.tap('编辑')
      await phone.at('pages/comm/ranksEstablish')
      await phone.page.getByRole('button', { name: '输电' }).click()
      return () => saveTeam(phone)
    },
  ],
  [
    'an organisation for a while',
    async (phone: Phone) => {
      await openWithoutMenu(phone, 'pages/comm/tempOrganize?id=D0000000000000000000000000000001')
      await phone.page.locator('[data-page] header button').locator('visible=true').last().click()
      await type(phone, '请输入内容', '迎峰度夏')
      await pick(phone, '有效期至', '确定')
      return () => press(phone, '提交')
    },
  ],
])('a change of %s whose answer got lost is known by what it says', async (_, change) => {
  const phone = await signedIn('leader')
  const send = await change(phone)
  let count = 0
  // Reading goes through untouched. Other requests are carried out by the server, but their answer
  // is thrown away, so the page sees a network failure after a successful change.
  await phone.page.route(/teams\/teamId(\?|$)|organizationId(\?|$)/, async route => {
    if (route.request().method() === 'GET') return route.continue()
    count++
    await route.fetch()
    await route.abort()
  })
  await send()
  await phone.sees('保存成功')
  // The page had to find its change by reading. Sending it a second time would give 2.
  expect(count).toBe(1)
})
