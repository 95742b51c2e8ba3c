import { chromium, type Browser } from 'playwright-core'
import { chromiumPath } from './chromium.mjs'

/** Chromium as a phone: its camera and microphone work, and may be used. */
export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
    executablePath: chromiumPath(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  })
