import { expect, it } from 'vitest'
import { glance, state, switchSandbox, useSandbox, type Phone } from './harness'
import { accept, openWithoutMenu, pick, scan, signedIn, startAgain, type } from './steps'

useSandbox()

const list = 'pages/into/inspectionManage/inspectionManage'
const patrol = 'pages/into/inspectionManage/manage/inspection-begin'
const [bad, fit] = ['013000000000001', '013000000000004']
const store = '配电一班1号库房'

/** Marks kind by kind; those that are left stand on top. */
async function count({ page }: Phone, firstMark: string): Promise<void> {
  const open = page.locator('.entry.open')
  await open.first().waitFor()
  for (let left = await open.count(); left; left--) {
    const mark = firstMark || '符合'
    await open.first().getByRole('button', { name: mark, exact: true }).click()
    firstMark = ''
    await expect.poll(() => open.count()).toBe(left - 1)
  }
}
async function judge(phone: Phone, tool: string, ...choices: string[]): Promise<void> {
  await scan(phone, '扫码', tool)
  const dialog = phone.page.getByRole('dialog').filter({ hasText: tool })
  for (const choice of choices) await dialog.getByText(choice, { exact: true }).click()
  await phone.page.waitForTimeout(glance)
}

async function openStore(phone: Phone): Promise<void> {
  await openWithoutMenu(phone, list)
  await phone.tap('配电一班')
  await phone.at('pages/into/inspectionManage/manage/inspectionStoreList')
  await phone.tap(store)
  await phone.at('pages/into/inspectionManage/manage/inspectionCreate')
}

it('a store is patrolled; a bad tool goes to a test and is looked at again', async () => {
  const phone = await signedIn('director')
  await openStore(phone)
  await count(phone, '不符合')
  await phone.tap('开始巡检')
  await accept(phone, '清点不符合，请自行确认器具')
  await phone.at(patrol)

  const reason = '扣带断了一半'
  await judge(phone, bad!, '异常', '其他')
  await phone.tap('确定')
  await accept(phone, '请输入原因')
  await type(phone, '请输入原因', reason)
  await phone.tap('确定')
  await phone.sees('还差 17 件')
  // What was counted and found outlives the app.
  await startAgain(phone)
  await openStore(phone)
  await accept(phone, '上次巡检还没有完成')
  await phone.at(patrol)
  const { page } = phone
  await judge(phone, fit!, '异常')
  // Whoever leaves it has changed nothing.
  await phone.tap('取消')
  await page.waitForTimeout(glance)
  await phone.sees('还差 17 件')
  await judge(phone, fit!, '正常', '确定')
  await phone.sees('还差 16 件')
  await switchSandbox({ loseAnswer: { path: '/inspectTransact', times: 1 } })
  await phone.tap('提交')
  await accept(phone, '16 件器具未巡视')
  await phone.sees(`异常：${reason}`)
  // A second report is lost on its way: that says nothing about the test.
  await phone.tap('巡检列表')
  await judge(phone, bad!, '异常', '外观破损', '确定')
  await switchSandbox({ loseRequest: { path: '/inspectTransact', times: 1 } })
  await phone.tap('提交')
  await accept(phone, '16 件器具未巡视')
  await accept(phone, '提交失败')
  await page.getByRole('tab', { name: '巡检异常列表' }).click()
  await phone.tap('一键送检')
  await accept(phone, '请选择检测中心')
  await pick(phone, '检测中心', '云溪试验中心')
  await phone.tap('一键送检')
  await accept(phone, '提交成功')
  await phone.at(list)

  await phone.tap('补检')
  await phone.tap(store)
  await accept(phone, '器具在流程中！')
  await page.goBack()
  await phone.at(list)
  // The centre tests it, and the group takes it back.
  const [test] = await state<{ expOrder: string }[]>('toolFlow')
  const steps = `/into/api/experiment/exp/temporary/`
  const named = `?expOrder=${test!.expOrder}&applyBy=G-tester`
  await page.evaluate(
    async ([base, query, tool]) => {
      await fetch(`${base}expcenter/entering/leave/${query}`)
      await fetch(`${base}allotment/${query}`)
      const body = JSON.stringify([{ id: tool, applianceId: tool, isDiscern: 3 }])
      await fetch(`${base}leave/1/G-director`, { method: 'POST', body })
    },
    [steps, named, bad!] as const,
  )
  await page.waitForTimeout(glance)
  await phone.tap(store)
  await phone.at('pages/into/inspectionManage/supple/inspection-supple')
  await count(phone, '符合')
  await phone.tap('开始巡检')
  await phone.at(patrol)
  await judge(phone, bad!, '正常', '确定')
  await phone.sees('已全部巡视')
  await phone.tap('提交')
  await accept(phone, '提交成功')
  await phone.at(list)
  await phone.tap('已办结')
  await phone.tap(store)
  await phone.at('pages/into/inspectionManage/conclude/inspection-conclude')
  await expect.poll(() => page.getByText('正常', { exact: true }).locator('visible=true').count()).toBe(18)
})

