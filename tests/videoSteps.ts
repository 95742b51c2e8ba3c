import { expect } from 'vitest'
import type { Phone } from './harness'
import { openWithoutMenu } from './steps'

export const player = 'pages/comm/gbplayer'

/** The helmet of a site where work is under way. */
export async function openVideo(phone: Phone): Promise<void> {
  await openWithoutMenu(phone, 'pages/quorlin/daily/dailySearch?keyword=河口村 1 号')
  await phone.page.getByRole('button', { name: '视频设备' }).first().dblclick()
  await phone.at(player)
  await phone.sees('设备电量：86%')
}

/** The picture has to be there before it can be captured. */
export async function capture(phone: Phone, choice: string): Promise<void> {
  const { page } = phone
  await expect
    .poll(async () => {
      await page.getByRole('button', { name: '截图' }).click()
      await page.waitForTimeout(600)
      return page.getByText(choice, { exact: true }).isVisible()
    })
    .toBe(true)
  await phone.tap(choice)
}
