import { expect, it } from 'vitest'
import { movePeople, newPhone, switchSandbox, useSandbox, type Phone } from './harness'
import { press, startAgain } from './steps'

useSandbox()

const smsCode = '246810'
// As long as the sign-in can carry.
const longPassword = 'Xin#2470'.padEnd(39, 'mima')

async function fill({ page }: Phone, values: Record<string, string>): Promise<void> {
  for (const [label, value] of Object.entries(values))
    await page.getByLabel(label, { exact: true }).locator('visible=true').fill(value)
}

async function scanCard(phone: Phone, owner = 'somebody'): Promise<void> {
  await press(phone, '扫描')
  await phone.choose(() => press(phone, '从相册选择'), `${owner}.jpg`, 'image/jpeg', 'card')
  const number = phone.page.getByLabel('身份证').locator('visible=true')
  await expect.poll(() => number.inputValue()).toHaveLength(18)
}

async function openMe(phone: Phone, account = 'director'): Promise<void> {
  await phone.signIn(account)
  await phone.at('pages/comm/home')
  await phone.tap('我的')
  await phone.at('pages/comm/me')
}

it.each(['comes', 'loseAnswer'])(
  'an outside person registers and signs in; the answer: %s',
  async trouble => {
    const phone = await newPhone()
    await phone.tap('用户注册')
    await press(phone, '同意')
    await fill(phone, { 手机号: '13812345678', 密码: longPassword, 确认密码: longPassword })
    await press(phone, '注册')
    await phone.sees('姓名不能为空')
    await scanCard(phone)
    await press(phone, '获取验证码')
    await phone.sees('发送成功')
    await fill(phone, { 短信验证码: '000000' })
    await press(phone, '注册')
    await phone.sees('短信验证码错误')
    await fill(phone, { 短信验证码: smsCode })
    // Only a number that has an account can have been sent before.
    expect(await phone.page.getByText('若刚才已提交过').count()).toBe(0)
    await switchSandbox({ [trouble]: { path: 'user_out_persons', times: 1 } })
    await press(phone, '注册')
    await phone.sees('注册成功')
    await phone.at('pages/comm/login')
    expect(await phone.page.getByPlaceholder('请输入账号').inputValue()).toBe('13812345678')
    await phone.signIn('13812345678', longPassword)
    await phone.at('pages/comm/meZQ')
    await phone.sees('吴新')
  },
)

async function askNewPassword(phone: Phone, number: string): Promise<void> {
  const picture = phone.page.getByAltText('图形验证码')
  const text = /([A-Z\d]{4})<\/text>/.exec(decodeURIComponent((await picture.getAttribute('src')) ?? ''))![1]!
  await fill(phone, { 手机号: number, 新密码: longPassword, 确认密码: longPassword, 图形验证码: text })
  await press(phone, '获取验证码')
  await phone.sees('验证码已发送')
}

it.each(['comes', 'loseAnswer'])(
  'who forgot the password gets back in with a new one; the answer: %s',
  async trouble => {
    const phone = await newPhone()
    await phone.tap('找回密码')
    await askNewPassword(phone, '13900000001')
    // The phone ends the app while one looks up the code.
    await startAgain(phone, 'pages/comm/login')
    await phone.tap('找回密码')
    await fill(phone, { 新密码: longPassword, 确认密码: longPassword, 短信验证码: smsCode })
    await switchSandbox({ [trouble]: { path: 'password/init/_web', times: 1 } })
    await press(phone, '重置')
    await phone.sees('密码重置成功')
    await press(phone, '确定')
    await phone.at('pages/comm/login')
    await phone.signIn('director', longPassword)
    await phone.at('pages/comm/home')
  },
)

it.each([
  ['his own', '13900000001', '密码重置成功'],
  ["a colleague's", '13900000002', '密码重置成功'],
  ["a colleague's, without an answer,", '13900000002', '请求失败'],
])('who sets %s password anew stays signed in', async (_, number, told) => {
  const phone = await newPhone()
  await openMe(phone)
  await phone.tap('修改密码')
  await phone.tap('忘记密码')
  await askNewPassword(phone, number)
  await fill(phone, { 短信验证码: smsCode })
  if (told === '请求失败') await switchSandbox({ loseAnswer: { path: 'password/init/_web', times: 1 } })
  await press(phone, '重置')
  await phone.sees(told)
  if (told !== '请求失败') await press(phone, '确定')
  await phone.settled()
  await phone.restart()
  await phone.at('pages/comm/home')
  await phone.sees('欢迎, 周明远')
})

