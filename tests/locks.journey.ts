/*
 * Takes one padlock code from binding to opening, through the screens a director uses. The door
 * must be registered first, since the code is bound on its detail page, and the binding comes
 * before both attempts to open. The stored doors and openings are compared at the end, when a
 * refused and a successful attempt have been made.
 */
import { expect, it } from 'vitest'
import { state, switchSandbox, useSandbox } from './harness'
import { openRow, openWithoutMenu, pick, scan, signedIn, type } from './steps'

useSandbox()

interface Locks {
  doors: Record<string, unknown>[]
  openings: Record<string, unknown>[]
}

it(
  'a door is registered, gets a padlock, and its openings are on record, also a failed one',
  { timeout: 120_000 },
  async () => {
    const phone = await signedIn('director')
    const menu = 'pages/quorlin/smartLock/menu_lock'
    await openWithoutMenu(phone, menu)
    const { page } = phone

    await phone.tap('添加柜门')
    await phone.at('pages/quorlin/smartLock/addDoor')
    await openRow(phone, '部门')
    await page.getByRole('dialog').getByText('云溪供电公司').first().click()
    await openRow(phone, '城市编号')
    for (const region of ['湖南省', '长沙市', '岳麓区'])
      await page.getByRole('dialog').getByRole('radio', { name: region }).click()
    await type(phone, '请输入场景/变电站', '青岚变')
    await type(phone, '请输入场景内定位', '配电室')
    await type(phone, '请输入设备编号', '7')
    await pick(phone, '类型', '环网柜')
    await phone.sees('湖南省-长沙市-岳麓区-青岚变配电室#7')
    // Two quick clicks must file one door. The comparison of `known.doors` further down proves it,
    // because `toMatchObject` also compares the length of arrays.
    await page.getByRole('button', { name: '提交', exact: true }).dblclick()
    await phone.at(menu)

    await phone.tap('柜门列表')
    await phone.tap('青岚变配电室#7_环网柜')
    await phone.at('pages/quorlin/smartLock/gmDetail')
    await phone.sees('锁具(0)')
    const code = 'YXSJ01A7C3F0'
    await scan(phone, '扫码绑定或解绑锁具', code)
    await phone.tap('绑定')
    await phone.sees('锁具(1)')
    await page.goBack()
    await phone.at('pages/quorlin/smartLock/gmList')
    await page.goBack()
    await phone.at(menu)

    // The refusal lasts until it is set back to null, so it has to be lifted before the second
    // attempt with the same code.
    await switchSandbox({ padlocks: 'refuses' })
    await scan(phone, '开锁', code)
    await phone.tap('确定')
    await phone.sees(`开锁失败请联系管理员${code}`)
    await switchSandbox({ padlocks: null })
    await scan(phone, '开锁', code)
    await phone.tap('确定')
    await phone.sees('开锁成功,剩余电量为：95')
    // The message on the phone may come before the record is stored, hence the poll. The failed
    // attempt counts too: one refused and one opened make 2.
    await expect.poll(async () => (await state<Locks>('locks')).openings.length).toBe(2)
    const known = await state<Locks>('locks')
    // The three regions chosen one after another end in a single code, 430104 for 岳麓区.
    expect(known.doors.filter(({ scene }) => scene === '青岚变')).toMatchObject([
      { cityCode: '430104', needAuthorization: 1, longitude: expect.any(Number) },
    ])
    // The order matters: the failed attempt comes first and is checked for its code alone, the
    // successful one also for charge and place.
    expect(known.openings).toMatchObject([
      { qrCode: code },
      {
        qrCode: code,
        electricity: 95,
        longitude: expect.any(Number),
        location: expect.stringContaining('示例省'),
      },
    ])
  },
)
