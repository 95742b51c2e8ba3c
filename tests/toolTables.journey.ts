/*
 * These journeys check that tables and the figures above them keep to the filter that was last
 * searched with. Choices are ticked and then cancelled, after which paging or opening a figure
 * must still give the rows of the earlier search. The first journey goes on from a row to the
 * tool's test report and its records.
 */
import { expect, it } from 'vitest'
import { switchSandbox, useSandbox } from './harness'
import { openWithoutMenu, pick, signedIn } from './steps'

useSandbox()

it('a province pages through the faults of a city, and reads the life of one of its tools', async () => {
  const phone = await signedIn('province')
  const { page } = phone
  // Rows in hidden parts of the document would spoil the counts.
  const rows = page.locator('tbody tr').locator('visible=true')
  const search = () => page.getByRole('dialog').getByRole('button', { name: '查询' }).click()
  await openWithoutMenu(phone, 'pages/into/taskPaln/taskPaln')
  await phone.tap('菜单')
  await page.getByRole('radio', { name: '安器具监控' }).click()
  await phone.at('pages/into/aqjAllocate/aqjAllocate')

  await phone.tap('异常监控')
  await phone.tap('展开筛选')
  await pick(phone, '地市公司', '云溪供电公司')
  await phone.tap('15天')
  await search()
  await expect.poll(() => rows.count()).toBe(20)

  // What was ticked since counts with the next search.
  await phone.tap('展开筛选')
  await pick(phone, '地市公司', '青岚供电公司')
  await phone.tap('取消')
  // The second page fails once, to show that the rows of the first don't stay as if they were its
  // own.
  await switchSandbox({ fail: { path: 'abnormal/monitor/list', status: 500, times: 1 } })
  await phone.tap('下一页')
  await phone.sees('加载失败')
  expect(await rows.count()).toBe(0)
  await phone.tap('重试')
  // A page holds 20 rows, so the second begins with number 21. The retry must also keep the city
  // that was searched, not the one ticked since.
  await expect.poll(() => rows.first().innerText()).toMatch(/^21\s/)
  await phone.sees('云溪供电公司')

  await rows.first().getByRole('button').click()
  await phone.at('pages/into/aqjdetail/aqjdetail')
  await phone.tap('试验记录')
  await phone.tap('查看报告')
  await phone.sees('检测结论')
  await page.goBack()
  await phone.at('pages/into/aqjdetail/aqjdetail')
  await phone.tap('配发记录')
  await phone.tap('查看')
  await phone.at('pages/into/aqjdetail/DistributionRecordView/DistributionRecordView')
  await expect.poll(() => rows.count()).toBeGreaterThan(1)
})

it('a figure opens as many tools as it said, whatever was ticked since', async () => {
  const phone = await signedIn('province')
  const { page } = phone
  const rows = page.locator('tbody tr').locator('visible=true')
  /** Of all pages. */
  const listed = async () => {
    await rows.first().waitFor()
    const pager = page.getByRole('navigation', { name: '分页' }).locator('visible=true')
    // Without a pager the rows themselves are counted. A pager whose text doesn't match gives NaN,
    // which equals no figure and fails the comparison.
    const total = (await pager.count()) ? /共(\d+)条/.exec(await pager.innerText())?.[1] : await rows.count()
    return Number(total)
  }
  const follow = async (list: string) => {
    // Only buttons of bare digits count as figures, so names and percentages are passed over.
    const figure = rows.getByRole('button').filter({ hasText: /^\d+$/ }).first()
    const said = Number(await figure.innerText())
    await figure.click()
    await phone.at(list)
    expect(await listed()).toBe(said)
    await page.goBack()
  }
  const narrow = async (type: string, button: string) => {
    await phone.tap('展开筛选')
    await pick(phone, '器具类型', type)
    await phone.tap(button)
    // A cancelled filter gives no sign to wait for. The pause leaves time for a wrong reload to
    // show in the figures.
    await page.waitForTimeout(500)
  }

  await openWithoutMenu(phone, 'pages/into/aqjAllocate/aqjAllocate')
  await follow('pages/into/chartsDetail/chartsDetail')
  await phone.at('pages/into/aqjAllocate/aqjAllocate')
  await narrow('绝缘手套', '查询')
  // Gloves were searched and belts only ticked, so the figure and its list must both still be
  // about gloves.
  await narrow('安全带', '取消')
  await follow('pages/into/chartsDetail/chartsDetail')

  await openWithoutMenu(phone, 'pages/into/productAnalysis/newProduct')
  await follow('pages/into/productAnalysis/qualityDetail')
  await phone.at('pages/into/productAnalysis/newProduct')
  await phone.tap('使用行为分析')
  await narrow('安全帽', '查询')
  await follow('pages/into/productAnalysis/detailList')
})