it('a retired outside person proves who they are, also after a restart in between', async () => {
  const phone = await newPhone()
  await phone.signIn('retired')
  await phone.at('pages/comm/loginCheckOutPerson')
  await phone.restart()
  await phone.at('pages/comm/loginCheckOutPerson')
  await phone.page.goBack()
  await phone.signIn('retired')
  await phone.at('pages/comm/loginCheckOutPerson')
  await scanCard(phone, 'retired')
  await fill(phone, { 手机号: '13900000013' })
  await press(phone, '获取验证码')
  await fill(phone, { 短信验证码: '000000' })
  await press(phone, '认证')
  await phone.sees('短信验证码错误')
  await fill(phone, { 短信验证码: smsCode })
  await switchSandbox({ loseAnswer: { path: 'valid/retired/info', times: 1 } })
  await press(phone, '认证')
  await phone.at('pages/comm/meZQ')
})

it.each(['comes', 'loseAnswer'])('binds another number, to sign in with; the answer: %s', async trouble => {
  const phone = await newPhone()
  await openMe(phone, '13900000001')
  await phone.tap('修改绑定信息')
  await fill(phone, { 手机号: '13812345678' })
  await scanCard(phone, 'director')
  await press(phone, '获取验证码')
  await fill(phone, { 短信验证码: smsCode })
  await switchSandbox({ [trouble]: { path: 'phone_id_number', times: 1 } })
  await press(phone, '确认')
  await phone.sees('修改成功')
  await phone.at('pages/comm/me')
  // The number that he signed in with is his no more.
  await phone.restart()
  await phone.at('pages/comm/home')
  const other = await newPhone()
  await other.signIn('13812345678')
  await other.at('pages/comm/home')
})

it.each(['comes', 'is lost', 'is a refusal'])(
  'a changed password signs in at the next start; its first answer %s',
  async answer => {
    const phone = await newPhone()
    await openMe(phone)
    await phone.tap('修改密码')
    await fill(phone, { 旧密码: 'Anquan#2469', 新密码: longPassword, 确认密码: `${longPassword}x` })
    await press(phone, '确认')
    await phone.sees('两次输入的密码不一致')
    await fill(phone, { 确认密码: longPassword })
    if (answer === 'is lost') await phone.page.route('**/oauth/token*', route => route.abort())
    if (answer === 'is a refusal')
      await switchSandbox({ fail: { path: '/oauth/token', status: 503, times: 1 } })
    await press(phone, '确认')
    await phone.at('pages/comm/me')
    await phone.settled()
    expect(await phone.page.getByText('登录已失效').count()).toBe(0)
    await phone.restart()
    await phone.at('pages/comm/home')
  },
)

it.each(['loseAnswer', 'twice'])('a password is changed once (%s)', async trouble => {
  const phone = await newPhone()
  await openMe(phone)
  await phone.tap('修改密码')
  await fill(phone, { 旧密码: 'Anquan#2469', 新密码: longPassword, 确认密码: longPassword })
  await switchSandbox({ [trouble]: { path: '/user/password', times: 1 } })
  await press(phone, '确认')
  await phone.sees('修改成功')
  await phone.at('pages/comm/me')
})

it('looks at the work of another organisation and comes back to the own one', async () => {
  const phone = await newPhone()
  await openMe(phone)
  await phone.sees('当前单位视角：云溪供电公司')
  await phone.tap('组织切换')
  await phone.page.getByRole('button', { name: '展开青岚供电公司' }).click()
  await phone.tap('青岚供电公司')
  await phone.tap('保存')
  await phone.at('pages/comm/me')
  await phone.sees('当前单位视角：青岚供电公司')
  await movePeople({ director: 'worker3' })
  await press(phone, '恢复')
  await press(phone, '确定')
  await phone.sees('当前单位视角：云溪供电公司')
  // He went to another team meanwhile.
  await phone.sees('配电二班')
})

