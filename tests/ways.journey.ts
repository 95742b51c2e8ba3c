import { expect, it } from 'vitest'
import { newPhone, useSandbox, type Phone } from './harness'

useSandbox()

/** Back as a user goes: by the arrow, until the tabs are there again. */
async function goHome({ page }: Phone): Promise<void> {
  const arrow = page.getByRole('button', { name: '返回' }).locator('visible=true')
  while (await arrow.count()) {
    await arrow.click()
    await page.waitForTimeout(400)
  }
  const home = page.getByText('首页', { exact: true }).locator('visible=true')
  if (await home.count()) await home.last().click()
}

type Way = [taps: string, path: string]
const tools = '工作台 > 使用管理'
const inStores = 'pages/into'
const wmq = `${inStores}/wmq`

/** Pages that once were reached by their path alone, and how somebody who needs them comes to them. */
const ways: Record<string, Way[]> = {
  director: [
    ['快捷操作 > 智能锁', 'pages/quorlin/smartLock/menu_lock'],
    ['快捷操作 > 安全警示教育', 'other/warningEducation/pages/safety/safety'],
    ['工器具', `${inStores}/wareInfo/appliances-delivery`],
    [`${tools} > 作业管理`, `${wmq}/workManage/workManage`],
    [`${tools} > 申领单`, `${wmq}/claimForm/claimForm`],
    [`${tools} > 待出库送检单`, `${wmq}/applianceStatistics/report3-7`],
    [`${tools} > 待入库送检单`, `${wmq}/applianceStatistics/report3-8`],
    [`${tools} > 首页`, `${inStores}/listMan/listMan`],
    [`${tools} > 试验监控`, `${inStores}/taskPaln/taskPaln`],
    [`${tools} > 安器具监控`, `${inStores}/aqjAllocate/aqjAllocate`],
    [`${tools} > 质量寿命监控`, `${inStores}/productAnalysis/newProduct`],
    [`${tools} > 库房管理 > 库房采集`, `${wmq}/stationManage/stationLbs`],
    [`${tools} > 库房管理 > 库房列表 > 配电一班1号库房`, `${wmq}/warehouse/detail/detail`],
  ],
  leader: [['工作台 > 监督视频', 'pages/quorlin/smartDevice/superviseVideo']],
  newcomer: [['个人档案（队伍加入与变更） > 申请加入队伍', 'pages/comm/joinTeam']],
  outside: [['我的 > 个人档案 > 所属队伍 > 恒立电力施工一队', 'pages/comm/Teamlist']],
}

it.each(Object.entries(ways))('%s finds what he needs by tapping', async (account, list) => {
  const phone = await newPhone()
  await phone.signIn(account)
  await phone.at(account === 'newcomer' ? 'pages/comm/meZQ' : 'pages/comm/home')
  for (const [taps, path] of list) {
    for (const text of taps.split(' > ')) {
      const button = phone.page.getByRole('button', { name: text, exact: true }).locator('visible=true')
      if (await button.count()) await button.first().click()
      else await phone.tap(text)
      await phone.page.waitForTimeout(400)
    }
    await phone.at(path)
    expect(await phone.page.locator('.unbuilt').count()).toBe(0)
    await goHome(phone)
  }
})
