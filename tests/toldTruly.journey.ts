/*
 * Checks corrections of violations and entries of the blacklist for what happens when two people
 * act on the same record. The two corrections are described once as objects and run through both
 * doneOnce and toldTruly, so a change to their steps affects both suites. The other journeys let a
 * second phone act first and then look at what the slower one is told.
 */
import { expect, it } from 'vitest'
import { switchSandbox, useSandbox, type Phone } from './harness'
import { countCommands, doneOnce, toldTruly } from './once'
import {
  accept,
  card,
  confirm,
  fromMenu,
  openRow,
  openWithoutMenu,
  photographPaper,
  press,
  signedIn,
  startAgain,
  type,
} from './steps'

useSandbox()

const ownViolation =
  'pages/comm/illegalDetails?id=VA000000000000000000000000000008&personId=P0000000000000000000000000000002'
/**
 * Leaves a complete form that is not sent. Member and officer both use it, so their corrections of
 * the same violation carry the same words.
 */
async function writeCorrection(phone: Phone) {
  await openWithoutMenu(phone, ownViolation)
  await press(phone, '整改')
  await type(phone, '请输入整改情况', '已补设围栏')
  await photographPaper(phone)
}

const toHeadquarters = {
  name: 'a correction for headquarters, in the words of one that was sent back',
  as: 'supervisor',
  async open(phone: Phone) {
    await openWithoutMenu(phone, 'pages/quorlin/illegal/illegalCountry')
    // Picks a correction that was returned, so an earlier one already exists for this violation.
    await card(phone, '整改退回').getByRole('button', { name: '整改' }).click()
    // Each row opens a picker whose preset time is accepted as it is.
    for (const row of ['整改开始时间', '整改结束时间']) {
      await openRow(phone, row)
      await confirm(phone)
    }
    await type(phone, '请输入整改情况反馈', '已重新交底')
    await photographPaper(phone)
  },
  send: (phone: Phone) => press(phone, '确定'),
  path: 'leader/violations/violationId/_correct',
  says: '申请成功',
  count: countCommands('VIOLATION_CORRECT_LEADER'),
}
const byViolator = {
  name: 'what a violator has put right',
  as: 'member',
  open: writeCorrection,
  send: (phone: Phone) => press(phone, '确定'),
  path: '_correct',
  says: '整改申请成功',
  count: countCommands('VIOLATION_CORRECT'),
}
doneOnce([toHeadquarters, byViolator])

const nothing = async () => undefined
toldTruly([
  { ...toHeadquarters, alike: nothing, keeps: '已重新交底' },
  {
    ...byViolator,
    name: `${byViolator.name}, after his officer told it in the same words`,
    alike: nothing,
    // The officer's correction is stored after the member has written his own and before he sends
    // it. Finding the same words on the server thus does not prove that the member's was accepted.
    async open(phone) {
      await writeCorrection(phone)
      const officer = await signedIn('officer')
      await writeCorrection(officer)
      await press(officer, '确定')
      await officer.sees('整改申请成功')
    },
    keeps: '已补设围栏',
  },
])

it('who goes on writing what he has put right reads that his officer has told it, and loses nothing', async () => {
  const phone = await signedIn('member')
  await writeCorrection(phone)
  const officer = await signedIn('officer')
  await writeCorrection(officer)
  await press(officer, '确定')
  await officer.sees('整改申请成功')
  // What the member wrote has to survive the restart as well as the officer's submission.
  await startAgain(phone)
  await openWithoutMenu(phone, ownViolation)
  await press(phone, '整改')
  await accept(phone, '已有一条整改正在审核')
  // The short limit ends an attempt after one second if the field is missing, where Playwright's
  // own wait could last far longer.
  await expect
    .poll(() => phone.page.getByPlaceholder('请输入整改情况').inputValue({ timeout: 1000 }))
    .toBe('已补设围栏')
})

it('whoever publishes an entry that a colleague has released reads why he cannot', async () => {
  const open = async (phone: Phone) => {
    await fromMenu(phone, '人员黑名单', 'pages/quorlin/nameList/personBlackList')
    await card(phone, '待发布').first().waitFor()
  }
  const [first, second] = [await signedIn('supervisor'), await signedIn('supervisor')]
  await open(first)
  // Both lists must show the entry as unpublished before either phone changes it.
  await open(second)
  // The same word names the button and appears in the question that has to be accepted.
  const change = async (phone: Phone, to: string) => {
    await card(phone, '待发布').first().getByRole('button', { name: to }).click()
    await accept(phone, `进行${to}操作`)
  }
  await change(second, '解除')
  await second.sees('已解除')
  // Fixes the server's refusal for the first phone. It is set only after the release went through,
  // because both changes are sent to the same path.
  await switchSandbox({ fail: { path: 'blackId/type', message: '该记录不能发布' } })
  await change(first, '发布')
  await first.sees('该记录不能发布')
})
