/*
 * Describes work on site, such as filing a violation, uploading stage photos or opening a padlock,
 * as deeds for doneOnce and toldTruly, and plays two more cases of a violation by hand. In a deed,
 * open leads a phone to the point before sending, send does the last step, and count reads the
 * sandbox, so the outcome is judged by what was stored as well as by the message on the page. The
 * violation and the appeal are constants because the cases with a second phone build on them, and
 * the single tests reuse the violation's open and count.
 */
import { expect, it } from 'vitest'
import { glance, photograph, state, useSandbox, type Phone } from './harness'
import { dayOf, takeStartPhotos } from './daySteps'
import { doneOnce, toldTruly, type Deed } from './once'
import {
  accept,
  addViolation,
  card,
  openWithoutMenu,
  photographPaper,
  pick,
  press,
  scan,
  sendInVain,
  sendUnanswered,
  setClock,
  signedIn,
  startAgain,
  type,
  writeViolation,
} from './steps'
import { openFiled, record } from './visitSteps'

useSandbox()

interface Fieldwork {
  supervisions: unknown[]
  inspections: { violations?: unknown[] }[]
  records: { state: number; violationList?: unknown[] }[]
}
const fieldwork = () => state<Fieldwork>('fieldwork')
/**
 * A part that is still null is read as an empty list and gives 0 instead of an error. The test may
 * return any value: a device with a receiver counts because the receiver is truthy.
 */
const countOf = (part: string, test: (record: Record<string, unknown>) => unknown) => async () =>
  ((await state<Record<string, unknown>[] | null>(part)) ?? []).filter(test).length

/** Files a visit, and opens it to be changed. */
async function openOwn(phone: Phone) {
  await phone.tap('待办')
  await card(phone, '更换跌落式熔断器').getByRole('button', { name: '执行' }).click()
  await phone.at(record)
  await type(phone, '请输入领导要求', '加强监护')
  await photograph(phone, '督导附件', 1)
  await press(phone, '提交')
  // Waits until the app has left the form, so that opening the filed visit cannot overtake its
  // submission.
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  await openFiled(phone)
}
const violation: Deed = {
  name: 'a violation comes to a supervision that is filed already',
  as: 'leader',
  async open(phone) {
    await openOwn(phone)
    await writeViolation(phone, '擅自变更现场安全措施', '接地线移到了 22 号杆')
  },
  send: phone => press(phone, '保存'),
  path: 'createViolation',
  says: '提交成功',
  // Adds up the lists of all records, and a record without a list adds nothing. A second copy
  // would therefore be noticed on whichever record it landed.
  count: async () => (await fieldwork()).records.flatMap(each => each.violationList ?? []).length,
}
const appeal: Deed = {
  name: 'headquarters hears an appeal',
  as: 'supervisor',
  async open(phone) {
    await openWithoutMenu(phone, 'pages/quorlin/illegal/illegalCountry')
    await card(phone, '高处作业').getByRole('button', { name: '申诉' }).click()
    await type(phone, '请输入申诉说明', '当时已挂好安全带')
    await photographPaper(phone)
  },
  send: phone => press(phone, '确定'),
  path: '_appeal',
  says: '申请成功',
  count: countOf('workflow', command => command.defineKey === 'VIOLATION_APPEAL_LEADER'),
}

