import { expect, it } from 'vitest'
import { state, switchSandbox, type Phone } from './harness'
import { setClock, signedIn } from './steps'

/** The applications of a kind that went out; those with an outcome are decided. */
export const countCommands = (defineKey: string, outcome?: string) => async () =>
  (await state<{ defineKey: string; processInstanceId?: string; outcome?: string }[]>('workflow')).filter(
    each => each.defineKey === defineKey && each.processInstanceId && (!outcome || each.outcome === outcome),
  ).length

type Trouble = 'loseAnswer' | 'twice'

/** Something that must be done once, whatever the network does with its request. */
interface Deed {
  name: string
  as: string
  /** Where the app begins for somebody who isn't admitted yet. */
  home?: string
  /** Up to the tap that sends it. */
  open: (phone: Phone) => Promise<unknown>
  send: (phone: Phone) => Promise<unknown>
  path: string
  /** What the network does; both where nothing is said. */
  troubles?: Trouble[]
  /** What the user reads afterwards. */
  says: string
  /** How many of it the servers hold. */
  count: () => Promise<number>
  /** How many more there are afterwards, where it isn't one. */
  more?: number
}

/** Each deed once with its answer lost, and once with its request delivered twice. */
export function doneOnce(deeds: Deed[], kinds: Trouble[] = ['loseAnswer', 'twice']): void {
  for (const trouble of kinds)
    it.each(deeds.filter(({ troubles }) => troubles?.includes(trouble) ?? true))(
      `$name (${trouble})`,
      async ({ as, home, open, send, path, says, count, more = 1 }) => {
        // The plans of that day are under way.
        await setClock(0, { reset: true })
        const phone = await signedIn(as, home)
        await open(phone)
        const before = await count()
        await switchSandbox({ [trouble]: { path, times: 1 } })
        await send(phone)
        await phone.sees(says)
        expect((await count()) - before).toBe(more)
      },
    )
}
