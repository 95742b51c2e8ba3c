/*
 * Checks that pages can be reached by tapping alone. The table ways lists, per account, trails of
 * labels and the path where each must end; walk taps the labels one after another, and goHome
 * leads back so that the next trail starts from the tabs again. The last test uses the same
 * helpers to carry out whole jobs with several accounts, such as opening a lock, or handing out a
 * helmet and taking it back.
 */
import { expect, it } from 'vitest'
import { useSandbox, type Phone } from './harness'
import { accept, scan, signedIn } from './steps'

useSandbox()

/** Back as a user goes: by the arrow, until the tabs are there again. */
async function goHome({ page }: Phone): Promise<void> {
  const arrow = page.getByRole('button', { name: '返回' }).locator('visible=true')
  // count answers at once without waiting, hence the pause after each click, which gives the page
  // time to change before the arrows are counted again. click refuses a locator with several
  // matches, so no more than one arrow may be visible at a time.
  while (await arrow.count()) {
    await arrow.click()
    await page.waitForTimeout(400)
  }
  const home = page.getByText('首页', { exact: true }).locator('visible=true')
  if (await home.count()) await home.last().click()
}

/**
 * taps holds labels joined by ' > ', so no label may contain that separator itself. With tools
 * filled in, the trail to 库房采集 splits into four taps: 工作台, 使用管理, 库房管理, 库房采集.
 */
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
    [`${tools} > 安器具总览`, `${inStores}/listMan/listMan`],
    [`${tools} > 试验监控`, `${inStores}/taskPaln/taskPaln`],
    [`${tools} > 安器具监控`, `${inStores}/aqjAllocate/aqjAllocate`],
    [`${tools} > 质量寿命监控`, `${inStores}/productAnalysis/newProduct`],
    [`${tools} > 库房管理 > 库房采集`, `${wmq}/stationManage/stationLbs`],
    [`${tools} > 库房管理 > 库房列表 > 配电一班1号库房`, `${wmq}/warehouse/detail/detail`],
  ],
  leader: [
    ['工作台 > 监督视频', 'pages/quorlin/smartDevice/superviseVideo'],
    ['地线感知', 'pages/quorlin/count/perception/groudCount'],
    ['领用接地线', `${wmq}/groundWire/groundWire`],
    ['超期统计', `${wmq}/overdueStatistics/overdueStatistics`],
    [`${tools} > 统计分析 > 超期未送检`, `${wmq}/applianceStatistics/report3-1`],
  ],
  newcomer: [['个人档案（队伍加入与变更） > 申请加入队伍', 'pages/comm/joinTeam']],
  outside: [['我的 > 个人档案 > 所属队伍 > 恒立电力施工一队', 'pages/comm/Teamlist']],
}

async function walk(phone: Phone, taps: string): Promise<void> {
  for (const text of taps.split(' > ')) {
    const button = phone.page.getByRole('button', { name: text, exact: true }).locator('visible=true')
    // A button with exactly this name comes first; failing that, phone.tap looks for the text. The
    // count does not wait for a button that is still to appear, so the pause after the previous
    // tap matters here.
    if (await button.count()) await button.first().click()
    else await phone.tap(text)
    await phone.page.waitForTimeout(400)
  }
}

it.each(Object.entries(ways))('%s finds what he needs by tapping', async (account, list) => {
  const phone = await signedIn(account, account === 'newcomer' ? 'pages/comm/meZQ' : undefined)
  for (const [taps, path] of list) {
    await walk(phone, taps)
    await phone.at(path)
    // A page can have the right path and still show an .unbuilt element, so this is checked on its
    // own.
    expect(await phone.page.locator('.unbuilt').count()).toBe(0)
    await goHome(phone)
  }
})

it('work that cannot wait is done from the home tab on, by tapping', async () => {
  const director = await signedIn('director')
  await walk(director, '快捷操作 > 智能锁')
  await scan(director, '开锁', 'YXSJ01A7C3E9')
  await director.tap('确定')
  await director.sees('开锁成功')
  await goHome(director)

  await walk(director, '工器具')
  const first = director.page.locator('.entry').locator('visible=true').first()
  // The number is read before the helmet goes out, so that the same one can be scanned for leaving
  // and for coming back.
  const [helmet = ''] = /013\d+/.exec(await first.innerText()) ?? []
  await scan(director, '扫码', helmet)
  await director.tap('确认出库')
  await accept(director, '是否继续确认出库')
  await accept(director, '出库成功')
  await goHome(director)
  await walk(director, '工器具 > 归还入库')
  await scan(director, '扫码', helmet)
  await walk(director, '定点归库')
  await accept(director, '定位成功')
  await director.tap('确认入库')
  await accept(director, '入库成功')

  const leader = await signedIn('leader')
  await walk(leader, `${tools} > 需求管理`)
  await leader.page.locator('tbody button.figure:not(.none)').locator('visible=true').first().click()
  await leader.at(`${wmq}/spareRequirements/spareRequirements`)
  await walk(leader, '审核 > 审批通过')
  await accept(leader, '是否确认审批通过')
  await leader.sees('审核成功')

  const newcomer = await signedIn('newcomer', 'pages/comm/meZQ')
  await walk(newcomer, '个人档案（队伍加入与变更） > 申请加入队伍 > 宏远电力施工二队')
  await walk(newcomer, '暂无职务（角色）')
  await newcomer.sees('准入审核通过后生效')
  await newcomer.tap('确定')
  await newcomer.sees('操作成功')

  const province = await signedIn('province')
  await walk(province, `${tools} > 安器具总览 > 在库`)
  await province.page.locator('tbody button.figure:not(.none)').locator('visible=true').first().click()
  await province.at(`${inStores}/applianceStatistics/applianceTotal/applianceInfo`)
})
