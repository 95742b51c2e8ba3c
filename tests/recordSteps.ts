import { photograph, type Phone } from './harness'
import { confirm, openRow, type } from './steps'

const choose = async (phone: Phone, row: string, ...choices: string[]) => {
  await openRow(phone, row)
  for (const choice of choices)
    await phone.page.getByRole('dialog').getByText(choice, { exact: true }).locator('visible=true').click()
  await confirm(phone)
}

/** All that an outside worker has to tell before anybody admits him, up to the tap that sends it. */
export async function completeRecord(worker: Phone): Promise<void> {
  await worker.tap('个人信息完善')
  await worker.at('pages/comm/addUserDataZQ')
  await photograph(worker, '人员基本信息', 1)
  await choose(worker, '工种类型', '配电检修')
  await type(worker, '请输入考试名称', '安全准入考试')
  await choose(worker, '参加考试时间')
  await choose(worker, '考试专业', '配电')
  await type(worker, '请输入考试分数', '95')
  await photograph(worker, '安全考试', 1)
  await type(worker, '请输入保险公司', '安澜财险')
  await type(worker, '请输入保险单号', 'BX1')
  await choose(worker, '保险有效期')
  await type(worker, '请输入保险额度', '80')
  await photograph(worker, '保险信息', 1)
}
