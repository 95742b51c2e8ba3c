import { state, useSandbox } from './harness'
import { doneOnce } from './once'
import { type } from './steps'

useSandbox()

interface Command {
  defineKey: string
  outcome?: string
}
const countCommands = (defineKey: string, outcome?: string) => async () =>
  (await state<Command[]>('workflow')).filter(
    each => each.defineKey === defineKey && (!outcome || each.outcome === outcome),
  ).length

doneOnce([
  {
    name: 'a task is refused from the to-do tab',
    as: 'supervisor',
    async open(phone) {
      await phone.tap('待办')
      await phone.tap('驳回')
      await type(phone, '请输入审批意见...', '照片看不清')
    },
    send: phone => phone.tap('确认'),
    path: 'operationTask',
    says: '操作成功',
    count: countCommands('VIOLATION_APPEAL', '拒绝'),
  },
])
