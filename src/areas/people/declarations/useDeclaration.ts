/*
 * Loads one declaration and derives the state of its page. The command, the task's records and,
 * only when appointing, its variables are fetched together; the papers kept on the phone are then
 * read under the task id found in the records. Outcome and candidates are computed from what was
 * loaded, and candidates also follow edits to papers.
 */
import { computed, ref } from 'vue'
import { getCommand, type Command } from '@/common/commands'
import { done, together } from '@/common/result'
import { useLoaded } from '@/composables/useLoaded'
import {
  candidatesOf,
  modeOf,
  outcomes,
  type Declared,
  type DeclarationTask,
  type Paper,
  type TaskRecord,
  type Variables,
} from './record'
import { getRecords, getVariables, papersOf } from './variables'

/** A declaration as it stands: who is declared, what the reviewers wrote, and results that wait on this phone. */
export function useDeclaration(task: DeclarationTask) {
  const mode = modeOf(task)
  const papers = ref<Record<string, Paper>>({})

  const loaded = useLoaded(async () => {
    const reply = await together<[Command, TaskRecord[], Variables | undefined]>(
      getCommand('PERSON_TCTP_DECLARE', task.businessKey),
      getRecords(task),
      mode === 'appointment' ? getVariables(task.taskInstanceId) : Promise.resolve(done(undefined)),
    )
    if (!reply.success) return reply
    const [{ command }, records, variables] = reply.data
    const known = (command?.tctps ?? []) as Declared[]
    // The task's own list comes before the command's, and its fields win in the merge. A known
    // entry without a title matches on the person alone.
    const declared = (task.data.tctps ?? known).map(each => ({
      ...known.find(({ personId, title = each.title }) => personId === each.personId && title === each.title),
      ...each,
    }))
    // Papers are kept under this id, so the caller must save and drop them with the same one.
    const taskId = records[1]?.taskId ?? task.taskInstanceId
    papers.value = papersOf(taskId, declared)
    return done({ declared, records, taskId, results: variables?.personTctpPermitResult })
  })

  const outcome = computed(() => {
    const { auditType, auditTypeId } = task
    if (mode !== 'reading') return undefined
    if (auditTypeId) return { auditType, auditTypeId }
    return outcomes[loaded.data?.records.at(-1)?.variableMap?.operation ?? '']
  })

  const candidates = computed(() => {
    const { declared = [], records = [], results } = loaded.data ?? {}
    return candidatesOf(declared, mode, records, results, papers.value, outcome.value)
  })

  return {
    mode,
    loaded,
    papers,
    outcome,
    candidates,
    exam: computed(() => loaded.data?.records[0]?.variableMap?.examArrangement),
  }
}
