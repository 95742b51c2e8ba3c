import { get, post, withQuery } from '@/common/httpServiceZQ'
import { toast } from '@/platform/ui'
import { codeText, type CodeLike } from './code'
import { valued, type Operation } from './operation'
import { done, failed, foundOf, listOf, refusalIn, type Result } from './result'

// A command is the record that a business process decides about: a plan, a change of one, a person.

const planProcesses = [
  'PLAN_PUBLISH',
  'PLAN_RISKLEVEL_CHANGES',
  'WEEKLY_PLAN_PUBLISH',
  'TIMELY_PLAN_PUBLISH',
  'DAILY_PLAN_PUBLISH',
  'BATCH_PLAN_PUBLISH',
  'PLAN_INSPECTION_ARRANGE',
  'WEEKLY_PLAN_INSPECTION_ARRANGE',
  'VIOLATION_APPEAL',
  'VIOLATION_CORRECT',
  'VIOLATION_CLOSE',
  'TICKET_SIGN',
]

const processPath = (defineKey: string) =>
  `/${planProcesses.includes(defineKey) ? 'quv-pla' : 'quv-otp'}/commons/process_defines/defineKey`
const commandsPath = (defineKey: string) => `${processPath(defineKey)}/commands`

export interface Command {
  id: CodeLike
  command?: Record<string, unknown>
  viewMap?: Record<string, unknown>
  [member: string]: unknown
}

/** A command as one record: its own members lie over those for display. */
export const flatCommand = ({
  command,
  viewMap,
  ...rest
}: Command): Record<string, unknown> & { id: string } => ({
  ...rest,
  ...viewMap,
  ...command,
  id: codeText(rest.id),
})

/**
 * Whether the papers that came with an application hold; nothing while it is open. What they say of themselves was
 * written before anybody decided. `num` is the list of the to-do tab that it stands in: in the last one all are refused.
 */
export const isInForce = ({ valid }: Command, num?: string): boolean | undefined =>
  num === '0' ? undefined : num !== '2' && (valid as boolean | undefined)

export async function batchGetCommands(defineKey: string, ids: string[]): Promise<Result<Command[]>> {
  const path = withQuery(`${commandsPath(defineKey)}/_batch/_get`, { _method: 'put', defineKey })
  return listOf(await post<Command[] | undefined>(path, ids))
}

export const getCommand = async (defineKey: string, commandId: string): Promise<Result<Command>> =>
  foundOf(
    await get<Command | undefined>(
      withQuery(`${commandsPath(defineKey)}/commandId`, { commandId, defineKey }),
    ),
  )

export const updatePlanPublishCommand = (commandId: string, command: object): Promise<Result<unknown>> =>
  post(
    withQuery(`${commandsPath('PLAN_PUBLISH')}/commandId`, {
      commandId,
      defineKey: 'PLAN_PUBLISH',
      _method: 'put',
    }),
    {
      ...command,
    },
  )

// --- starting a process ----------------------------------------------------------------------------------------------

/** Leaves a record with the server, and gives the id of its command. Nobody decides about it before it is committed. */
export async function createCommand(defineKey: string, record: object): Promise<Result<string>> {
  const path = withQuery(processPath(defineKey), { defineKey })
  const created = refusalIn(await post<{ id?: CodeLike } | undefined>(path, { ...record }))
  if (!created.success) return created
  const id = codeText(created.data?.id)
  if (id) return done(id)
  toast('提交失败，请重试')
  return failed('refused', '')
}

const commitCommand = (defineKey: string, commandId: string, body: object = {}): Promise<Result<unknown>> =>
  post(
    withQuery(`${commandsPath(defineKey)}/commandId/_state/_committed`, {
      commandId,
      defineKey,
      _method: 'put',
    }),
    { ...body },
  )

/**
 * What `useSend` needs to start a process: creates a command, commits it, and gives its id. What belongs to the record is
 * sent in between, under that id. Only the command of this try can have begun.
 */
export const starting = <W extends object>(
  defineKey: string,
  {
    recordOf = record => record,
    bodyOf,
    between = async () => done(),
  }: {
    /** What the command is made of, where more goes out than that. */
    recordOf?: (record: W) => object
    bodyOf?: (record: W, commandId: string) => object
    between?: (commandId: string, record: W) => Promise<Result<unknown>>
  } = {},
): Operation<W, string> => ({
  async send(record, learn) {
    const prepare = async () => {
      const created = await createCommand(defineKey, recordOf(record))
      const prepared = created.success ? await between(created.data, record) : created
      return prepared.success ? created : prepared
    }
    const first = await prepare()
    // The refusal can be meant for the second copy of a request. Nobody sees what wasn't committed: it is made anew.
    const created = !first.success && first.why === 'refused' ? await prepare() : first
    if (!created.success) return created
    await learn({ commandId: created.data })
    const committed = refusalIn(await commitCommand(defineKey, created.data, bodyOf?.(record, created.data)))
    return committed.success ? created : committed
  },
  before: () => [],
  traces: async (_, { commandId }) =>
    commandId
      ? valued(await getCommand(defineKey, commandId), command =>
          command.processInstanceId ? commandId : undefined,
        )
      : done([]),
  makes: true,
})
