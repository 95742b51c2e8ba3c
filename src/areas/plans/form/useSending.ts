import { teamControl, tellDayChanged } from '@/common/businessServiceZQ/plans'
import { codeText, type CodeLike } from '@/common/code'
import { getCommand } from '@/common/commands'
import { emit } from '@/common/events'
import { says, type Result } from '@/common/result'
import { change } from '@/common/storage'
import { isDecided, operations, opinionAudit } from '@/common/workflowTasks'
import { useAction } from '@/composables/useAction'
import { useSentNote } from '@/composables/useSentNote'
import { hideKeyboard } from '@/platform/ui'
import { repairTimes } from './presets'
import { isAudit } from './record'
import { isPlanSent, sendPlan, type PlanNote } from './send'
import { saving } from './templates'
import type { PlanEditor } from './usePlanForm'

/** The four roads on which a plan leaves the form, and the decisions of those who audit it. */
export function useSending(editor: PlanEditor, taskId: string) {
  const { mode, page, plan, loaded, draftName } = editor
  const note = useSentNote<PlanNote>(draftName)

  const decide = (operation: 1 | 8, msg: string | null) =>
    opinionAudit({ taskIdList: [taskId], condition: { msg }, operation })

  async function hasDecided(operation: 1 | 8): Promise<boolean | undefined> {
    const command = await getCommand('PLAN_PUBLISH', plan.id)
    if (!command.success) return says(command, () => false)
    const processInstanceId = codeText(command.data.processInstanceId as CodeLike)
    return isDecided(operation, { taskId, processInstanceId })
  }

  const wait = (ms: number) => new Promise<void>(resolve => page.after(ms, resolve))
  async function toResults(): Promise<void> {
    await wait(1000)
    page.replace('pages/quorlin/daily/dailyCheckResultList', { type: mode === '2' ? 1 : 2 })
  }
  async function toSite(): Promise<void> {
    await wait(1000)
    await teamControl(page, '创建计划')
    // The repair is planned; what keeps it from being started has been told.
    if (!page.closed) await page.closeAfter(2000)
  }

  const submit = useAction((approves: boolean) => ({
    checks() {
      // What was typed last takes effect only when its field is left.
      hideKeyboard()
      if (mode === '4') repairTimes(plan)
      return editor.checks(approves)
    },
    mask: '上传中...',
    async send(): Promise<Result<unknown>> {
      const { directorId, personNameList } = plan
      if (mode === '4') void change('bdqx', all => ({ ...all, [directorId]: personNameList }))
      const sent = await sendPlan(plan, mode, loaded.value, note)
      if (sent.success) editor.saved()
      // Mostly the plan was withdrawn or decided meanwhile.
      else if (taskId && sent.why === 'refused') emit('inspectUpLoad')
      return sent.success && approves ? decide(operations.approve, null) : sent
    },
    isDone: () => (approves ? hasDecided(operations.approve) : isPlanSent(plan, mode, note)),
    content: plan,
    // Who audits can save again and again: what holds is what was written last.
    memory: isAudit(mode) ? undefined : note,
    // The next try changes the same plan, unless it holds already.
    outdated: approves || mode === '4' ? undefined : tellDayChanged,
    done: approves ? '审核成功' : mode === '0' || mode === '4' ? '提交成功' : '保存成功',
    then() {
      editor.saved()
      if (mode === '0') return page.closeAfter(1000)
      tellDayChanged()
      if (mode === '1') return page.closeAfter(500)
      if (mode === '4') return toSite()
      return approves ? toResults() : undefined
    },
  }))

  const reject = useAction((opinion: string) => ({
    send: () => decide(operations.reject, opinion),
    isDone: () => hasDecided(operations.reject),
    done: '审核成功',
    then() {
      editor.saved()
      return toResults()
    },
  }))

  const keepTemplate = useAction(() => ({
    mask: '保存中...',
    checks() {
      hideKeyboard()
      return []
    },
    ...saving(plan, editor.templateId.value),
    done: '模板保存成功',
  }))

  return { submit, reject, keepTemplate }
}
