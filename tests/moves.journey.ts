/*
 * Changes people's teams while their app is in use or closed, and checks that menus, tools and
 * refused work follow without a new sign-in. `movePeople` alters the server's side; the app learns
 * of it by a refresh, by opening a page or by starting again.
 */
import { expect, it } from 'vitest'
import { startOffline } from './daySteps'
import { movePeople, switchSandbox, useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { openWithoutMenu, press, shown, signedIn } from './steps'

useSandbox()

it('a leader who goes to a team has its menus and tools without signing in again', async () => {
  const phone = await signedIn('leader', undefined, new InstalledPhone())
  const openTools = () => openWithoutMenu(phone, 'pages/into/wareInfo/equip-bind')
  await openTools()
  await phone.sees('配电运检部')
  phone.handset.back()
  await phone.at('pages/comm/home')
  await phone.sees('作业统计')
  await phone.tap('工作台')
  await phone.sees('队伍查询')

  await movePeople({ leader: 'worker3' })
  await phone.tap('首页')
  // Nobody waits there for the answer.
  let answer!: () => void
  const left = new Promise<void>(resolve => (answer = resolve))
  // Holds the answer about the user until `answer` is called, so the old menu can be seen first.
  // Afterwards the promise stays resolved and later requests pass straight through.
  await phone.page.route(/getLoginUser/, route => left.then(() => route.fallback()))
  await press(phone, '刷新')
  await phone.tap('工作台')
  await phone.sees('队伍查询')
  answer()
  // Nothing is tapped between the answer and this check: the open page has to change by itself.
  await expect.poll(() => shown(phone, 'text=队伍查询').count()).toBe(0)
  await phone.sees('班组管控')
  await phone.tap('首页')
  await expect.poll(() => shown(phone, 'text=作业统计').count()).toBe(0)
  await openTools()
  await phone.sees('配电二班')
})

it('who belongs to no team any more sees what the server has refused, and works on once there is one', async () => {
  const phone = await signedIn('director', undefined, new InstalledPhone())
  await startOffline(phone)
  // The start made offline must outlive the app. The move and the refusal are set up before the
  // network returns, so the waiting request meets them as soon as it is sent.
  await phone.kill()
  await movePeople({ director: 'newcomer' })
  await switchSandbox({ fail: { path: '/state/_start', status: 403, message: '没有权限' } })
  phone.handset.setNetwork(true)
  await phone.start()
  await phone.at('pages/comm/meZQ')
  await phone.tap('1 条被退回')
  await phone.sees('没有权限')

  await movePeople({ director: 'member' })
  phone.handset.back()
  await phone.at('pages/comm/home')
})
