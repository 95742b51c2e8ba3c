/*
 * Describes four deeds about plans, binding a camera, pausing for a day, storing photos of a
 * ticket and planning a visit, and hands them to doneOnce. All of them are counted in the same
 * fieldwork state through one helper, which gets a different selection for each deed.
 */
import { photograph, state, useSandbox } from './harness'
import { doneOnce } from './once'
import { accept, changePlan, inDialog, openWithoutMenu } from './steps'

useSandbox()

interface Fieldwork {
  plans: { cameras?: unknown[] }[]
  days: { state: string; ticketAttachmentIds?: string[] }[]
  supervisions: unknown[]
}
/**
 * The selection returns a list and the helper takes its length. The state is read anew at every
 * call, so counts taken before and after sending can be compared. Two plans with one and two
 * cameras give 3, and a plan without a camera list adds nothing.
 */
const count = (of: (fieldwork: Fieldwork) => unknown[]) => async () =>
  of(await state<Fieldwork>('fieldwork')).length

doneOnce([
  {
    name: 'a camera is bound to a plan',
    as: 'worker1',
    async open(phone) {
      await openWithoutMenu(
        phone,
        'pages/quorlin/daily/dailyBindCamera?planId=A1000000000000000000000000000008',
      )
      await phone.tap('新增')
      await inDialog(phone).locator('.pick-row').first().click()
    },
    send: phone => inDialog(phone).getByRole('button', { name: '确定' }).click(),
    path: '/app/plans/planId/cameras',
    says: '绑定成功',
    count: count(({ plans }) => plans.flatMap(({ cameras = [] }) => cameras)),
  },
  {
    name: 'a plan rests for a day',
    as: 'director',
    async open(phone) {
      await changePlan(phone, '更换跌落式熔断器，装设接地线两组', '间断/恢复作业')
      // Takes the first day that can be chosen at all; disabled days are skipped, so the deed does
      // not depend on a date.
      await inDialog(phone).locator('.days button:enabled').first().click()
      await inDialog(phone).getByPlaceholder('请输入间断原因').fill('下雨')
    },
    send: phone => inDialog(phone).getByRole('button', { name: '确定' }).click(),
    path: 'state/_pause',
    says: '操作成功',
    count: count(({ days }) => days.filter(day => day.state === 'PAUSED')),
  },
  {
    name: 'photos of a paper ticket are stored',
    as: 'director',
    async open(phone) {
      await phone.tap('票卡单')
      await phone.at('pages/quorlin/daily/workFlow_pkd')
      await photograph(phone, '票卡单', 1)
    },
    send: phone => phone.tap('提交'),
    path: 'upload/ticketAttachmentId',
    says: '提交成功',
    count: count(({ days }) => days.flatMap(({ ticketAttachmentIds = [] }) => ticketAttachmentIds)),
  },
  {
    name: 'a visit to a site is planned',
    as: 'leader',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('督导计划管理')
      // The name and the number of planned visits must both stand on the card, which keeps other
      // leaders out.
      const leader = phone.page.locator('article', { hasText: '已计划督导数2' }).filter({ hasText: '顾长河' })
      await leader.getByRole('button', { name: '计划' }).click()
      await phone.tap('去现场')
      const site = phone.page.locator('.pick-row', { hasText: '10kV 联络开关检修' })
      await site.click()
      await phone.tap('选择')
    },
    send: phone => accept(phone, '进行督导安排'),
    path: 'supervisionCommand/create',
    says: '添加成功',
    count: count(({ supervisions }) => supervisions),
  },
])
