/*
 * Takes photos into the album inside the app, ends the app, and makes an inspection from some of
 * those that are still there. The number of pictures is followed from page to page, from the
 * camera through the album to the form. A second, short test opens a film whose file does not
 * exist.
 */
import { expect, it } from 'vitest'
import { useSandbox } from './harness'
import { openWithoutMenu, signedIn, startAgain } from './steps'

useSandbox()

it('keeps photos that are taken one after the other, also when the app is killed, and makes an inspection of them', async () => {
  const phone = await signedIn('supervisor')
  const open = async (what: string) => {
    await phone.tap('快捷操作')
    await phone.tap(what)
    await phone.at('pages/quorlin/photo/photograph')
  }
  await open('拍照')
  for (const saved of [1, 2, 3]) {
    await phone.page.getByRole('button', { name: '拍照' }).click()
    await phone.sees(`已保存 ${saved} 张`)
  }
  await startAgain(phone)
  await open('相册')
  const { page } = phone
  const photos = page.locator('.tile img')
  await expect.poll(() => photos.count()).toBe(3)

  await page.locator('[data-button="selectPhotos"]').click()
  await page.getByRole('checkbox', { name: '照片' }).first().click()
  await page.getByRole('checkbox', { name: '照片' }).last().click()
  // The label counts chosen and present photos: the first and the last of three are ticked.
  await phone.tap('生成检查记录（2/3）')
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  const section = page.locator('section.card', { has: page.getByRole('heading', { name: '现场采集' }) })
  await expect.poll(() => section.locator('img').count()).toBe(2)

  // A form takes more of them from the album.
  await section.getByRole('button', { name: '更多' }).click()
  await phone.tap('随手拍相册')
  await phone.at('pages/quorlin/photo/photograph')
  // The middle one, which the form does not have yet, so its section grows from two pictures to
  // three.
  await page.getByRole('checkbox', { name: '照片' }).locator('visible=true').nth(1).click()
  await phone.tap('确定')
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await expect.poll(() => section.locator('img').count()).toBe(3)
})

it('says that a film is no longer there', async () => {
  const phone = await signedIn('supervisor')
  await openWithoutMenu(phone, 'pages/quorlin/videoPage?filePath=gone.mp4')
  await phone.sees('视频无法播放')
})
