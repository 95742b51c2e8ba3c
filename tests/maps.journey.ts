/*
 * Follows a director from the map to a plan, a track and a phone number, and a supervisor who
 * picks a place by name for an inspection; the weather and a slow track are looked at as well.
 * Marks on the canvas are reached by computed taps, the rest by visible text. Where the network
 * matters, requests are watched or held back before the step that sends them.
 */
import { expect, it } from 'vitest'
import { find, onMap } from '../sandbox/world/city'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { openWithoutMenu, signedIn, type } from './steps'

useSandbox()

/** Marks are drawn, so a finger has to know where: so many metres east and north of the middle, at the first scale. */
async function tapMark({ page }: Phone, east: number, north: number): Promise<void> {
  const { x, y, width, height } = (await page.locator('canvas').locator('visible=true').boundingBox())!
  // Metres to a pixel, at the latitude of the map's middle, with degrees turned into radians for
  // the cosine. On the equator it would be about 25.2, so 1720 metres would be some 68 pixels;
  // further from it a pixel covers less ground. The scale is fixed, so the map must not have been
  // moved or zoomed before the tap.
  const metres = (78_271.5 * Math.cos((onMap([0, 0])[1] * Math.PI) / 180)) / 2 ** 11.6
  const badge = 15
  // Screen y grows downwards, so north is subtracted. The badge lifts the finger another 15
  // pixels, above the point itself.
  await page.touchscreen.tap(x + width / 2 + east / metres, y + height / 2 - north / metres - badge)
  await page.waitForTimeout(glance)
}

it("leads from the map to a site's plan, its director's phone and its track", async () => {
  const phone = await signedIn('director')
  await phone.tap('全景')
  await phone.sees('5 项作业')
  // The marks come with the next drawing.
  await phone.page.waitForTimeout(1500)
  await tapMark(phone, 1720, 2040)
  await phone.sees('10kV 联络开关检修')

  await phone.tap('点击查看')
  await phone.at('pages/quorlin/daily/dailySearchMap')
  await phone.sees('青峰乡 10kV 峰南线 7 号杆')
  await phone.page.goBack()

  await phone.at('pages/quorlin/locationH5')
  await phone.tap('轨迹')
  await phone.at('pages/comm/trajectoryUserApp')
  await phone.page.getByRole('button', { name: '轨迹点' }).click()
  await phone.sees('何平')
  await phone.page.goBack()

  await phone.at('pages/quorlin/locationH5')
  // Listening starts before the tap, or a quick request would be over unnoticed.
  const asked = phone.page.waitForRequest(/_encrypted_phone/)
  await phone.tap('电话')
  await asked
})

it('a place picked by its name arrives in the inspection', async () => {
  const phone = await signedIn('supervisor')
  // Without a position from the phone the form has nothing to fill in, which makes the user go and
  // search for the place.
  await switchSandbox({ position: null })
  await phone.tap('待办')
  const card = phone.page.locator('article', { hasText: '河口村 1 号台区' })
  await card.getByRole('button', { name: '执行' }).click()
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await phone.tap('还没有定位信息')
  await phone.at('pages/quorlin/vqMap/vqSelLocation')
  // Nobody has chosen anything yet.
  await phone.tap('确定')
  await phone.sees('请选择定位信息')
  await type(phone, '输入搜索地点', '河口村')
  await phone.tap('搜索')
  await phone.sees('云溪市云溪镇河口村')
  await phone.tap('确定')
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await phone.sees('云溪市云溪镇河口村')

  await photograph(phone, '现场采集', 1)
  await phone.tap('提交')
  const filed = async () => {
    const { inspections } = await state<{ inspections: Record<string, unknown>[] }>('fieldwork')
    return inspections.find(each => each.state === 'COMPLETED')
  }
  // Until an inspection is completed `filed` gives undefined and the poll goes on. The coordinate
  // is stored as text, its two numbers joined by a comma, and must be that of the place found, as
  // the phone had none.
  await expect.poll(filed, { timeout: 10_000 }).toMatchObject({ signCoordinate: find('河口村')!.join() })
})

it("shows four days' weather of the city", async () => {
  const phone = await signedIn('director')
  await phone.page.getByRole('button', { name: '多云' }).click()
  await phone.at('pages/quorlin/weather/forecasts')
  await phone.sees('云溪')
  expect(await phone.page.locator('article', { hasText: '风力' }).count()).toBe(4)
})

it('a track that is still on its way is not told as missing', async () => {
  const phone = await signedIn('director')
  // A gate: the route holds the track's request until `arrive` is called. The promise runs its
  // function at once, so the empty one is replaced before anything can call it.
  let arrive = () => {}
  const arrived = new Promise<void>(resolve => (arrive = resolve))
  await phone.page.route(/findGisByPlanId/, async route => {
    await arrived
    await route.continue()
  })
  const asked = phone.page.waitForRequest(/findGisByPlanId/)
  await openWithoutMenu(phone, 'pages/comm/trajectoryUserApp?planId=A2000000000000000000000000000005')
  // The absence of the message means something only while the request is under way, so the check
  // waits for it to be sent and comes before `arrive`.
  await asked
  await phone.sees('轨迹范围')
  expect(await phone.page.getByText('当日没有轨迹').count()).toBe(0)
  arrive()
  await phone.page.getByRole('button', { name: '轨迹点' }).waitFor()
})
