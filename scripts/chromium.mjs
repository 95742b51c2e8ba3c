import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

// The whole browser draws a toolbar of its own for each phone of a test, which costs as much as the app.
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']

const runs = file => {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

const find = () =>
  process.env.CHROMIUM_PATH ??
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap(folder => names.map(name => join(folder, name)))
    .find(runs)

/** A Chromium of this machine; installs Debian's when it may, else says how to get one. */
export function chromiumPath() {
  const there = find()
  if (there) return there
  const install = ['apt-get', ['install', '-y', '-qq', 'chromium-headless-shell', 'fonts-noto-cjk']]
  if (process.getuid?.() === 0 && runs('/usr/bin/apt-get')) {
    console.log('Installing Chromium ...')
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'ignore' })
    execFileSync(install[0], install[1], {
      stdio: 'ignore',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
    const installed = find()
    if (installed) return installed
  }
  console.error(
    'The journeys need Chromium. Install it ("sudo apt-get install chromium-headless-shell fonts-noto-cjk" on Debian), or name one in CHROMIUM_PATH.',
  )
  process.exit(1)
}
