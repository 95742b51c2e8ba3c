import { newPhone, switchSandbox, type Phone } from './harness'

export async function signedIn(account: string): Promise<Phone> {
  const phone = await newPhone()
  await phone.signIn(account)
  await phone.at('pages/comm/home')
  await phone.closeMessages()
  return phone
}

/** A row of a form that opens a picker. */
export const openRow = ({ page }: Phone, row: string): Promise<void> =>
  page.getByRole('button', { name: row }).locator('visible=true').first().click()

export async function pick(phone: Phone, row: string, choice: string): Promise<void> {
  await openRow(phone, row)
  const dialog = phone.page.getByRole('dialog').locator('visible=true').last()
  await dialog.getByRole('button', { name: choice }).first().click()
}

export const type = ({ page }: Phone, field: string, text: string): Promise<void> =>
  page.getByPlaceholder(field).locator('visible=true').fill(text)

/** The next time in a wheel of the open date picker: 3 the hour, 4 the minute. */
export async function turnWheel({ page }: Phone, column: number): Promise<void> {
  const wheel = page.locator('.van-picker-column').locator('visible=true').nth(column)
  await wheel.locator('.van-picker-column__item--selected + li').click()
  await page.waitForTimeout(400)
}

/** Nine in the morning of tomorrow, and so many minutes later: an hour before or after is the same day. */
export async function setClock(minutes = 0): Promise<void> {
  const nine = new Date()
  nine.setHours(33, minutes, 0, 0)
  await switchSandbox({ clockAhead: nine.getTime() - Date.now() })
}
