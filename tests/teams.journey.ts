import { expect, it } from 'vitest'
import { openTeam } from './companySteps'
import { state, useSandbox } from './harness'
import {
  card,
  choose,
  describeTeam,
  equipTeam,
  inFooter,
  openWithoutMenu,
  press,
  signedIn,
  startAgain,
  type,
  writeContract,
} from './steps'

useSandbox()

interface Team {
  pool: string
  specialities: string[]
  groups: { name: string }[]
  contracts: { attachmentId: string }[]
}
const teams = () => state<Team[]>('outsideTeams')

it('who goes back right after saving a contract finds it with the team', async () => {
  const phone = await signedIn('leader')
  await openTeam(phone)
  await press(phone, '新增合同')
  await phone.at('pages/comm/contract')
  await writeContract(phone)
  await press(phone, '保存')
  await phone.sees('保存成功')
  await phone.page.goBack()
  await phone.page.getByRole('button', { name: /中标合同信息\s*2/ }).waitFor()
})

it(
  'a team is changed, and admitted again with a new group: it keeps its people and papers',
  { timeout: 120_000 },
  async () => {
    const leader = await signedIn('leader')
    const { page } = leader
    const papers = (await teams())[0]!.contracts.map(each => each.attachmentId)
    const save = async () => {
      await inFooter(leader).getByRole('button', { name: '保存' }).click()
      await leader.sees('保存成功')
      await leader.at('pages/comm/ranksDetail')
      // The back key does nothing under a mask.
      await page.getByText('加载中', { exact: true }).waitFor({ state: 'hidden' })
    }

    // Whoever reviews somebody reads about the team, too.
    await openTeam(leader)

    await leader.tap('编辑')
    await leader.at('pages/comm/ranksEstablish')
    await page.getByRole('button', { name: '输电' }).click()
    await save()
    expect((await teams())[0]!.specialities).toEqual(['03', '02'])

    await leader.tap('重新准入')
    await leader.at('pages/comm/ranksEstablish')
    await leader.tap('新增班组')
    await type(leader, '请输入班组名称', '试验班')
    await leader.tap('确认')
    await page.locator('.pick-row', { hasText: '试验班' }).locator('i').first().click()
    await page.locator('.pick-row', { hasText: '马大勇' }).locator('i').first().click()
    await leader.tap('设置班组')
    await page.locator('.pick-row', { hasText: '试验班' }).getByText('1 人').waitFor()
    await save()

    for (const route of ['personnelExamine', 'personnel']) {
      await page.goBack()
      await leader.at(`pages/quorlin/outsourcing/${route}`)
    }
    await page.goBack()
    await leader.tap('待办')
    const waiting = page.locator('article', { hasText: '外包队伍准入', hasNotText: '施工二队' })
    await waiting.getByRole('button', { name: '同意' }).click()
    await leader.tap('确认')
    await expect.poll(async () => (await teams()).length).toBe(4)
    const [former, , , fresh] = await teams()
    expect(former!.pool).toBe('RETIRED')
    expect(fresh!.groups.map(group => group.name)).toEqual(['杆塔班', '电缆班', '试验班'])
    expect(fresh!.contracts.map(each => each.attachmentId)).toEqual(papers)
  },
)

it(
  'a new team is put together, outlives the end of the app, and is admitted',
  { timeout: 120_000 },
  async () => {
    const clerk = await signedIn('leader')
    const open = () => openWithoutMenu(clerk, 'pages/comm/ranksQuery')

    await open()
    await describeTeam(clerk, '罗强', '宏远电力建设公司')

    await startAgain(clerk)
    await open()
    await equipTeam(clerk, '姚刚', '丁磊')
    await inFooter(clerk).getByRole('button', { name: '保存' }).click()
    await clerk.sees('保存成功')

    await clerk.tap('审核')
    const waiting = card(clerk, '罗强')
    await waiting.getByRole('button', { name: '同意' }).click()
    await clerk.tap('确认')
    await expect.poll(async () => (await teams()).length).toBe(4)
    expect((await teams()).at(-1)).toMatchObject({
      pool: 'WORKING',
      leaderName: '罗强',
      specialities: ['03'],
    })
  },
)

it('who waits to be admitted to a team is shown there, and not added a second time', async () => {
  const leader = await signedIn('leader')
  const { page } = leader
  const team = '恒立电力施工一队'
  const edit = async () => {
    await leader.tap('编辑')
    await leader.at('pages/comm/ranksEstablish')
  }
  const add = async (name: string) => {
    await leader.tap('添加人员')
    await leader.at('pages/comm/addPersonnel')
    await choose(leader, name)
    await leader.at('pages/comm/ranksEstablish')
  }
  const admissions = async () =>
    (await state<{ defineKey: string; command: Record<string, string> }[]>('workflow'))
      .filter(({ defineKey, command }) => defineKey === 'OUT_WORKER_PERMIT' && command.teamName === team)
      .map(({ command }) => command.personName)

  await leader.tap('工作台')
  await leader.tap('人员准入')
  await card(leader, '吴新').first().click()
  await page.getByRole('button', { name: team }).click()
  await leader.at('pages/comm/ranksDetail')
  await edit()
  await leader.sees('人员准入审核中：吴新')
  await add('姚刚')
  await leader.sees('添加的人员已发起人员准入')
  await page.goBack()
  await leader.at('pages/comm/ranksDetail')

  await edit()
  await leader.sees('人员准入审核中：姚刚、吴新')
  await add('丁磊')
  await leader.sees('丁磊')
  expect((await admissions()).filter(name => name !== '马大勇')).toEqual(['吴新', '姚刚', '丁磊'])

  await leader.tap('添加人员')
  await leader.at('pages/comm/addPersonnel')
  await choose(leader, '马大勇', '姚刚')
  await leader.sees('确定将马大勇移出队伍吗？移除立即生效。姚刚正在准入审核，不能移除')
})
