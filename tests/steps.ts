import { toBuffer } from 'qrcode'
import { glance, newPhone, photograph, switchSandbox, type Phone } from './harness'

export async function signedIn<T extends Phone = Phone>(
  account: string,
  home = 'pages/comm/home',
  kind?: T,
): Promise<T> {
  const phone = await newPhone(kind)
  await phone.signIn(account)
  await phone.at(home)
  return phone
}

export async function fromMenu(phone: Phone, entry: string, path: string): Promise<void> {
  await phone.tap('工作台')
  await phone.tap(entry)
  await phone.at(path)
}

/** The app is killed a moment after the last touch, and comes up again. */
export async function startAgain(phone: Phone, home = 'pages/comm/home'): Promise<void> {
  // Saving is a matter of moments.
  await phone.page.waitForTimeout(500)
  await phone.restart()
  await phone.at(home)
}

/** Something arrives, but neither its answer nor word of it comes back. `questions` are answered until it has gone out. */
export async function sendInVain(
  phone: Phone,
  path: RegExp,
  send: () => Promise<void>,
  questions?: RegExp,
): Promise<void> {
  let isOut = false
  const isLost = ({ href }: URL) => path.test(href) || (isOut && !!questions?.test(href))
  await phone.page.route(isLost, async route => {
    isOut = true
    await route.fetch()
    await route.abort()
  })
  await send()
  await phone.sees('请求失败')
  await phone.page.unroute(isLost)
}
/** And then the app is killed. */
export async function sendUnanswered(...what: Parameters<typeof sendInVain>): Promise<void> {
  await sendInVain(...what)
  await startAgain(what[0])
}

/** The finger pulls the list down and lets go. */
export async function pullDown({ page }: Phone): Promise<void> {
  const touch = await page.context().newCDPSession(page)
  const at = (y: number) => [{ x: 195, y }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(200) })
  for (const y of [230, 280, 340, 400])
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(y) })
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

/** A row of a form that opens a picker. */
export async function openRow({ page }: Phone, row: string): Promise<void> {
  await page.getByRole('button', { name: row }).locator('visible=true').first().click()
  await page.waitForTimeout(glance)
}

export async function pick(phone: Phone, row: string, choice: string): Promise<void> {
  await openRow(phone, row)
  const dialog = phone.page.getByRole('dialog').locator('visible=true').last()
  const rows = dialog.getByRole('radio', { name: choice })
  await rows
    .or(dialog.getByRole('button', { name: choice }))
    .first()
    .click()
  await phone.page.waitForTimeout(glance)
}

/** On the form of a plan: how dangerous its last day is. */
export async function setRisk(phone: Phone, level: string): Promise<void> {
  await phone.page
    .getByRole('button', { name: /月.*级/ })
    .first()
    .click()
  await phone.page.waitForTimeout(glance)
  await phone.page.getByRole('dialog').getByRole('button', { name: level }).last().click()
  await phone.tap('确定')
}

export const type = ({ page }: Phone, field: string, text: string): Promise<void> =>
  page.getByPlaceholder(field).locator('visible=true').fill(text)

/** Shows the scanner behind a button the picture of a code. */
export async function scan(
  phone: Phone,
  button: string | (() => Promise<void>),
  code: string,
): Promise<void> {
  await (typeof button === 'string' ? phone.tap(button) : button())
  const picture = await toBuffer(code, { width: 300 })
  await phone.choose(() => phone.tap('从相册选择'), 'code.png', 'image/png', picture)
}

export const shown = ({ page }: Phone, css: string) => page.locator(css).locator('visible=true')
export const inView = (phone: Phone) => shown(phone, '[data-page]').last()
export const inDialog = (phone: Phone) => shown(phone, '[role=dialog]').last()
export const inFooter = (phone: Phone) => shown(phone, '.page-footer')

/** The cards that hold all of these texts. */
export const card = (phone: Phone, ...texts: string[]) =>
  texts.reduce((found, hasText) => found.filter({ hasText }), shown(phone, 'article'))

