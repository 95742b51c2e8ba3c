/*
 * Describes three deeds, two for a team that is admitted again and one for the patrol of a store,
 * and hands them to doneOnce with a way to the form, a step that sends it and a count of what was
 * stored.
 */
import { openTeam } from './companySteps'
import { state, useSandbox } from './harness'
import { countCommands, doneOnce, type Deed } from './once'
import { accept, inFooter, press } from './steps'
import { beginPatrol } from './toolSteps'

useSandbox()

const admission: Deed = {
  name: 'a team is admitted again',
  as: 'leader',
  async open(phone) {
    await openTeam(phone)
    await phone.tap('重新准入')
    await phone.at('pages/comm/ranksEstablish')
  },
  send: phone => inFooter(phone).getByRole('button', { name: '保存' }).click(),
  path: '_committed',
  says: '保存成功',
  count: countCommands('OUT_TEAM_PERMIT'),
}
doneOnce([
  admission,
  {
    ...admission,
    name: 'its application is written down',
    path: 'commons/process_defines',
    troubles: ['twice'],
  },
  {
    name: 'a store is patrolled',
    as: 'director',
    open: beginPatrol,
    // The press alone does not finish the deed: the page asks whether this patrol is the one just
    // submitted, and send has to confirm it.
    async send(phone) {
      await press(phone, '创建巡视')
      await accept(phone, '是刚才提交的吗')
    },
    path: 'createStationInspection',
    // This service has no means to know a second copy.
    troubles: ['loseAnswer'],
    says: '创建成功',
    count: async () => (await state<{ patrols: unknown[] }>('tools')).patrols.length,
  },
])