it('a number that has an account already is not registered again, and nobody tries its password', async () => {
  const phone = await newPhone()
  await phone.tap('用户注册')
  await press(phone, '同意')
  await fill(phone, { 手机号: '13900000001', 密码: longPassword, 确认密码: longPassword })
  await scanCard(phone)
  await fill(phone, { 短信验证码: smsCode })
  let signIns = 0
  phone.page.on('request', request => void (signIns += Number(/oauth\/token/.test(request.url()))))
  await press(phone, '注册')
  await phone.sees('该手机号已注册\n若刚才已提交过，请直接登录')
  await phone.at('pages/comm/regist')
  expect(signIns).toBe(0)
})

it('registers on a phone that ends the app while one looks up the code', async () => {
  const phone = await newPhone()
  const begin = async () => {
    await phone.tap('用户注册')
    await press(phone, '同意')
  }
  await begin()
  await fill(phone, { 手机号: '13812345678', 密码: longPassword })
  await scanCard(phone)
  await startAgain(phone, 'pages/comm/login')
  await begin()
  const value = (label: string) => phone.page.getByLabel(label, { exact: true }).inputValue()
  expect(await Promise.all(['手机号', '姓名', '密码'].map(value))).toEqual(['13812345678', '吴新', ''])
  await fill(phone, { 密码: longPassword, 确认密码: longPassword, 短信验证码: smsCode })
  await press(phone, '注册')
  await phone.sees('注册成功')
  await phone.at('pages/comm/login')
  await begin()
  expect(await value('手机号')).toBe('')
})

it('who finds on a phone what somebody else typed to register takes it away', async () => {
  const phone = await newPhone()
  const begin = async () => {
    await phone.tap('用户注册')
    await press(phone, '同意')
  }
  await begin()
  await press(phone, '扫描')
  await phone.choose(() => press(phone, '从相册选择'), 'blurred.jpg', 'image/jpeg', 'card')
  await phone.sees('身份证模糊')
  await scanCard(phone)
  await startAgain(phone, 'pages/comm/login')
  await begin()
  await phone.sees('已恢复上次未提交的内容')
  await phone.tap('清空')
  await startAgain(phone, 'pages/comm/login')
  await begin()
  expect(await phone.page.getByLabel('身份证').inputValue()).toBe('')
})

it('reads in the error log what failed', async () => {
  const phone = await newPhone()
  await phone.signIn('director', 'wrong')
  await phone.sees('账号或者密码错误')
  await openMe(phone)
  await phone.tap('错误信息查看')
  await phone.sees('Bad credentials')
})

it('who signs out of a shared phone is not signed in by the next start', async () => {
  const phone = await newPhone()
  await openMe(phone, 'director@@')
  await phone.tap('退出登录')
  await phone.at('pages/comm/login')
  await phone.restart()
  await phone.at('pages/comm/login')
  expect(await phone.page.getByPlaceholder('请输入账号').inputValue()).toBe('director')
})

it('who signs out without a network reads first that he will need one', async () => {
  const phone = await newPhone()
  await openMe(phone, 'director@@')
  await phone.offline()
  await phone.tap('退出登录')
  await phone.sees('当前无网络，退出后须联网才能重新登录，是否退出？')
  await press(phone, '取消')
  await phone.at('pages/comm/me')
})

it.each([
  ['1.0.2', true],
  ['1.0.9', false],
])('offers version %s; it can be put off: %s', async (versionCode, canWait) => {
  // With unread messages, which come one after the other with the offer.
  await switchSandbox({ reset: true, unread: true })
  const phone = await newPhone()
  await phone.signIn('director')
  await phone.at('pages/comm/home')
  const offer = { name: 'QUV', versionCode, versionUrl: '/sandbox/install/dpq', versionRemark: '更省电' }
  await phone.page.evaluate(
    body => fetch('/sandbox/version', { method: 'POST', body }).then(reply => reply.text()),
    JSON.stringify(offer),
  )
  await phone.restart()
  await phone.sees('更省电')
  expect(await phone.page.getByRole('button', { name: '下次再说' }).count()).toBe(canWait ? 1 : 0)
  await phone.at('pages/comm/home')
  await phone.settled()
  expect(await phone.page.getByRole('dialog').locator('visible=true').count()).toBe(1)
  if (!canWait) return
  await press(phone, '下次再说')
  await phone.closeMessages()
})
