import { teamControl, tellDayChanged } from '@/common/businessServiceZQ/plans'
import { change } from '@/common/storage'
import { failed } from '@/common/result'
import { deciding, operations } from '@/common/workflowTasks'
import { foundProblem } from '@/composables/useAction'
import { partOf } from '@/composables/useDraft'
import { arrivedSince, useSend } from '@/composables/useSend'
import { hideKeyboard } from '@/platform/ui'
import { publishCommand } from './command'
import { repairTimes } from './presets'
import { isAudit } from './record'
import { barredAmong } from './standing'
import { amending, approving, changing, planning, repairing, withDocuments, type Row } from './send'
import { keeping, loadTemplates, templateOf } from './templates'
import type { PlanEditor } from './usePlanForm'

/** The four roads on which a plan leaves the form, and the decisions of those who audit it. */
export function useSending(editor: PlanEditor, taskId: string) {
  const { mode, page, plan, loaded, commandId, templateId, isChanged } = editor
  const isNew = mode === '0' || mode === '4'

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

  const decide = (operation: 1 | 8, opinion: string | null) => {
    const { processInstanceId = '' } = loaded.value
    const decision = deciding(operation, { taskId, processInstanceId }, opinion)
    return {
      ...decision,
      async others() {
        const theirs = await decision.others()
        return theirs && isChanged() ? `${theirs}，修改的内容没有提交` : theirs
      },
    }
  }
  function roadOf(approves: boolean) {
    if (isNew && !commandId.value) return mode === '4' ? repairing : planning
    const id = commandId.value || plan.id
    const change = {
      ...(mode === '1' ? changing(id) : amending(id, mode)),
      before({ riskLevel }: Row) {
        // What nobody has changed is there, whether or not the server takes it.
        if (!isChanged()) return [id]
        // An earlier change of the risk may still wait for its auditor.
        return mode === '1' && riskLevel !== loaded.value.level ? undefined : []
      },
    }
    if (!isAudit(mode)) return change
    const decision = decide(operations.approve, null)
    const { others } = decision
    return approves ? { ...approving(change, decision), others } : { ...change, others }
  }

  const submit = useSend((approves: boolean) => ({
    form: { ...editor, merged: () => editor.merged(approves) },
    checks() {
      // What was typed last takes effect only when its field is left.
      hideKeyboard()
      if (mode === '4') repairTimes(plan)
      return editor.checks(approves)
    },
    mask: '上传中...',
    async build(record) {
      const barred = isNew ? await barredAmong(editor.unasked()) : []
      const names = barred.map(({ name }) => name).join('、')
      const field = barred.some(({ id }) => id === record.directorId) ? '负责人' : '工作班成员'
      const toast = `${names}不能参加作业：本人、队伍或承包商不在工作池，请更换后再提交`
      // Of a plan that has arrived already, the user is told that.
      const isThere = !!names && (await arrivedSince(roadOf(approves), editor.draftName()))
      if (!isThere && foundProblem([{ when: names, field, toast }])) return failed('unsent', '')
      const { directorId, personNameList } = record
      if (mode === '4')
        void change('bdqx', all => ({ ...all, [directorId]: personNameList })).catch(() => undefined)
      return withDocuments(record, publishCommand(record, mode, loaded.value))
    },
    ...roadOf(approves),
    done: approves ? '审核成功' : isNew ? '提交成功' : '保存成功',
    then() {
      if (mode === '0') return page.closeAfter(1000)
      tellDayChanged()
      if (mode === '1') return page.closeAfter(500)
      if (mode === '4') return toSite()
      return approves ? toResults() : undefined
    },
    // The next try changes the same plan.
    ...(mode === '0' && {
      keepRest({ found: [id] = [] }: { found?: string[] }) {
        commandId.value = id ?? ''
        tellDayChanged()
      },
    }),
  }))

  const reject = useSend((opinion: string) => ({
    ...decide(operations.reject, opinion),
    done: '审核成功',
    async then() {
      await editor.saved()
      return toResults()
    },
  }))

  const keepTemplate = useSend(() => ({
    draft: partOf(editor.draftName(), 'template'),
    mask: '保存中...',
    checks() {
      hideKeyboard()
      return []
    },
    build: () => templateOf(plan),
    ...keeping(templateId.value),
    done: '模板保存成功',
    // What was written since goes into the same template.
    keepRest: ({ found: [id] = [] }) => void (templateId.value = id ?? ''),
    async refused({ why }) {
      const known = why === 'refused' && templateId.value ? await loadTemplates() : undefined
      // Somebody has deleted it: the next tap keeps a new one.
      if (known?.success && !known.data.rows.some(({ id }) => id === templateId.value)) templateId.value = ''
    },
  }))

  return { submit, reject, keepTemplate }
}
