import { get, post, withQuery } from '@/common/httpServiceZQ'
import { codeText, type CodeLike } from './code'
import { foundOf, listOf, type Result } from './result'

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
  'TICKET_SIGN',
]

const commandsPath = (defineKey: string) =>
  `/${planProcesses.includes(defineKey) ? 'quv-pla' : 'quv-otp'}/commons/process_defines/defineKey/commands`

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