/** The newest button of this name. */
export async function press(phone: Phone, name: string): Promise<void> {
  await phone.look()
  await phone.page.getByRole('button', { name, exact: true }).locator('visible=true').last().click()
}
/** The newest of the questions that are open. */
export async function confirm(phone: Phone): Promise<void> {
  await shown(phone, '[role=dialog]').getByRole('button', { name: '确定' }).last().click()
  await phone.page.waitForTimeout(glance)
}

export async function photographPaper(phone: Phone): Promise<void> {
  const dialog = shown(phone, '[role=dialog]').last()
  const shutter = dialog.getByRole('button', { name: '拍照' })
  await phone.choose(() => shutter.click(), 'paper.jpg', 'image/jpeg', 'paper')
  await dialog.locator('.tile').first().waitFor()
}

/** On a page that opens: one row or several, then back. */
export async function choose(phone: Phone, ...names: string[]): Promise<void> {
  for (const name of names) await shown(phone, '.pick-row').filter({ hasText: name }).first().click()
  await inFooter(phone).getByRole('button', { name: '确定' }).click()
  await phone.page.waitForTimeout(glance)
}

/** What an outside team is, on its form. Inside a company's registration nobody asks whose it is. */
export async function describeTeam(phone: Phone, leader: string, company?: string): Promise<void> {
  await pick(phone, '外包性质', '外包')
  await phone.page.getByRole('button', { name: '配电' }).locator('visible=true').click()
  await openRow(phone, '业主单位')
  await phone.page.getByRole('button', { name: '展开云溪供电公司' }).click()
  await phone.page.getByRole('dialog').getByRole('button', { name: '配电运检部', exact: true }).click()
  if (company) {
    await openRow(phone, '所属承包商')
    await choose(phone, company)
  }
  await openRow(phone, '队伍负责人')
  await choose(phone, leader)
  await photograph(phone, '队伍基础信息', 1)
}

/** In the form that is open. */
export async function writeContract(phone: Phone): Promise<void> {
  await openRow(phone, '开始时间')
  await confirm(phone)
  await openRow(phone, '结束时间')
  await turnWheel(phone, 0)
  await confirm(phone)
  await photographPaper(phone)
  await confirm(phone)
}

/** Its contract, and who works in it. */
export async function equipTeam(phone: Phone, ...people: string[]): Promise<void> {
  await phone.tap('新增合同')
  await writeContract(phone)
  await phone.tap('添加人员')
  await phone.at('pages/comm/addPersonnel')
  await choose(phone, ...people)
}

/** The day of a row: another one than it offers by turning the wheels. */
export async function chooseDay(phone: Phone, row: string, day?: string): Promise<void> {
  await openRow(phone, row)
  const wheels = phone.page.locator('.van-picker-column').locator('visible=true')
  for (const [at, part] of day?.split('-').entries() ?? [])
    await wheels.nth(at).locator('li', { hasText: part }).first().dispatchEvent('click')
  await confirm(phone)
}

/** The next time in a wheel of the open date picker: 3 the hour, 4 the minute. */
export async function turnWheel({ page }: Phone, column: number): Promise<void> {
  const wheel = page.locator('.van-picker-column').locator('visible=true').nth(column)
  await wheel.locator('.van-picker-column__item--selected + li').click()
  await page.waitForTimeout(400)
}

/** Nine in the morning of tomorrow, and so many minutes later: an hour before or after is the same day. */
export async function setClock(minutes = 0, more: Record<string, unknown> = {}): Promise<void> {
  const nine = new Date()
  nine.setHours(33, minutes, 0, 0)
  await switchSandbox({ clockAhead: nine.getTime() - Date.now(), ...more })
}

/** Noon of today: whatever follows is the same day. */
export const noon = new Date().setUTCHours(4, 0, 0, 0)
export const setNoon = (): Promise<void> => switchSandbox({ reset: true, clockAhead: noon - Date.now() })

