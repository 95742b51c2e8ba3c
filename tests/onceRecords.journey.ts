/*
 * Describes deeds on lasting records, such as contracts, proofs of skill, bans, doors and devices,
 * and hands them to doneOnce, with one door also going to toldTruly. The counts read the sandbox
 * and often look for a changed field instead of a longer list, because lifting a ban or binding a
 * device alters a record that is already there. The two tests at the end lose an answer, open the
 * form again and change what it says, one for a contract and one for a door.
 */
import { expect, it } from 'vitest'
import { glance, state, switchSandbox, useSandbox, type Phone } from './harness'
import { doneOnce, toldTruly } from './once'
import {
  accept,
  card,
  fromMenu,
  openRow,
  openWithoutMenu,
  photographPaper,
  pick,
  press,
  scan,
  sendUnanswered,
  signedIn,
  startAgain,
  type,
  writeContract,
} from './steps'

useSandbox()

/**
 * A part that is still null gives 0. The test may return the field itself, as with an attachment
 * id: a filled one counts, a missing or empty one does not.
 */
const count = (part: string, test: (record: Record<string, string>) => unknown) => async () =>
  ((await state<Record<string, string>[] | null>(part)) ?? []).filter(test).length

interface Member {
  account: string
  team?: { id: string; companyName?: string }
}
/**
 * Takes all people together, so a deed shows as one person more who fits the test, whoever that
 * is.
 */
const countPeople = (test: (person: Member) => unknown) => async () =>
  (await state<{ people: Member[] }>('')).people.filter(test).length

/**
 * Used both by the team that shows what it has learnt and by the supervisor who lifts the ban, so
 * the two see the same list.
 */
const openBarredTeams = (phone: Phone) =>
  openWithoutMenu(phone, 'pages/quorlin/count/contractorCount/contractorCountList?pageType=1&POOL=FORBIDDEN')

const helmet = '013000000000001'

const openDoor = (phone: Phone) => openWithoutMenu(phone, 'pages/quorlin/smartLock/addDoor')
async function writeDoor(phone: Phone) {
  await openDoor(phone)
  await openRow(phone, '部门')
  // A locator is looked up anew at each use. This one therefore finds the dialog of the department
  // first and later that of the city, although it is defined once.
  const dialog = phone.page.getByRole('dialog')
  await dialog.getByText('云溪供电公司').first().click()
  await openRow(phone, '城市编号')
  // The order goes from the province over the city to the district and must be kept, because each
  // choice narrows the next.
  for (const region of ['湖南省', '长沙市', '岳麓区'])
    await dialog.getByRole('radio', { name: region }).click()
  await type(phone, '请输入场景/变电站', '青岚变')
  await type(phone, '请输入场景内定位', '配电室')
  await type(phone, '请输入设备编号', '7')
  await pick(phone, '类型', '环网柜')
}
/** Who comes to the door again lets everybody open it. */
async function writeOpenDoor(phone: Phone) {
  // Everything but the right to open stays as writeDoor leaves it, so the two doors have the same
  // place and number and differ in this single point.
  await writeDoor(phone)
  await pick(phone, '是否鉴权', '否')
}
/**
 * While the sandbox holds nothing about locks, the doors are taken to be 13. The last test then
 * expects 14.
 */
const countDoors = async () => (await state<{ doors: unknown[] } | null>('locks'))?.doors.length ?? 13

toldTruly([
  {
    name: 'a door is registered again with other rights',
    as: 'director',
    // Registers the same door with the ordinary rights and waits for the success message, so it is
    // stored before the deed itself is sent.
    async alike(phone) {
      await writeDoor(phone)
      await press(phone, '提交')
      await phone.sees('添加成功')
    },
    open: writeOpenDoor,
    send: phone => press(phone, '提交'),
    path: 'POST /smartDevice/zhihui/zhFixedAssets/add',
    says: '添加成功',
    count: countDoors,
    keeps: '青岚变',
  },
])

