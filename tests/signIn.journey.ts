import { expect, it } from 'vitest'
import { firstLoad } from '../scripts/firstLoad'
import { glance, newPhone, state, switchSandbox, useSandbox } from './harness'
import { openWithoutMenu, signedIn, startAgain, type } from './steps'

useSandbox()

it.each([
  ['director', 'pages/comm/home'],
  ['member', 'pages/comm/home'],
  ['supervisor', 'pages/comm/home'],
  ['leader', 'pages/comm/home'],
  ['auditor', 'pages/comm/home'],
  ['outside', 'pages/comm/home'],
  ['newcomer', 'pages/comm/meZQ'],
])('%s signs in and lands on %s, also after a restart', async (account, landing) => {
  const phone = await newPhone()
  await phone.signIn(account)
  await phone.at(landing)
  await phone.restart()
  await phone.at(landing)
})

it('loads less than 150 KB of scripts for the first screen', async () => {
  const phone = await newPhone()
  await phone.at('pages/comm/login')
  const size = await firstLoad(phone.page)
  expect(size).toBeGreaterThan(50)
  expect(size).toBeLessThan(150)
})

it('tells a wrong password, and the right one still works after it', async () => {
  const phone = await newPhone()
  await phone.signIn('director', 'wrong')
  await phone.sees('账号或者密码错误')
  await phone.at('pages/comm/login')
  await phone.signIn('director')
  await phone.at('pages/comm/home')
  expect(await phone.page.getByText('账号或者密码错误').count()).toBe(0)
})

it('tries a password that was changed elsewhere at one start only, and keeps it for work without a network', async () => {
  const phone = await signedIn('director')
  await switchSandbox({ fail: { path: '/oauth/token', status: 400, message: 'Bad credentials' } })
  await phone.restart()
  await phone.sees('账号或者密码错误')
  let tries = 0
  phone.page.context().on('request', request => void (tries += Number(/oauth\/token/.test(request.url()))))
  await startAgain(phone, 'pages/comm/login')
  await phone.settled()
  expect(tries).toBe(0)
  await phone.offline()
  await phone.page.reload()
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
})

it('blames no missing network for an answer that was lost', async () => {
  const phone = await newPhone()
  await phone.page.route('**/oauth/token*', route => route.abort(), { times: 1 })
  await phone.signIn('director')
  await phone.sees('请求失败')
  await phone.page.waitForTimeout(glance)
  expect(await phone.page.getByText('需要连接网络').count()).toBe(0)
  await phone.signIn('director')
  await phone.at('pages/comm/home')
})

it('starts without a network, for the person who last signed in only', async () => {
  const phone = await newPhone()
  await phone.signIn('director')
  await phone.at('pages/comm/home')
  await phone.offline()
  await phone.page.reload()
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
})

it('opens in one tab at a time', async () => {
  const phone = await newPhone()
  await phone.at('pages/comm/login')
  const first = phone.page
  phone.page = await first.context().newPage()
  await phone.page.goto(first.url())
  await phone.sees('应用已在另一个标签页打开')
  await first.close()
  await phone.at('pages/comm/login')
})

it('tells a first user that signing in needs a network', async () => {
  const phone = await newPhone()
  await phone.at('pages/comm/login')
  await phone.offline()
  await phone.signIn('director')
  await phone.sees('首次登录或更换账号需要连接网络')
})

it('shows why it cannot go on when the permissions do not come', async () => {
  const phone = await newPhone()
  await switchSandbox({ fail: { path: '/quv-app/2.0/appmenu' } })
  await phone.signIn('director')
  await phone.sees('用户权限获取失败，请重新登录')
  expect(await phone.page.getByPlaceholder('请输入账号').inputValue()).toBe('director')
})

it('renews an expired token once for all who met it, and everything is answered', async () => {
  const phone = await newPhone()
  await phone.signIn('director')
  await phone.at('pages/comm/home')
  await phone.settled()
  await switchSandbox({ expireTokens: true })
  const answers: string[] = []
  phone.page.on('response', reply => answers.push(`${reply.status()} ${new URL(reply.url()).pathname}`))
  await phone.page.getByRole('button', { name: '刷新' }).click()
  const met = () => answers.filter(answer => answer.startsWith('401'))
  await expect.poll(() => met().length).toBeGreaterThan(2)
  await expect
    .poll(() => met().filter(answer => !answers.includes(answer.replace('401', '200'))), { timeout: 10_000 })
    .toEqual([])
  expect(answers.filter(answer => answer.endsWith('/oauth/token'))).toHaveLength(1)
})

it.each([
  ['a tool', 'pages/into/wmq/applianceDetail/applianceDetail?applianceId=013000000000001', '可使用'],
  ['cabinet doors', 'pages/quorlin/smartLock/gmList', '云溪变高压室'],
  ['lessons', 'other/warningEducation/pages/safety/safety', '未验电装设接地线触电事故'],
])('shows %s though the token has expired', async (_, path, text) => {
  const phone = await signedIn('director')
  await phone.settled()
  await switchSandbox({ expireTokens: true })
  await openWithoutMenu(phone, path)
  await phone.sees(text)
})

it('orders tools once though the token has expired', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, 'pages/into/wmq/spareRequirements/create/create?type=1')
  await type(phone, '请输入需求描述', '绝缘手套')
  await phone.settled()
  await switchSandbox({ expireTokens: true })
  await phone.tap('创建需求单')
  await phone.sees('创建成功')
  const orders = await state<{ needNote?: string }[]>('needs')
  expect(orders.filter(({ needNote }) => needNote === '绝缘手套')).toHaveLength(1)
})
