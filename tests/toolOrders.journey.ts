/*
 * Takes two grounding wires out of a store for a job, hangs one on the line, and brings both back.
 * Three places must agree on where a wire is: the requisition, the work ticket with its poles, and
 * the store's stock. The journey moves between them on one phone, and each part needs the state
 * left by the one before. Lost, repeated, slow and failing requests are put in where a wire could
 * be counted twice or returned while it may still be on the line.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox } from './harness'
import { accept, card, openWithoutMenu, openRow, scan, signedIn } from './steps'

useSandbox()

const wires = ['013000000000007', '013000000000019'] as const
const rod = '013000000000020'
const detail = 'pages/into/wmq/collectNumber/collectNumberDetail'

it('two grounding wires are drawn for a ticket, hang on the line, and come back', async () => {
  const phone = await signedIn('director')
  const { page } = phone
  await phone.tap('待办')
  await card(phone, '接地线领用').getByRole('button', { name: '执行' }).click()
  await phone.at('pages/into/wmq/collectNumber/addCollectNumber')
  await expect.poll(() => page.getByPlaceholder('输入作业内容').inputValue()).toContain('装设接地线两组')
  await openRow(phone, '领用库房')
  await phone.at('pages/into/wmq/collectNumber/views/selectStation')
  await page.locator('.pick-row').filter({ hasText: '配电一班1号库房' }).first().click()
  await phone.tap('确定')
  await phone.at('pages/into/wmq/collectNumber/addCollectNumber')
  // The order is made, though the phone never hears of it.
  await switchSandbox({ loseAnswer: { path: '/createCollectNumber', times: 1 } })
  // The double click adds a second try to the lost answer; the phone must still arrive at the
  // order's detail page.
  await page.getByRole('button', { name: '创建领用单' }).dblclick()
  await phone.at(detail)

  // A tool from another store is refused, so it must not show in the count of 2 below.
  await scan(phone, '扫码', '013000000000031')
  await phone.sees('该器具不属于配电一班1号库房')
  // A lost answer, a repeated request, and a scan while what was typed is still on its way: each tool counts once.
  await switchSandbox({
    slow: 1000,
    loseAnswer: { path: '/collectAndBackAppliance', times: 1 },
    twice: { path: '/collectAndBackAppliance', times: 1 },
  })
  await page.getByPlaceholder('录入器具ID').fill(wires[0])
  await scan(phone, () => page.locator('.tool-entry').getByRole('button').click(), wires[1])
  await phone.sees('(2)确认领用出库')
  await switchSandbox({ slow: 0 })
  await expect.poll(() => card(phone, wires[1]).count()).toBe(1)

  await phone.tap('选器具')
  await phone.at('pages/into/wmq/collectNumber/views/selectApp')
  await page.getByRole('group', { name: '类型' }).getByText('接地线操作棒').click()
  await page.locator('.pick-row').filter({ hasText: rod }).click()
  await phone.tap('确认添加（1）')
  await phone.sees('添加成功')
  await page.goBack()
  await phone.at(detail)
  await phone.sees('(3)确认领用出库')
  // The rod raises the count from 2 to 3 and is taken off again, which shows that a choice can be
  // undone before the tools leave the store.
  await card(phone, rod).getByRole('button', { name: '删除' }).click()
  await phone.tap('(2)确认领用出库')
  await accept(phone, '请确认是否要领用出库')
  await phone.sees('已领用')

  const [order] = await state<{ workTicket: string; collectNumber: string }[]>('requisitions')
  // The ticket's number travels inside a query string, so it is escaped first.
  const ticket = encodeURIComponent(order!.workTicket)
  await openWithoutMenu(phone, `pages/into/wmq/workManage/workManageDetail?workTicket=${ticket}`)
  await phone.tap('装设')
  // A function, so that each step looks for the pole's card anew while the page changes around it.
  const pole = () => card(phone, '东线 22 号杆')
  await scan(phone, () => pole().getByRole('button', { name: '扫码装设人' }).click(), 'member')
  await pole().getByText('林小川').waitFor()
  await scan(phone, () => pole().getByRole('button', { name: '扫码装设器具' }).click(), wires[0])
  await pole().getByText(wires[0]).waitFor()
  // Whoever brings back a wire that is still on the line, by the ticket, is asked and led there.
  await phone.tap('归还')
  await card(phone, order!.collectNumber).click()
  await phone.at(detail)
  await scan(phone, '扫码', wires[0])
  const question = phone.page.getByRole('alertdialog').filter({ hasText: '仍装设在10kV 东线 22 号杆' })
  // Declining leaves the wire unreturned. The button with the number of wires still hanging then
  // leads to the ticket, where it can be taken down.
  await question.getByRole('button', { name: '取消' }).click()
  await phone.page.getByRole('button', { name: '1组接地线未拆除' }).locator('visible=true').click()
  await phone.at('pages/into/wmq/workManage/workManageDetail')
  await pole().getByRole('button', { name: '拆除' }).click()
  await accept(phone, '不再接地')
  await pole().getByText('已拆除').waitFor()

  await phone.tap('归还')
  // With this one failure the page cannot learn what still hangs on the line. Both wires then
  // count as unchecked, even the one just taken down, and the user must confirm by hand that it is
  // off the line.
  await switchSandbox({ fail: { path: '/pagePlace', status: 500, times: 1 } })
  await card(phone, order!.collectNumber).click()
  await phone.at(detail)
  await phone.sees('2组接地线未核对是否已拆除')
  await scan(phone, '扫码', wires[0])
  await accept(phone, '请确认线路上已拆除，再归还')
  await card(phone, wires[0]).getByText('已归还').waitFor()
  await phone.tap('确认归还入库')
  // One of the two wires is back, so finishing now brings a warning. The second try, after the
  // other wire is scanned, goes through.
  await accept(phone, '还有1件器具未归还！')
  await phone.sees('还有1件器具未归还')
  await scan(phone, '扫码', wires[1])
  await card(phone, wires[1]).getByText('已归还').waitFor()
  await phone.tap('确认归还入库')
  await accept(phone, '请确认是否要领用入库')
  await phone.sees('归还入库成功')

  await openWithoutMenu(phone, 'pages/into/wmq/collectNumber/collectNumber')
  await phone.tap('已办结')
  await phone.sees(order!.collectNumber)
  const { tools } = await state<{ tools: { id: string; given?: number }[] }>('tools')
  // Null and a missing value both mean that the tool is not handed out, so they are made equal
  // before the check.
  for (const wire of wires) expect(tools.find(({ id }) => id === wire)?.given ?? undefined).toBeUndefined()
})