/** At the photos of a stage that is reported, or before it is. */
async function openStage(phone: Phone, work: string, button: string) {
  await card(phone, work).getByRole('button', { name: button }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
}
doneOnce([
  violation,
  {
    name: 'a filed visit is changed',
    as: 'leader',
    async open(phone) {
      await openOwn(phone)
      await type(phone, '请输入领导要求', '每日复查')
    },
    send: phone => press(phone, '提交'),
    path: 'updateSupervisionRecord',
    says: '提交成功',
    // Splitting gives one piece more than there are occurrences: 1 while the text is nowhere in
    // the fieldwork, 2 once it is stored. Only the difference between two readings means anything.
    count: async () => JSON.stringify(await fieldwork()).split('每日复查').length,
  },
  {
    name: "a member's photos come to a stage",
    as: 'member',
    async open(phone) {
      await openStage(phone, '跌落式', '开工')
      await takeStartPhotos(phone)
    },
    send: phone => press(phone, '上传'),
    path: 'workers/_start',
    says: '上传成功',
    // The searched text ends in an opening quote, so it matches only a list with at least one id;
    // an empty list is written as [] and is passed over. With no such worker the result is 1, with
    // one it is 2. A second photo in the same list would not change it.
    count: async () =>
      JSON.stringify((await dayOf('跌落式')).workers).split('ticketAttachmentIds":["').length,
  },
  {
    name: 'photos come to a stage that is reported',
    as: 'director',
    async open(phone) {
      await openStage(phone, '低压接户线消缺', '继续作业')
      await phone.page.getByRole('button', { name: '开工 08:12' }).click()
      await photograph(phone, '票卡单', 1)
    },
    send: phone => press(phone, '增补'),
    path: 'upload/planFileId',
    says: '增补成功',
    // Counts the ids themselves, so a photo that was stored twice in the list would show. A day
    // without the list counts as 0.
    count: async () =>
      ((await dayOf('低压接户线消缺')).ticketAttachmentIds as string[] | undefined)?.length ?? 0,
  },
  {
    name: 'an inspection is filed whose only photos are those of its violation',
    as: 'auditor',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('检查结果录入')
      await phone.sees('示例省')
      await pick(phone, '被检单位', '安全监察部')
      await addViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
    },
    send: phone => press(phone, '提交'),
    path: '/quv-pla/inspections',
    says: '提交成功',
    // An inspection with a missing or empty list is left out, so one that arrived without its
    // violation does not count as filed.
    count: async () => (await fieldwork()).inspections.filter(({ violations }) => violations?.length).length,
  },
  {
    name: 'a visit to a team is planned',
    as: 'leader',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('督导计划管理')
      await card(phone, '顾长河', '已计划督导数2').getByRole('button', { name: '计划' }).click()
      await phone.tap('下班组')
      await phone.tap('安全监察部')
      await phone.page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
    },
    send: phone => accept(phone, '进行督导安排'),
    path: 'supervisionCommand/create',
    says: '添加成功',
    count: async () => (await fieldwork()).supervisions.length,
  },
  {
    name: 'a helmet is bound',
    as: 'director',
    async open(phone) {
      await phone.sees('开工')
      await phone.tap('快捷操作')
      await phone.page.waitForTimeout(glance)
    },
    // The scan belongs to sending here, not to open: no further button is pressed after it.
    send: phone => scan(phone, '设备绑定', 'AQM0003'),
    path: 'bindDevice',
    says: '绑定成功',
    count: countOf('devices', device => device.receiver),
  },
  appeal,
  {
    name: 'a padlock is opened',
    as: 'director',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/quorlin/smartLock/menu_lock')
      await scan(phone, '开锁', 'YXSJ01A7C3E9')
    },
    // The message about the opened lock comes before the restart, because the deed counts the log
    // of the opening and not the opening itself. Restarting earlier could interrupt the unlocking.
    async send(phone) {
      await accept(phone, '是否进行解锁')
      await phone.sees('开锁成功')
      // What is still to be sent goes out at the start.
      await startAgain(phone)
      // Leaves a second for the log to go out after the start, before the openings are counted.
      await phone.page.waitForTimeout(1000)
    },
    path: 'recordOpenLockLog',
    // This service has no means to know a second copy.
    troubles: ['loseAnswer'],
    says: '工作台',
    count: async () => (await state<{ openings?: unknown[] } | null>('locks'))?.openings?.length ?? 0,
  },
  {
    name: 'a padlock comes to a door',
    as: 'director',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/quorlin/smartLock/gmDetail?id=D1')
      await scan(phone, '扫码绑定或解绑锁具', 'YXSJ01A7C3F0')
    },
    send: phone => press(phone, '绑定'),
    path: 'bindLock',
    says: '绑定成功',
    // Counts locks that have a door, not locks as such, so binding one that is already in the list
    // still raises the number by one.
    count: async () =>
      (await state<{ locks: { doorId?: string }[] }>('locks')).locks.filter(lock => lock.doorId).length,
  },
])

/**
 * Both cases below use this for alike, since their own open already lets a second phone send the
 * rival entry.
 */
const nothing = async () => undefined
toldTruly(
  [
    {
      ...violation,
      name: 'a violation of a filed visit, after another phone told of the same person in the same words',
      alike: nothing,
      // The first phone only fills in its violation. The second then files one with the same words
      // under another heading, so the sandbox holds an entry that resembles the first phone's but
      // is not its own.
      async open(phone) {
        await violation.open(phone)
        const second = await signedIn('leader')
        await openFiled(second)
        await writeViolation(second, '约时停、送电', '接地线移到了 22 号杆')
        await press(second, '保存')
        await second.sees('提交成功')
      },
      keeps: '接地线移到了 22 号杆',
    },
    {
      ...appeal,
      name: 'an appeal to headquarters, after another phone appealed with another reason',
      alike: nothing,
      // Both phones stand at the form before either sends. The second gives another reason and
      // goes first, so the reason under keeps is still the one that waits on the first phone.
      async open(phone) {
        await appeal.open(phone)
        const second = await signedIn('supervisor')
        await appeal.open(second)
        await type(second, '请输入申诉说明', '视频不是本单位的')
        await press(second, '确定')
        await second.sees('申请成功')
      },
      keeps: '当时已挂好安全带',
    },
  ],
  ['refused'],
)

it('a violation that was corrected after it had arrived is told as filed, and its page can be left', async () => {
  await setClock(0, { reset: true })
  const phone = await signedIn(violation.as)
  await violation.open(phone)
  await sendInVain(phone, /createViolation/, () => press(phone, '保存'), /getViolation|violationId/)
  // The text now names pole 21 instead of 22, so this save is no plain repetition. The app has to
  // say that the violation was filed before and cannot be changed here, and still let the user go
  // back to the record.
  await type(phone, '请输入违章具体情况', '接地线移到了 21 号杆')
  await press(phone, '保存')
  await accept(phone, '该违章此前已提交，不能在此修改')
  await phone.at(record)
  // This is the whole number and not a difference, so it relies on records that hold no violation
  // at the start.
  expect(await violation.count()).toBe(1)
})

it('a violation that arrived without an answer is no duplicate of itself after the app was killed', async () => {
  await setClock(0, { reset: true })
  const phone = await signedIn(violation.as)
  await violation.open(phone)
  await sendUnanswered(phone, /createViolation/, () => press(phone, '保存'), /getViolation/)
  await openFiled(phone)
  // The unfinished violation is offered again when the visit is reopened, and it is saved with its
  // words unchanged. That must end in the ordinary success message and a count of 1, not in a hint
  // that somebody else filed the same.
  await phone.tap('有一条违章未填完，继续填写')
  await press(phone, '保存')
  await phone.sees('提交成功')
  expect(await violation.count()).toBe(1)
})
