/*
 * Keeps one plan's team together with the helmet code of each member, from the first reading
 * through scanning and unbinding to the submission. A member carries `devCode`, what the screen
 * holds, beside `stored`, the server's side; where the two differ there is an unsubmitted change.
 * The draft, the question on leaving and the submission all go by that difference. Scanning and
 * unbinding alter `team.data` alone, and `submit` is what sends bindings to the server.
 */
import { valued } from '@/common/operation'
import { done } from '@/common/result'
import { draftOf, dropDraft, useDraft } from '@/composables/useDraft'
import { useLeaveQuestion } from '@/composables/useLeaveQuestion'
import { useLoaded } from '@/composables/useLoaded'
import { useSend } from '@/composables/useSend'
import { scanCode } from '@/platform/scan'
import { toast } from '@/platform/ui'
import { bindHelmets, getHelmets } from './calls'
import { areWorn, getTeam, helmetIn, withHelmet, withStored, type Member } from './helmets'

/** Helmets by their wearers. */
type Changes = Record<string, string>

/** Who of a day's team wears which helmet. Changes stay here until they are submitted. */
export function useHelmets(planId: string, scanned = '') {
  const draft = `helmets ${planId}`
  const team = useLoaded(async () => {
    const reply = await getTeam(planId)
    if (!reply.success) return reply
    const kept = draftOf<Changes>(draft) ?? {}
    // The draft goes over the fresh reply. The test is `in` and not truthiness, because an empty
    // code in the draft is an unbinding and has to come back too.
    const members = reply.data.reduce(
      (all, { perId }) => (perId in kept ? withHelmet(all, perId, kept[perId]!) : all),
      reply.data,
    )
    // Asked after the draft was laid over, so a draft that equals what the server has by now comes
    // back without a message.
    if (members.some(({ devCode, stored }) => devCode !== stored)) toast('已恢复上次未提交的内容')
    // A code handed in with the page goes to the first member of the list, over whatever the draft
    // put there.
    const [director] = members
    const devCode = helmetIn(scanned)
    return done(devCode ? withHelmet(members, director!.perId, devCode) : members)
  })
  const changes = (): Changes =>
    Object.fromEntries(
      (team.data ?? [])
        .filter(({ devCode, stored }) => devCode !== stored)
        .map(({ perId, devCode }) => [perId, devCode]),
    )
  const isChanged = () => Object.keys(changes()).length > 0
  // `changes` is empty both before the team is loaded and when nothing differs; the last function
  // tells these two apart.
  const { forget } = useDraft(draft, changes, isChanged, undefined, () => !!team.data)
  const change = (with_: (team: Member[]) => Member[]) => (team.data = with_(team.data ?? []))

  async function refresh(): Promise<void> {
    const reply = await getHelmets(planId)
    if (reply.success) change(members => withStored(members, reply.data))
  }

  async function scan({ perId }: Member): Promise<void> {
    const text = await scanCode()
    if (!text) return
    const devCode = helmetIn(text)
    if (devCode) change(members => withHelmet(members, perId, devCode))
    else toast(`绑定失败。二维码信息：${text}。}`, { duration: 10_000 })
  }
  const unbind = ({ perId }: Member) => change(members => withHelmet(members, perId, ''))

  const submit = useSend(() => ({
    // All are sent at once: those that somebody else has bound meanwhile are among them.
    async build() {
      const known = await getHelmets(planId)
      if (!known.success) return known
      change(members => withStored(members, known.data))
      // Members without a helmet are left out, so an unbinding shows in the list by the member's
      // absence.
      const worn = (team.data ?? []).filter(({ devCode }) => devCode)
      return done(worn.map(({ perId, perName, devCode }) => ({ perId, perName, devCode })))
    },
    send: worn => bindHelmets(planId, worn),
    // Helmets that nobody has changed are there, whether or not the server takes them.
    before: () => (isChanged() ? [] : undefined),
    traces: async worn => valued(await getHelmets(planId), stored => areWorn(stored, worn)),
    done: '绑定成功',
    then() {
      void dropDraft(draft)
      // What was sent counts as stored at once, so `isChanged` turns false even if the reading
      // that follows fails.
      change(members => members.map(member => ({ ...member, stored: member.devCode })))
      return refresh()
    },
    refused: ({ why }) => why === 'refused' && refresh(),
  }))

  useLeaveQuestion(isChanged, {
    content: '安全帽绑定还没有提交，确定离开吗？',
    stay: '继续绑定',
    leaving: forget,
  })
  return { team, refresh, scan, unbind, submit }
}
export type Helmets = ReturnType<typeof useHelmets>
