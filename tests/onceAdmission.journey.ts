import { state, useSandbox, type Phone } from './harness'
import { doneOnce } from './once'
import { pick } from './steps'

useSandbox()

interface Command {
  defineKey: string
  processInstanceId: string
}
const save = ({ page }: Phone) =>
  page.locator('.page-footer').getByRole('button', { name: '保存' }).locator('visible=true').click()

doneOnce([
  {
    name: 'a team is admitted again',
    as: 'leader',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('人员准入')
      await phone.page.locator('article', { hasText: '吴新' }).locator('visible=true').first().click()
      await phone.page.getByRole('button', { name: '恒立电力施工一队' }).click()
      await phone.at('pages/comm/ranksDetail')
      await phone.tap('重新准入')
      await phone.at('pages/comm/ranksEstablish')
    },
    send: save,
    path: '_committed',
    says: '保存成功',
    count: async () =>
      (await state<Command[]>('workflow')).filter(
        each => each.defineKey === 'OUT_TEAM_PERMIT' && each.processInstanceId,
      ).length,
  },
  {
    name: 'a store is patrolled',
    as: 'director',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('使用管理')
      await phone.at('pages/into/wmq/navigation/navigation')
      await phone.tap('巡视管理')
      await phone.at('pages/into/wmq/inspection/inspection')
      await phone.sees('没有更多了')
      await phone.tap('创建')
      await pick(phone, '选择巡视库房', '配电一班1号库房')
    },
    send: phone => phone.page.getByRole('button', { name: '创建巡视' }).click(),
    path: 'createStationInspection',
    // This service has no means to know a second copy.
    troubles: ['loseAnswer'],
    says: '创建成功',
    count: async () => (await state<{ patrols: unknown[] }>('tools')).patrols.length,
  },
])
