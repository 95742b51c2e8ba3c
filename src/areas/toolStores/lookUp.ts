/*
 * Asks the tool server which tools match an id, in the name of the tool user.
 */
import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import type { Result } from '@/common/result'
import type { StoreTool } from './rows'

/**
 * Even a successful reply may be null or lack its list, so callers have to allow for both.
 */
type Found<T> = Promise<Result<{ data?: T[] | null } | null>>

/** Tools in store that a scanned text can mean. */
export const lookUp = <T extends StoreTool>(id: string, quiet = false): Found<T> =>
  asToolUser(userId =>
    toolServer.get('/into/api/common/appliance/list', { id, inProcess: 0, userId }, { quiet }),
  )
