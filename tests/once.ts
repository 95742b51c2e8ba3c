import { expect, it } from 'vitest'
import { state, switchSandbox, type Phone } from './harness'
import { setClock, shown, signedIn, startAgain } from './steps'

/** The applications of a kind that went out; those with an outcome are decided. */
export const countCommands = (defineKey: string, outcome?: string) => async () =>
  (await state<{ defineKey: string; processInstanceId?: string; outcome?: string }[]>('workflow')).filter(
    each => each.defineKey === defineKey && each.processInstanceId && (!outcome || each.outcome === outcome),
  ).length

type Trouble = 'loseAnswer' | 'twice'

/** Something that must be done once, whatever the network does with its request. */
export interface Deed {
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
        await switchSandbox({ [trouble]: { path, times: 1, writes: true } })
        await send(phone)
        await phone.sees(says)
        expect((await count()) - before).toBe(more)
      },
    )
}

/** Something that the server refuses, or never hears of, while a record that looks alike is there. */
interface Refused extends Pick<Deed, 'name' | 'as' | 'home' | 'open' | 'send' | 'path' | 'says' | 'count'> {
  /** Leaves the record that looks alike: an older one, or a colleague's. Else the deed itself is done before. */
  alike?: (phone: Phone) => Promise<unknown>
  /** What was typed or chosen, and has to be there still. */
  keeps: string
}

const troubles = {
  refused: ['fail', '暂不受理'],
  'never arrived': ['loseRequest', /请求失败|网络/],
} as const

/** Nobody reads "done" of what was refused or never arrived, and all that was written is still there. */
export function toldTruly(
  deeds: Refused[],
  kinds = Object.keys(troubles) as (keyof typeof troubles)[],
): void {
  it.each(deeds)(`$name: ${kinds.join(', ')}`, async deed => {
    const { as, home, open, send, path, says, count, alike, keeps } = deed
    await setClock(0, { reset: true })
    const phone = await signedIn(as, home)
    if (alike) await alike(phone)
    else {
      await open(phone)
      await send(phone)
      await phone.sees(says)
      await startAgain(phone)
    }
    await open(phone)
    const before = await count()
    for (const kind of kinds) {
      const [trouble, told] = troubles[kind]
      const met = { path, writes: true, message: '暂不受理' }
      await switchSandbox({ fail: null, loseRequest: null, [trouble]: met })
      await send(phone)
      await phone.page.getByText(told).locator('visible=true').first().waitFor()
      expect(await phone.page.getByText(says).locator('visible=true').count()).toBe(0)
      expect(await count()).toBe(before)
      const written = await phone.page
        .locator('input, textarea')
        .evaluateAll(fields => fields.map(field => (field as HTMLInputElement).value))
      expect([...written, await phone.page.locator('body').innerText()].join('\n')).toContain(keeps)
      // A dialog may follow once the page has asked how things stand.
      await phone.settled()
      const understood = shown(phone, '[role=alertdialog] .yes')
      if (await understood.count()) await understood.click()
    }
  })
}
