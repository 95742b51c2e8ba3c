/*
 * Follows photos that the Android camera writes into a folder outside the app, from there into the
 * album of the account that took them. The tests put files into that folder themselves, while the
 * app is ended, and then look at three things: the message after the start, the album, and what is
 * left in the folder. A refused `Filesystem.writeFile` plays the full phone, and it has to be
 * lifted before the app can take the files over.
 */
import { mkdir, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { Refused } from './phone/native'
import { signedIn } from './steps'

useSandbox()

it('puts a photo into the album that was taken while Android had ended the app, and keeps no copies of others', async () => {
  const phone = await signedIn('director', undefined, new InstalledPhone('android'))
  const folder = join(phone.handset.disk.folder('EXTERNAL'), 'Pictures')
  await mkdir(folder, { recursive: true })
  const picture = await phone.page.screenshot({ type: 'jpeg' })
  const photos = () => phone.page.locator('.tile img')

  const openAlbum = async () => {
    await phone.tap('快捷操作')
    await phone.tap('相册')
    await phone.at('pages/quorlin/photo/photograph')
  }
  const copies = () => readdir(folder)

  await openAlbum()
  // One that the app has got is kept once.
  const shutter = () => phone.page.getByRole('button', { name: '拍照' }).locator('visible=true')
  await phone.choose(() => shutter().click(), 'photo.jpg', 'image/jpeg', picture)
  await expect.poll(() => photos().count()).toBe(1)
  // The album has the photo now, so its copy in the folder must be gone.
  await expect.poll(copies).toEqual([])

  // One for which there was no room is still there after the next.
  phone.handset.faults.set(
    'Filesystem.writeFile',
    new Refused('No space left on device', 'OS-PLUG-FILE-0013'),
  )
  await phone.choose(() => shutter().click(), 'photo.jpg', 'image/jpeg', picture)
  await phone.sees('手机存储空间不足')
  phone.handset.faults.clear()
  await phone.choose(() => shutter().click(), 'photo.jpg', 'image/jpeg', picture)
  await expect.poll(() => photos().count()).toBe(2)
  // Three were taken, two are in the album, and the refused one waits in the folder.
  await expect.poll(async () => (await copies()).length).toBe(1)

  // Android writes another photo, and the app that asked for it is gone. Once before, its user had left the camera.
  await phone.kill()
  await writeFile(join(folder, 'JPEG_20260102_030405_1.jpg'), picture)
  // An empty file, which must be removed without counting as a photo.
  await writeFile(join(folder, 'JPEG_20260102_030400_2.jpg'), '')
  await phone.start()
  // Two are found: the one refused earlier and the one written while the app was ended. With the
  // two already in the album this makes the four expected below.
  await phone.sees('2张照片已存入随手拍相册')
  await phone.tap('知道了')
  expect(await copies()).toEqual([])
  await openAlbum()
  await expect.poll(() => photos().count()).toBe(4)

  // On such a phone the next photos are taken inside the app.
  await shutter().click()
  await phone.at('pages/comm/h5Camera')
  // The same locator now finds the button of the camera page, as it takes only what is visible.
  await shutter().click()
  await phone.at('pages/quorlin/photo/photograph')
  await expect.poll(() => photos().count()).toBe(5)
})

it('keeps a photo that could not be put into the album yet for the one who took it', async () => {
  const phone = await signedIn('director@@', undefined, new InstalledPhone('android'))
  const folder = join(phone.handset.disk.folder('EXTERNAL'), 'Pictures')
  await mkdir(folder, { recursive: true })
  const picture = await phone.page.screenshot({ type: 'jpeg' })
  await phone.kill()
  await writeFile(join(folder, 'JPEG_20260102_030405_1.jpg'), picture)
  const full = new Refused('No space left on device', 'OS-PLUG-FILE-0013')
  // Set before the start, so the photo is found but can't be stored, and has to wait in the
  // folder.
  phone.handset.faults.set('Filesystem.writeFile', full)
  await phone.start()
  await phone.sees('手机存储空间不足')
  phone.handset.faults.clear()

  // Changes the account and then starts the app anew, since photos left behind are looked for at
  // the start. The member must hear nothing of them; the director gets his one photo.
  const becomes = async (account: string) => {
    await phone.tap('我的')
    await phone.tap('退出登录')
    await phone.at('pages/comm/login')
    await phone.signIn(`${account}@@`)
    await phone.at('pages/comm/home')
    await phone.settled()
    await phone.restart()
    await phone.at('pages/comm/home')
    await phone.settled()
  }
  await becomes('member')
  expect(await phone.page.getByText('照片已找回').count()).toBe(0)
  await becomes('director')
  await phone.sees('1张照片已存入随手拍相册')
})