it('photos of a bad tool reach the server in their order, also when one has to be sent again', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, 'pages/into/qualityManage/feedback')
  await phone.sees('暂无数据')
  await phone.tap('新建')
  await accept(phone, '请先扫码识别器具')
  await scan(phone, '扫码', bad!)
  await accept(phone, '扫码成功，提交质量反馈')
  await type(phone, '输入说明', '缓冲包开线')
  const tiles = phone.page.getByRole('dialog').locator('.tile')
  for (const number of [1, 2, 3]) {
    if (number === 2) await switchSandbox({ fail: { path: '/uploadImg', status: 500, times: 1 } })
    await phone.choose(() => phone.tap('拍照'), `${number}.jpg`, 'image/jpeg', `photo ${number}`)
    await tiles.nth(number - 1).waitFor()
    await expect.poll(() => phone.page.getByText('上传中').count()).toBe(0)
    if (number === 2) await phone.sees('第 2 张上传失败')
  }
  await phone.page.getByRole('dialog').getByRole('button', { name: '提交' }).click()
  await phone.sees('有图片未上传成功')
  await phone.tap('第 2 张上传失败，点击重新上传')
  await expect.poll(() => phone.page.getByText('上传失败，').count()).toBe(0)
  await phone.page.getByRole('dialog').getByRole('button', { name: '提交' }).click()
  await phone.sees('提交成功')
  await phone.sees('缓冲包开线')
  const [complaint] = await state<{ url: string; applianceId: string }[]>('toolComplaints')
  const address = (number: number) => `http://photos.example/${number}.jpg,`
  expect(complaint).toMatchObject({ applianceId: bad, url: address(1) + address(3) + address(2) })
})

it('a fault that was reported before is reported again, and once', async () => {
  const phone = await signedIn('director')
  const complaints = async () => (await state<unknown[]>('toolComplaints')).length
  const submit = () => phone.page.getByRole('dialog').getByRole('button', { name: '提交' }).click()
  await openWithoutMenu(phone, 'pages/into/qualityManage/feedback')
  const report = async () => {
    await scan(phone, '扫码', fit!)
    await accept(phone, '扫码成功，提交质量反馈')
    await type(phone, '输入说明', '卡扣松动')
    await phone.choose(() => phone.tap('拍照'), '1.jpg', 'image/jpeg', 'photo')
    await phone.page.getByRole('dialog').locator('.tile').first().waitFor()
    await expect.poll(() => phone.page.getByText('上传中').count()).toBe(0)
  }
  await report()
  await submit()
  await phone.sees('提交成功')

  await report()
  await switchSandbox({ fail: { path: '/addDataList', status: 500, times: 1 } })
  await submit()
  await accept(phone, '提交失败，内容已保留')
  expect(await complaints()).toBe(1)
  // For a while nobody can tell what became of it.
  await switchSandbox({
    loseAnswer: [
      { path: '/addDataList', times: 1 },
      { path: '/feedback/list', times: 1 },
    ],
  })
  await submit()
  await accept(phone, '提交失败，内容已保留')
  await type(phone, '输入说明', '卡扣松动，无法锁紧')
  await submit()
  // A complaint tells neither whose it is nor its number.
  await accept(phone, '是刚才提交的吗')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.page.getByRole('dialog').waitFor({ state: 'hidden' })
  expect(await phone.page.getByText('提交成功').count()).toBe(0)
  expect(await complaints()).toBe(2)
})
