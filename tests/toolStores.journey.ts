import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox, type Phone } from './harness'
import { accept, openPath, scan, signedIn, startAgain, type } from './steps'

useSandbox()

interface Stock {
  tools: { id: string; given?: number }[]
}
interface Issues {
  issues: { number: string; lines: { toolId: string; workStatus: number }[]; returnedAt?: string }[]
}

const list = 'pages/into/appliances/appliancesList'
const folder = 'pages/into/appliances/appliancesStore'
const own = [1, 2, 3, 4, 5].map(number => `01300000000000${number}`)
/** The fourth has a short tag. */
const tag = 'E2003412000000000004A1B2'

/** The phone hears where it is with the next answer. */
async function goTo(phone: Phone, ...position: number[]): Promise<void> {
  await switchSandbox({ position })
  await scan(phone, '扫描库房', own[0]!)
  await accept(phone, '该二维码非库房二维码')
}
async function checkStore(phone: Phone, said: string): Promise<void> {
  await scan(phone, '扫描库房', 'KF0001')
  const dialog = phone.page.getByRole('alertdialog').filter({ hasText: said })
  await dialog.getByText('取消').click()
}

it('tools go out on an order and come back, each by its code, at their own store', async () => {
  const phone = await signedIn('director')
  await startAgain(phone)
  const { page } = phone
  await openPath(phone, list)
  await phone.tap('新建')
  await phone.at(`${folder}/new-appliances`)
  for (const [at, text] of [...own.slice(0, 3), tag, own[4]!].entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`共${at + 1}件`)
  }
  await scan(phone, '扫码', own[3]!)
  await accept(phone, '该器具已在列表中')
  await phone.tap('提交')
  await accept(phone, '提交成功')
  await phone.at(list)

  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-form`)
  for (const [at, text] of own.slice(0, 3).entries()) {
    await scan(phone, '扫码', text)
    await phone.sees(`还差 ${4 - at} 件`)
  }
  // 400 m away.
  await goTo(phone, 112.1, 28.2036)
  await checkStore(phone, '定位失败')
  await phone.tap('确认入库')
  await phone.tap('输入ID')
  await type(phone, '请输入器具ID', own[3]!)
  await phone.page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  const question = page.getByRole('dialog', { name: '提示' })
  await question.getByText('绝缘靴').waitFor()
  await question.getByRole('button', { name: '确认入库' }).click()
  await accept(phone, '库房二维码未扫描,请扫描库房二维码')
  await goTo(phone, 112.1, 28.2)
  await checkStore(phone, '定位成功')
  await phone.tap('确认入库')
  await question.getByRole('button', { name: '确认入库' }).click()
  await accept(phone, '部分器具入库成功')
  await phone.at(list)

  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-form`)
  await phone.sees('还差 1 件')
  await scan(phone, '扫码', own[4]!)
  await phone.sees('已全部识别')
  await checkStore(phone, '定位成功')
  await phone.tap('确认入库')
  await accept(phone, '入库成功')
  await phone.at(list)
  await phone.tap('已办结')
  await phone.tap('领用器具数量：5')
  await phone.at(`${folder}/appliances-detail`)
  await expect.poll(() => page.getByText('已归还', { exact: true }).locator('visible=true').count()).toBe(5)

  const { tools } = await state<Stock>('tools')
  expect(tools.slice(0, 5).map(({ given }) => given ?? '可使用')).toEqual(Array(5).fill('可使用'))
  const { issues } = await state<Issues>('toolIssues')
  expect(issues[0]).toMatchObject({ returnedAt: '28.2,112.1' })
})
