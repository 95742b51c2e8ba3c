import { same, type Code } from '@/common/code'
import { batchGetCommands, getCommand, type Command } from '@/common/commands'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { listed, type Operation } from '@/common/operation'
import { done, failed, foundOf, together, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { getApplications } from '@/common/workflowTasks'
import type { FormField } from '@/components/form/fields'
import { holds } from '@/composables/changes'
import { getViolators, type Violator } from './record'

// A violator's life: what he can do in each state, and what it takes.

/** What is written about a violation, and what proves it. */
interface Statement {
  reason?: string
  content?: string
  closeContent?: string
  correctMeasures?: string
  correctImmediately?: boolean
  startsTime?: string
  endTime?: string
  attachmentIds?: MediaItem[]
  examAttachmentIds?: MediaItem[]
  educationAttachmentIds?: MediaItem[]
}
interface Proof {
  key: 'attachmentIds' | 'examAttachmentIds' | 'educationAttachmentIds'
  title: string
  upload: string
  /** How the history calls it. */
  shown: string
}
interface Application {
  name: string
  defineKey: string
  /** Where the violator lists what was applied for. */
  keys: 'appealBusinessKeys' | 'correctBusinessKeys' | 'closeBusinessKeys'
  path: string
  /** The line that has to be filled in. */
  text: 'reason' | 'content' | 'closeContent'
  fields: FormField<Statement>[]
  proofs: Proof[]
}

const must = (label: string, key: Application['text']): FormField<Statement> => ({
  kind: 'long',
  length: 0,
  label,
  key,
  must: true,
  lack: `${label}不能为空!`,
})

export const applications = {
  appeal: {
    name: '申诉',
    defineKey: 'VIOLATION_APPEAL',
    keys: 'appealBusinessKeys',
    path: '_appeal?_method=put',
    text: 'reason',
    fields: [must('描述', 'reason')],
    proofs: [{ key: 'attachmentIds', title: '申诉照片', upload: 'BRR_PRO_APPEAL', shown: '附件' }],
  },
  correct: {
    name: '整改',
    defineKey: 'VIOLATION_CORRECT',
    keys: 'correctBusinessKeys',
    path: '_correct?_method=put',
    text: 'content',
    fields: [
      { kind: 'switch', label: '立即整改', key: 'correctImmediately' },
      { kind: 'date', label: '整改开始时间', key: 'startsTime' },
      { kind: 'date', label: '整改结束时间', key: 'endTime' },
      must('整改情况', 'content'),
      { kind: 'long', label: '整改措施', key: 'correctMeasures', length: 0 },
    ],
    proofs: [{ key: 'attachmentIds', title: '整改附件', upload: 'BRR_PRO_REPAIR', shown: '附件' }],
  },
  close: {
    name: '闭环',
    defineKey: 'VIOLATION_CLOSE',
    keys: 'closeBusinessKeys',
    path: '_close',
    text: 'closeContent',
    fields: [must('描述', 'closeContent')],
    proofs: [
      { key: 'examAttachmentIds', title: '考核资料', upload: 'BRR_PRO_ACCESS', shown: '考核附件' },
      { key: 'educationAttachmentIds', title: '教育资料', upload: 'BRR_PRO_EDU', shown: '教育附件' },
    ],
  },
} satisfies Record<string, Application>

export type Applying = keyof typeof applications
export type Step = Applying | 'withdraw'
export const applying = Object.keys(applications) as Applying[]
export const stepName = (step: Step): string => (step === 'withdraw' ? '撤回' : applications[step].name)

/** In the order in which they are offered. What was closed or revoked is over. */
const steps: Record<string, Step[]> = {
  COMMITTED: ['appeal', 'correct'],
  APPEALING: ['withdraw'],
  CONFIRMED: ['correct'],
  COMPLETED: ['close'],
}
export const appealsLeft = ({ appealFrequency }: { appealFrequency?: Code }): number =>
  Math.trunc(Number(appealFrequency)) || 0
export const stepsOf = (violator: Pick<Violator, 'state' | 'appealFrequency'>): Step[] =>
  (steps[violator.state ?? ''] ?? []).filter(step => step !== 'appeal' || appealsLeft(violator) > 0)

/** An appeal can be decided about as long as the violator waits for it. */
export const isUnderReview = (state = ''): boolean => ['APPEALING', 'COMMITTED'].includes(state)

// --- applying ------------------------------------------------------------------------------------------------------

export function newStatement(step: Applying): Statement {
  const { text, proofs } = applications[step]
  return { [text]: '', ...Object.fromEntries(proofs.map(({ key }) => [key, []])) }
}
export const statementFields = (step: Applying, proven: boolean): FormField<Statement>[] => [
  ...applications[step].fields,
  ...applications[step].proofs.map(({ key, title }): FormField<Statement> => ({
    kind: 'media',
    label: title,
    key,
    count: 9,
    must: proven,
    lack: `${title}不能为空!`,
  })),
]

const idsOf = (step: Applying, violator: Pick<Violator, Application['keys']>): string[] =>
  (violator[applications[step].keys] ?? '').split(',').filter(Boolean)

/** What goes out: the words, and the ids of the files. */
type Sent = Record<string, unknown>

export async function sentOf(step: Applying, form: Statement): Promise<Result<Sent>> {
  const { fields, proofs } = applications[step]
  const sent: Sent = Object.fromEntries(fields.map(({ key }) => [key, form[key]]))
  const among = proofs.flatMap(({ key }) => form[key] ?? [])
  for (const { key, upload } of proofs) {
    const ids = await uploadNew(form[key] ?? [], upload, { plain: true, among })
    if (!ids.success) return ids
    sent[key] = ids.data
  }
  return done(sent)
}

/** The words and the files are kept with an application; the rest may be. */
function isOne(step: Applying, { command = {} }: Command, sent: Sent): boolean {
  const { text, proofs } = applications[step]
  const kept = [text, ...proofs.map(({ key }) => key), ...Object.keys(command)]
  return holds(command, Object.fromEntries(Object.entries(sent).filter(([name]) => kept.includes(name))))
}

/** The violator applies, or an officer in his place. Both can be at it, and a second appeal would be used up. */
export function applyingFor(step: Applying, violator: Violator): Operation<Sent> {
  const { path, defineKey, proofs } = applications[step]
  const { violationId, personId } = violator
  return {
    send: statement =>
      post(withQuery(`/quv-pla/violations/violationId/${path}`, { violationId }), {
        personId,
        ...statement,
        ...(step === 'correct' && { submissionControl: true }),
      }),
    before: () => [],
    async traces(statement) {
      const reply = await getViolators(violationId)
      if (!reply.success) return reply
      const now = reply.data.find(each => same(each.personId, personId))
      const known = idsOf(step, violator)
      const added = now ? idsOf(step, now).filter(id => !known.includes(id)) : []
      const found = await together<Command[]>(...added.map(id => getCommand(defineKey, id)))
      const alike = listed(
        found,
        each => each.id,
        command => isOne(step, command, statement),
      )
      // Without files of its own it can be what the other one has written, in the same words.
      const isOwn = proofs.some(({ key }) => (statement[key] as string[]).length)
      if (!alike.success || !alike.data.length || isOwn) return alike
      const own = await getApplications(1, 20, { [defineKey]: defineKey })
      return own.success ? done(alike.data.filter(id => own.data.items.some(each => same(each.id, id)))) : own
    },
    makes: true,
  }
}

// --- what was applied for ----------------------------------------------------------------------------------------------

export const getHistory = (step: Applying, violator: Violator): Promise<Result<Command[]>> =>
  together<Command[]>(...idsOf(step, violator).map(id => getCommand(applications[step].defineKey, id)))

const outcomes: Record<string, string> = { REVOKED: '失败', COMPLETED: '成功' }
export const outcomeOf = (step: Applying, { state }: Command): string =>
  applications[step].name + (outcomes[state as string] ?? '提交审核')

/** What was written on the one that nobody has decided about yet. Only an appeal changes the violator's state at once. */
export async function waitingText(step: Applying, violator: Violator): Promise<string | undefined> {
  if (step === 'appeal') return undefined
  const history = await getHistory(step, violator)
  const waiting = history.success && history.data.findLast(({ state }) => !outcomes[state as string])
  return waiting ? String(waiting.command?.[applications[step].text] ?? '') : undefined
}

export const appealOf = (violator: Pick<Violator, Application['keys']>): string | undefined =>
  idsOf('appeal', violator).at(-1)

/** The appeal as its process knows it. */
export async function getAppeal(id: string | undefined): Promise<Result<Command>> {
  if (!id) return failed('unsent', '')
  const reply = await batchGetCommands(applications.appeal.defineKey, [id])
  return reply.success ? foundOf(done(reply.data[0])) : reply
}