doneOnce([
  {
    name: 'a team at work wins another contract',
    as: 'leader',
    async open(phone) {
      // The first team is the one that count looks at too. Both must go by the same position, or
      // the new contract would be missed.
      const [team] = await state<{ id: string }[]>('outsideTeams')
      await openWithoutMenu(phone, `pages/comm/contract?teamID=${team!.id}`)
      await writeContract(phone)
    },
    send: phone => press(phone, '保存'),
    path: 'teamId/materials',
    says: '保存成功',
    // Only the contracts of the first team are counted, so the number of teams plays no part.
    count: async () => (await state<{ contracts: unknown[] }[]>('outsideTeams'))[0]!.contracts.length,
  },
  {
    name: 'somebody leaves a team',
    as: 'outside',
    async open(phone) {
      await phone.tap('我的')
      await phone.tap('个人档案')
      await phone.at('pages/comm/userInfo')
      await phone.tap('退出队伍')
    },
    send: phone => accept(phone, '确定退出该队伍吗'),
    path: 'team_workers/_batch/_delete',
    says: '退出队伍成功',
    count: countPeople(({ team }) => !team),
  },
  {
    name: 'a proof of skill is handed in',
    as: 'member',
    async open(phone) {
      await phone.tap('我的')
      await phone.tap('个人信息完善')
      await phone.at('pages/comm/addUserDataZQ')
      await phone.tap('新增资料')
      await phone.page.waitForTimeout(glance)
      await photographPaper(phone)
    },
    send: phone => press(phone, '确定'),
    path: 'quv-otp/person_evidences',
    says: '保存成功',
    // Gathers the proofs of all people into one list, so a second copy is seen without knowing who
    // handed it in. With no papers yet the count is 0.
    count: async () =>
      Object.values((await state<Record<string, { evidences: unknown[] }> | null>('papers')) ?? {}).flatMap(
        ({ evidences }) => evidences,
      ).length,
  },
  {
    name: 'a proof of skill is withdrawn',
    as: 'member',
    async open(phone) {
      await phone.tap('我的')
      await phone.tap('个人信息完善')
      await phone.at('pages/comm/addUserDataZQ')
      await press(phone, '作废')
    },
    send: phone => accept(phone, '确定作废该证明吗'),
    path: 'person_evidences/evidenceId',
    says: '操作成功',
    // A withdrawn proof stays in the list and is only marked as no longer valid. The length of the
    // list would therefore show nothing, and the invalid ones are counted instead.
    count: async () =>
      Object.values(await state<Record<string, { evidences: { valid: boolean }[] }>>('papers'))
        .flatMap(({ evidences }) => evidences)
        .filter(({ valid }) => !valid).length,
  },
  {
    name: 'somebody barred shows what he has learnt',
    as: 'worker4',
    async open(phone) {
      await fromMenu(phone, '人员负面清单', 'pages/quorlin/nameList/personNegative')
      await card(phone, '孙宁', '停岗中').getByRole('button', { name: '记录上传' }).first().click()
      await photographPaper(phone)
    },
    send: phone => press(phone, '确定'),
    path: 'enclosure/negativeId',
    says: '提交成功',
    count: count('negatives', ({ examAttachmentId }) => examAttachmentId),
  },
  {
    name: 'somebody barred may work again',
    as: 'supervisor',
    async open(phone) {
      await fromMenu(phone, '人员负面清单', 'pages/quorlin/nameList/personNegative')
      await card(phone, '孙宁', '停岗中').getByRole('button', { name: '解除停岗状态' }).click()
    },
    // Lifting the ban is confirmed in a dialog, so the press in open changes nothing yet. The
    // entry stays in the list, and its changed state is what is counted.
    send: phone => accept(phone, '把此人解除负面清单'),
    path: 'extra/negative/negativeId',
    says: '已解除',
    count: count('negatives', ({ state }) => state === 'RESUME_WORK'),
  },
  {
    name: 'a barred team shows what it has learnt',
    as: 'outside',
    async open(phone) {
      await openBarredTeams(phone)
      await press(phone, '整顿')
      // Showing the paper does not lift the ban. The count below asks for an attachment on an
      // entry that is still STOP_WORK, so an entry released by mistake would not count.
      await photographPaper(phone)
    },
    send: phone => press(phone, '确定'),
    path: 'enclosure/negativeId',
    says: '上传成功',
    count: count('negatives', ({ examAttachmentId, state }) => examAttachmentId && state === 'STOP_WORK'),
  },
  {
    name: 'a barred team may work again',
    as: 'supervisor',
    async open(phone) {
      await openBarredTeams(phone)
      await press(phone, '解禁')
    },
    // The result is read from the pool of the team and not from the list of bans, since a team may
    // work again when it has left FORBIDDEN.
    send: phone => accept(phone, '是否解除当前队伍负面清单'),
    path: 'extra/negative/negativeId',
    says: '解除成功',
    count: count('outsideTeams', ({ pool }) => pool !== 'FORBIDDEN'),
  },
  {
    name: 'a company may work again',
    as: 'supervisor',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/quorlin/nameList/enterpriseNegativeDetail?DATA_ID=K1')
      await press(phone, '解除')
    },
    send: phone => accept(phone, '解除负面清单'),
    path: 'new_negative/del',
    says: '解除成功',
    count: count('companyNegatives', ({ state }) => state === 'RESUME_WORK'),
  },
  {
    name: 'an entry of the blacklist is released',
    as: 'supervisor',
    async open(phone) {
      await fromMenu(phone, '人员黑名单', 'pages/quorlin/nameList/personBlackList')
      await card(phone, '待发布').first().getByRole('button', { name: '解除' }).click()
    },
    send: phone => accept(phone, '进行解除操作'),
    path: 'blackId/type',
    says: '已解除',
    count: count('blacklist persons', ({ releaseState }) => releaseState === '2'),
  },
  {
    name: 'a vehicle gets its device',
    as: 'director',
    async open(phone) {
      await phone.tap('工作台')
      await phone.tap('车辆登记')
      await phone.tap('查询')
      await card(phone, '云A10001').getByRole('button', { name: '绑定' }).click()
      const button = phone.page.getByRole('dialog').getByRole('button', { name: '扫码' })
      await button.waitFor()
      // The button being visible is not enough here; the test waits a little longer before it
      // clicks and scans.
      await phone.page.waitForTimeout(300)
      // The scan gets a function instead of a label, so that the button of this dialog is the one
      // clicked.
      await scan(phone, () => button.click(), '860000000000017')
    },
    send: phone => phone.tap('确认'),
    path: 'gps/_bind',
    says: '绑定成功',
    count: count('cars', ({ gpsImei }) => gpsImei === '860000000000017'),
  },
  {
    name: 'somebody changes the company',
    as: 'leader',
    async open(phone) {
      const { people } = await state<{ people: { id: string; discriminator: string }[] }>('')
      // Finds the person by kind, since the id is not fixed here. The sandbox must hold one, or
      // the line fails.
      const { id } = people.find(({ discriminator }) => discriminator === 'SERVICE_PERSON')!
      await openWithoutMenu(phone, `pages/comm/selectContractor?operType=1&constructionMode=2&personId=${id}`)
      await phone.page.locator('.pick-row', { hasText: '宏远' }).first().click()
      await press(phone, '确定')
    },
    // Changing the company leaves the person without a team of the new one. The count therefore
    // wants the company name 宏远 but no team id, and members of a 宏远 team are left out.
    send: phone => accept(phone, '确定变更为该承包商'),
    path: 'company_workers',
    says: '操作成功',
    count: countPeople(({ team }) => team?.companyName?.includes('宏远') && !team.id),
  },
  {
    name: 'a door is registered',
    as: 'director',
    open: writeDoor,
    async send(phone) {
      await press(phone, '提交')
      // Nothing on a door tells who has registered it.
      await accept(phone, '是刚才提交的吗')
    },
    path: 'zhFixedAssets/add',
    // This service has no means to know a second copy.
    troubles: ['loseAnswer'],
    says: '添加成功',
    count: countDoors,
  },
  {
    name: 'a helmet gets its owner',
    as: 'director',
    async open(phone) {
      await openWithoutMenu(
        phone,
        `pages/into/wmq/applianceDetail/views/bindUser/bindUser?applianceId=${helmet}`,
      )
      await type(phone, '请输入用户账号', 'worker1')
    },
    send: phone => press(phone, '保存'),
    path: 'userAccountBinding',
    troubles: ['loseAnswer'],
    says: '操作成功',
    // A tool counts only when it is this helmet and worker1 is its owner, so a binding to another
    // account gives no success. Without any tools the count is 0.
    count: async () =>
      (await state<{ tools: Record<string, string>[] } | null>('tools'))?.tools.filter(
        ({ id, userAccount }) => id === helmet && userAccount === 'worker1',
      ).length ?? 0,
  },
])

