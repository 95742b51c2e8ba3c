import { it } from 'vitest'
import { useSandbox, type Phone } from './harness'
import { pick, signedIn, startAgain } from './steps'

useSandbox()

it('a form that was left half-written undoes nothing that was changed on another phone', async () => {
  const open = async (phone: Phone) => {
    await phone.tap('我的')
    await phone.tap('个人信息完善')
    await phone.at('pages/comm/addUserDataZQ')
  }
  const first = await signedIn('member')
  await open(first)
  await pick(first, '政治面貌', '群众')
  await pick(first, '学历', '本科')

  const second = await signedIn('member')
  await open(second)
  await pick(second, '政治面貌', '共青团员')
  await pick(second, '性别', '女')
  await second.tap('提交')
  await second.sees('保存成功')

  await startAgain(first)
  await open(first)
  await first.sees('上次填写后，政治面貌已有变更，请选择')
  await first.tap('用现在的：共青团员')
  await first.tap('提交')
  await first.sees('保存成功')
  await open(second)
  for (const [row, value] of Object.entries({ 政治面貌: '共青团员', 性别: '女', 学历: '本科' }))
    await second.page.locator('.form-row', { hasText: row }).getByText(value, { exact: true }).waitFor()
})
