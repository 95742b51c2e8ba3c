/*
 * Describes deeds about people, such as joining a team, inspecting a day or wearing a helmet, and
 * hands them to doneOnce. Each deed counts its result in the sandbox, mostly by name, so that a
 * person entered twice is noticed. The three tests at the end deal with applications to a team:
 * two of them cut the network with cutAt just after the request has arrived, mend it and try again
 * with a changed choice, while the other lets a second phone apply first.
 */
import { expect, it } from 'vitest'
import { openTeam } from './companySteps'
import { chooseTeam } from './daySteps'
import { glance, state, switchSandbox, useSandbox, type Phone } from './harness'
import { countCommands, doneOnce } from './once'
import {
  accept,
  card,
  choose,
  chooseInspector,
  inDialog,
  inFooter,
  openWithoutMenu,
  press,
  scan,
  signedIn,
} from './steps'

useSandbox()

const countAdmissions = countCommands('OUT_WORKER_PERMIT')
interface Day {
  id: string
  directorName: string
  workers: { personName: string }[]
}
interface Fieldwork {
  days: Day[]
  inspections: { inspectors: { personName: string }[] }[]
}
/**
 * Counts inspections and not inspectors: one that lists the same name twice still counts once.
 */
const countInspections = (by: string) => async () =>
  (await state<Fieldwork>('fieldwork')).inspections.filter(({ inspectors }) =>
    inspectors.some(({ personName }) => personName === by),
  ).length
/** No ticket belongs to this plan. */
const ticketless = 'A1000000000000000000000000000008'
const site = '河口村 1 号台区'