/** A new plan of one hour, as far as every plan needs it. */
export async function beginPlan(phone: Phone, place: string, content: string): Promise<void> {
  await phone.tap('工作台')
  await phone.tap('作业计划编制')
  await openRow(phone, '计划结束时间')
  await turnWheel(phone, 3)
  await phone.tap('确定')
  await type(phone, '请输入作业地点', place)
  await type(phone, '请输入作业内容', content)
  await pick(phone, '负责人', '周明远')
}

/** Does something with a plan of the list that is open. */
export async function changePlan(phone: Phone, content: string, action: string): Promise<void> {
  await phone.tap(content)
  await phone.at('pages/quorlin/daily/dailyDetails')
  await phone.tap('作业操作')
  await phone.page.waitForTimeout(glance)
  await phone.tap(action)
}

export async function addMember(phone: Phone): Promise<void> {
  await phone.tap('添加成员')
  const dialog = phone.page.getByRole('dialog')
  await dialog.getByRole('checkbox', { name: '林小川' }).click()
  await dialog.getByRole('button', { name: '确定' }).click()
  await phone.page.waitForTimeout(glance)
}

/** Somebody is chosen to inspect a day's work; it is not sent yet. */
export async function chooseInspector(phone: Phone, site: string, name: string): Promise<void> {
  await fromMenu(phone, '检查计划编制', 'pages/quorlin/control/inspectionDayControl')
  await card(phone, site).getByRole('button', { name: '添加检查计划' }).click()
  await phone.at('pages/quorlin/control/addPerson')
  await phone.tap('到岗到位')
  await phone.tap('新增')
  await phone.page.waitForTimeout(glance)
  await inDialog(phone).getByRole('button', { name: '查询' }).click()
  await inDialog(phone).getByRole('checkbox', { name }).click()
  await inDialog(phone).getByRole('button', { name: /确定/ }).click()
  await phone.page.waitForTimeout(glance)
}

/** The supervisor's inspection of work that is under way. */
export async function openAssignment(phone: Phone): Promise<void> {
  await phone.tap('待办')
  const card = phone.page.locator('article', { hasText: '河口村 1 号台区' })
  await card.getByRole('button', { name: '执行' }).click()
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await phone.sees('示例省')
}

/** Finds 林小川 at fault on the visit that is being recorded. */
export async function writeViolation(phone: Phone, clause: string, remark: string): Promise<void> {
  await phone.tap('添加')
  await phone.at('pages/quorlin/onDuty/addDutyQuestion')
  await phone.tap('选择')
  await phone.tap(clause)
  await phone.tap('确定')
  await phone.sees('重新选择')
  await type(phone, '请输入违章具体情况', remark)
  await pick(phone, '违章人员', '林小川')
  await photograph(phone, '现场采集', 2)
}

export async function addViolation(phone: Phone, clause: string, remark: string): Promise<void> {
  await writeViolation(phone, clause, remark)
  // The second tap is not for the button that lies below: it would submit the inspection.
  await phone.page.getByRole('button', { name: '保存', exact: true }).dblclick()
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
}

/** The app offers the offline page. */
export async function loseNetwork(phone: Phone): Promise<void> {
  await phone.offline()
  await phone.sees('是否切换到离线状态')
}

/** What no menu leads to, or what is reached quicker by its path. */
export async function openWithoutMenu(phone: Phone, address: string): Promise<void> {
  await phone.page.waitForFunction(() => window.openInstead)
  await phone.page.evaluate(to => window.openInstead!(to), address)
  await phone.at(address.split('?')[0]!)
}

/** Two hasty taps on the way back would count as one. */
export async function goBack({ page }: Phone): Promise<void> {
  await page.waitForTimeout(glance)
  await page.goBack()
  await page.waitForTimeout(glance)
}

/** Reads what a dialog says, and confirms it. */
export async function accept(phone: Phone, text: string): Promise<void> {
  const dialog = phone.page.getByRole('alertdialog').filter({ hasText: text })
  await dialog.waitFor()
  await phone.page.waitForTimeout(glance)
  await dialog.locator('.yes').click()
}
