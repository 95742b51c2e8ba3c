/*
 * Checks that a picture captured from a helmet's video can be filed as an inspection and then as a
 * problem report, and that a device keeps its holder when the holder cannot be looked up. The
 * first test goes from the player to a form and back twice, reading the results through filed.
 * Both tests judge by the sandbox's records, not by the screen alone.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox } from './harness'
import { scan, signedIn } from './steps'
import { capture, openVideo, player } from './videoSteps'

useSandbox()

interface Filed {
  id: string
  state: string
  planId: string
  dataSource?: string
  attachmentIds?: string[]
  problems?: { attachmentIds: string[] }[]
}
const filed = async () =>
  (await state<{ inspections: Filed[] }>('fieldwork')).inspections.filter(each => each.id.startsWith('B3'))
it('what a helmet shows becomes an inspection and a problem report', { timeout: 120_000 }, async () => {
  const phone = await signedIn('supervisor')
  await openVideo(phone)
  const { page } = phone

  // It comes up when the app has found some.
  const plans = page.getByRole('dialog', { name: '已存在检查计划' })
  await page.addLocatorHandler(plans, () => plans.getByRole('button', { name: '关闭' }).click())
  await capture(phone, '生成检查')
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await phone.sees('示例省')
  await page.getByRole('button', { name: '提交', exact: true }).dblclick()
  await expect.poll(async () => (await filed()).length, { timeout: 15_000 }).toBe(1)
  const [inspection] = await filed()
  expect(inspection).toMatchObject({ dataSource: 'APP_BY_FAR', attachmentIds: [expect.any(String)] })
  await phone.at(player)

  await capture(phone, '发现问题')
  await phone.at('pages/quorlin/onDuty/findProblem')
  await phone.tap('未设围栏')
  await page.getByRole('button', { name: '提交', exact: true }).dblclick()
  await phone.at(player)
  // Relies on the records being in filing order. The first form was submitted with a double click;
  // had that filed it twice, the second record would be another inspection without problems, and
  // the match would fail.
  const [, report] = await filed()
  expect(report).toMatchObject({
    planId: inspection!.planId,
    problems: [{ attachmentIds: [expect.any(String)] }],
  })
})

it('nobody loses a device because it could not be found out who has it', async () => {
  const phone = await signedIn('director')
  const holder = async () =>
    (await state<{ deviceId: string; receiver?: string }[]>('devices')).find(each => each.deviceId === 'X2')
      ?.receiver
  await phone.sees('开工')
  await phone.tap('快捷操作')
  // Just one lookup of the person fails. The binding must stop there, so X2 still has a receiver
  // below.
  await switchSandbox({ fail: { path: '/full_worker_persons/personId', times: 1 } })
  await scan(phone, '设备绑定', 'AQM0002')
  await phone.sees('无法确认设备的领用人')
  expect(await holder()).toBeTruthy()
})
