/*
 * Lists deeds for the shared checks in `./once`, which do each one while its request is in trouble
 * and count what the server holds before and after. A deed is split in two: `open` stops short of
 * sending, then the count is taken and the trouble switched on, and `send` makes the last tap.
 * Anything sent too early in `open` would escape both.
 */
import { state, useSandbox, type Phone } from './harness'
import { countCommands, doneOnce, toldTruly, type Deed } from './once'
import { addMember, beginPlan, card, changePlan, pick, press, setRisk, type } from './steps'

useSandbox()

/**
 * Gives back a function and not a number, since the count is needed twice, before and after the
 * deed.
 */
const countPlans = (test: (plan: { state: string; location: string }) => boolean) => async () =>
  (await state<{ plans: { state: string; location: string }[] }>('fieldwork')).plans.filter(test).length

/**
 * Fills in the form without sending it, so that filing and keeping as a template can share it.
 */
async function writePlan(phone: Phone): Promise<void> {
  await beginPlan(phone, '10kV 东线 23 号杆', '更换绝缘子')
  await pick(phone, '工作性质', '检修施工')
  await pick(phone, '停电类型', '停电作业')
  await addMember(phone)
}

const danger: Deed = {
  name: 'a plan becomes more dangerous',
  as: 'director',
  async open(phone) {
    await phone.page.locator('.card', { hasText: '低压接户线消缺' }).getByText('作业调整').click()
    await setRisk(phone, '二级')
  },
  send: phone => phone.tap('提交'),
  path: 'POST /quv-pla/plans/planId',
  says: '保存成功',
  count: countCommands('PLAN_RISKLEVEL_CHANGES'),
}

// Seven deeds, as the approval is there once for each of its two paths. None names its troubles,
// so each runs with both, which makes 14 tests.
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
  {
    name: 'a plan is filed',
    as: 'director',
    open: writePlan,
    send: phone => phone.tap('提交'),
    path: '_committed',
    says: '提交成功',
    count: countCommands('PLAN_PUBLISH'),
  },
  ...['POST /quv-pla/commons/process_defines/defineKey/commands/commandId', 'operationTask'].map(path => ({
    name: `a plan is changed and approved: ${path}`,
    as: 'auditor',
    async open(phone: Phone) {
      await phone.tap('待办')
      await card(phone, '五级').getByRole('button', { name: '审核' }).first().click()
      // The new place is also what is counted, so it must differ from what other plans have.
      await type(phone, '请输入作业地点', '云溪镇东村')
    },
    send: (phone: Phone) => press(phone, '同意'),
    path,
    says: '审核成功',
    count: countPlans(({ location }) => location === '云溪镇东村'),
  })),
  {
    name: 'a plan is kept as a template',
    as: 'director',
    open: writePlan,
    send: phone => phone.tap('保存为模板'),
    path: 'template/add',
    says: '模板保存成功',
    // Before any template is kept the store may be null, which counts as none.
    count: async () =>
      ((await state<{ templateData: { content: string } }[] | null>('templates')) ?? []).filter(
        ({ templateData }) => templateData.content === '更换绝缘子',
      ).length,
  },
  danger,
  {
    name: 'a plan is cancelled',
    as: 'director',
    async open(phone) {
      await changePlan(phone, '电缆分支箱巡视', '取消作业')
      await type(phone, '请输入取消原因', '下雨')
    },
    send: phone => phone.tap('确定'),
    path: 'state/_revoke',
    says: '操作成功',
    count: countPlans(plan => plan.state === 'REVOKED'),
  },
])

// No `alike` is given, so the change is first made in full and then tried again after a restart.
// The chosen 二级 must still be on the page after each failure.
toldTruly([{ ...danger, name: 'the same change waits for its auditor already', keeps: '二级' }])