doneOnce([
  {
    name: 'somebody comes to a team at work',
    as: 'leader',
    async open(phone) {
      await openTeam(phone)
      await phone.tap('编辑')
      await phone.at('pages/comm/ranksEstablish')
      await phone.tap('添加人员')
      await phone.at('pages/comm/addPersonnel')
      await phone.page.locator('.pick-row', { hasText: '姚刚' }).click()
    },
    send: phone => inFooter(phone).getByRole('button', { name: '确定' }).click(),
    path: 'team_workers/_batch',
    says: '添加的人员已发起人员准入',
    count: countAdmissions,
  },
  {
    name: 'somebody asks to join a team',
    as: 'newcomer',
    home: 'pages/comm/meZQ',
    async open(phone) {
      await phone.tap('个人档案（队伍加入与变更）')
      await phone.tap('申请加入队伍')
      await phone.at('pages/comm/joinTeam')
      // He waits for this one already.
      await card(phone, '恒立电力施工一队').click()
      // The click on the first team only brings this message and opens no choice of jobs, so the
      // deed goes on with another team.
      await phone.sees('已申请加入该队伍')
      await card(phone, '宏远').first().click()
      await phone.tap('暂无职务（角色）')
      await phone.sees('准入审核通过后生效')
      await phone.page.waitForTimeout(glance)
    },
    send: phone => phone.tap('确定'),
    path: 'team_workers/_batch',
    says: '操作成功',
    count: countAdmissions,
  },
  {
    name: 'somebody is to inspect a day',
    as: 'supervisor',
    open: phone => chooseInspector(phone, site, '程审之'),
    send: phone => press(phone, '确定'),
    path: 'planId/inspections',
    says: '操作成功',
    count: countInspections('程审之'),
  },
  {
    name: 'an inspection is handed on',
    as: 'supervisor',
    async open(phone) {
      await phone.tap('待办')
      await card(phone, site).getByRole('button', { name: '委托' }).click()
      await phone.at('pages/quorlin/control/entrust')
      await phone.tap('替换')
      // Picks the first person who is not 沈安. The inspection passes from 沈安 to somebody else, so
      // the count by that name falls by one, which is why the deed expects -1.
      await inDialog(phone).getByRole('radio').filter({ hasNotText: '沈安' }).first().click()
      await phone.page.waitForTimeout(glance)
    },
    send: phone => press(phone, '确定'),
    path: 'planId/inspections',
    says: '操作成功',
    count: countInspections('沈安'),
    more: -1,
  },
  ...['POST /quv-pla/plans/planId/workers', '_director'].map(path => ({
    name: `a plan at work gets another team: ${path}`,
    as: 'director',
    open: (phone: Phone) => chooseTeam(phone, '低压接户线消缺', '何平', '周明远'),
    send: (phone: Phone) => press(phone, '提交'),
    path,
    says: '人员调整更新成功',
    // Director and worker must both be right on the same day. If only the request for the director
    // had arrived, 何平 would stand there without 周明远 and the day would not count, so a change that
    // is half done is not taken for a finished one.
    count: async () =>
      (await state<Fieldwork>('fieldwork')).days.filter(
        ({ directorName, workers }) =>
          directorName === '何平' && workers.some(({ personName }) => personName === '周明远'),
      ).length,
  })),
  {
    name: 'a helmet is worn for a day',
    as: 'director',
    async open(phone) {
      const { days } = await state<Fieldwork>('fieldwork')
      // The plan is looked up by its director because its id is not fixed here. The sandbox must
      // have such a day, otherwise taking the id apart fails at once.
      const { id } = days.find(({ directorName }) => directorName === '周明远')!
      await openWithoutMenu(phone, `pages/quorlin/daily/digitalTerminal?planId=${id}`)
      // The button is searched in the row of 周明远, since its label alone does not tell whose helmet
      // is meant.
      const scanFor = () =>
        phone.page.getByRole('row', { name: '周明远' }).getByRole('button', { name: '扫码' }).click()
      await scan(phone, scanFor, JSON.stringify({ devType: 'helmet', devCode: '86130000001111' }))
      // The page shows the end of the scanned code: 86130000001111 ends in 001111. Seeing it
      // proves that the scan was taken in before the form is sent.
      await phone.sees('001111')
    },
    send: phone => press(phone, '提交'),
    path: 'send/helmet_bind',
    says: '绑定成功',
    // Looks through the helmets of all sites, so the same code bound twice counts as 2, be it on
    // one site or on two. No sites at all give 0.
    count: async () =>
      Object.values(
        (await state<Record<string, { helmets: { devCode: string }[] }> | null>('sites')) ?? {},
      ).flatMap(({ helmets }) => helmets.filter(({ devCode }) => devCode === '86130000001111')).length,
  },
  {
    name: 'a terminal hears of a break',
    as: 'director',
    async open(phone) {
      await card(phone, '低压接户线消缺').getByText('继续作业', { exact: true }).click()
      await phone.at('pages/quorlin/daily/workFlow_zq')
      await phone.tap('知道了')
      await phone.page.waitForTimeout(glance)
    },
    send: phone => press(phone, '暂停'),
    path: 'send/margin',
    says: '暂停成功',
    count: async () =>
      Object.values((await state<Record<string, { state: string }> | null>('sites')) ?? {}).filter(
        site => site.state === 'workPause',
      ).length,
  },
  {
    name: 'a ticket comes to a plan',
    as: 'director',
    async open(phone) {
      await openWithoutMenu(phone, `pages/quorlin/daily/ticketRelation?planId=${ticketless}`)
      await phone.page.locator('.pick-row').locator('visible=true').first().click()
    },
    send: phone => press(phone, '确定'),
    path: 'planId/tickets',
    says: '绑定成功',
    // Counts tickets and not plans, so a second ticket bound to the same plan would show.
    count: async () =>
      (await state<{ planId?: string }[]>('tickets')).filter(({ planId }) => planId === ticketless).length,
  },
])