it('a contract that was added after a lost answer is sent by itself', async () => {
  // Reads the same first team whose form is opened below.
  const contracts = async () =>
    (await state<{ id: string; contracts: unknown[] }[]>('outsideTeams'))[0]!.contracts.length
  const phone = await signedIn('leader')
  const [team] = await state<{ id: string }[]>('outsideTeams')
  const before = await contracts()
  const open = () => openWithoutMenu(phone, `pages/comm/contract?teamID=${team!.id}`)
  await open()
  await writeContract(phone)
  // For a while nobody can tell whether it has arrived.
  await switchSandbox({
    loseAnswer: [
      { path: 'teamId/materials', times: 1 },
      { path: 'teamId/contracts', times: 1 },
    ],
  })
  await press(phone, '保存')
  // The contract has to be in the sandbox before the test goes on. Polling waits for that, as the
  // answer that would tell is lost on purpose.
  await expect.poll(contracts).toBe(before + 1)
  await phone.sees('请求失败')
  // After the restart the app can rely only on what it kept on the phone to know that something
  // was sent.
  await startAgain(phone)
  await open()
  await writeContract(phone)
  await press(phone, '保存')
  // The first save after the restart only settles the old contract: the app reports that it had
  // arrived and that the new one was not sent.
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  // The second save then sends the new contract by itself.
  await press(phone, '保存')
  await phone.sees('保存成功')
  // One contract from before the loss and one from after it. before + 1 would mean that the new
  // one was lost, before + 3 that the old one was sent again.
  expect(await contracts()).toBe(before + 2)
})

it('a door whose number was changed after a lost answer and a new start of the app is registered once', async () => {
  const phone = await signedIn('director')
  const before = await countDoors()
  await writeDoor(phone)
  // The pattern after the press names the list of doors, so the lookup is affected as well as the
  // registration.
  await sendUnanswered(phone, /zhFixedAssets\/add/, () => press(phone, '提交'), /zhFixedAssets\/list/)
  await openDoor(phone)
  // Only the number is typed again, so the other fields must have been kept from the first
  // attempt. Number 8 instead of 7 makes the form differ from the door that arrived.
  await type(phone, '请输入设备编号', '8')
  await press(phone, '提交')
  await accept(phone, '是刚才提交的吗')
  await phone.sees('此前已提交成功，之后修改的内容没有提交')
  // The door with number 7 is the only new one: saying yes to the question settles the attempt,
  // and number 8 is not registered as a second door.
  expect(await countDoors()).toBe(before + 1)
})
