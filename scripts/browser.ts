import { chromium, type Browser, type Page } from 'playwright-core'
import { chromiumPath } from './chromium.mjs'

/** Chromium as a phone: its camera and microphone work, and may be used. */
export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
    executablePath: chromiumPath(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  })

/** From now on nothing on the page gets to run, not even what says farewell. */
export async function stopScripts(page: Page): Promise<void> {
  const client = await page.context().newCDPSession(page)
  await client.send('Emulation.setScriptExecutionDisabled', { value: true })
}