/** The next request to this path arrives; then nothing comes back until the network is there again. */
async function cutAt({ page }: Phone, path: string): Promise<() => Promise<void>> {
  // Tells the time before the cut from the time after it. It belongs to this one call, so two
  // phones could be cut independently.
  let isCut = false
  await page.route(/quv-/, async route => {
    // Until the cut, requests to other paths pass untouched.
    if (!isCut && !route.request().url().includes(path)) return route.continue()
    // The request really reaches the server here, but its answer is thrown away and the page sees
    // a failure. Later requests skip this step and are aborted without being sent, so the app
    // cannot ask whether the first one arrived.
    if (!isCut) await route.fetch()
    isCut = true
    return route.abort()
  })
  // Takes the route away again; without this call the network stays cut for the page. The pattern
  // must be the same as the one given to route.
  return () => page.unroute(/quv-/)
}

it('whoever chooses another job after a lost answer asks to join once', async () => {
  const phone = await signedIn('newcomer', 'pages/comm/meZQ')
  await phone.tap('个人档案（队伍加入与变更）')
  await phone.tap('申请加入队伍')
  await phone.at('pages/comm/joinTeam')
  await card(phone, '宏远').first().click()
  await phone.tap('暂无职务（角色）')
  const before = await countAdmissions()
  // The cut is laid before the confirmation, since it has to be in place when the application goes
  // out.
  const mend = await cutAt(phone, 'team_workers/_batch')
  await accept(phone, '准入审核通过后生效')
  await phone.sees('请求失败')
  await mend()
  // Choosing the third job makes the second application differ from the one that has arrived, so
  // the app cannot simply send the same thing again.
  await inDialog(phone).getByRole('radio').nth(2).click()
  await accept(phone, '准入审核通过后生效')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.at('pages/comm/userInfo')
  expect((await countAdmissions()) - before).toBe(1)
})

it('whoever asks to join with a job, and is refused, is asked about an application without one', async () => {
  const [phone, other] = [
    await signedIn('newcomer', 'pages/comm/meZQ'),
    await signedIn('newcomer', 'pages/comm/meZQ'),
  ]
  // Both phones reach the choice of a job before either applies. If the other had applied first,
  // this phone might have been stopped at the card already.
  for (const each of [phone, other]) {
    await each.tap('个人档案（队伍加入与变更）')
    await each.tap('申请加入队伍')
    await each.at('pages/comm/joinTeam')
    await card(each, '宏远').first().click()
    await each.sees('暂无职务（角色）')
  }
  await other.tap('暂无职务（角色）')
  await accept(other, '准入审核通过后生效')
  await other.sees('操作成功')
  await switchSandbox({ fail: { path: 'team_workers/_batch', message: '暂不受理' } })
  // This phone asks for a job, while the application that exists has none. The request itself is
  // refused, so the app finds only the other application and has to ask whose it is.
  await inDialog(phone).getByRole('radio').nth(2).click()
  await accept(phone, '准入审核通过后生效')
  await phone.sees('是刚才提交的吗')
  // The answer is no, so the refusal must be shown as it came, and the other application must not
  // be reported as a success.
  await phone.tap('不是')
  await phone.sees('暂不受理')
  expect(await phone.page.getByText('操作成功').locator('visible=true').count()).toBe(0)
})

it('whoever was added to a team by a lost answer is not added again with the next', async () => {
  const phone = await signedIn('leader')
  await openTeam(phone)
  await phone.tap('编辑')
  await phone.tap('添加人员')
  await phone.at('pages/comm/addPersonnel')
  const before = await countAdmissions()
  const mend = await cutAt(phone, 'team_workers/_batch')
  await choose(phone, '姚刚')
  await phone.sees('请求失败')
  await mend()
  await phone.tap('添加人员')
  await phone.at('pages/comm/addPersonnel')
  // The person from the lost answer is still ticked, so the next choice goes out with 姚刚 and 丁磊
  // both marked.
  await phone.page.getByRole('checkbox', { name: '姚刚', checked: true }).waitFor()
  await choose(phone, '丁磊')
  await phone.sees('添加的人员已发起人员准入')
  // One application for each of the two people. A difference of 3 would mean that 姚刚 was applied
  // for again.
  expect((await countAdmissions()) - before).toBe(2)
})
