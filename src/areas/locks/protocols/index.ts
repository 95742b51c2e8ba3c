import { First } from './first'
import { Four } from './four'
import type { LockProtocol } from './protocol'
import { Three } from './three'
import { Two } from './two'

export type { LockProtocol, Reading } from './protocol'

/** By the category that a padlock's code names. */
export const protocols: Readonly<Record<string, () => LockProtocol>> = {
  '01': First,
  '02': Two,
  '03': Three,
  '04': Four,
}
