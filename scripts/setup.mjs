import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { phoneFolder, phoneSettings } from './phoneApp.mjs'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
process.chdir(root)

export const bin = name => join(root, 'node_modules', '.bin', name)

const changed = path => (existsSync(path) ? statSync(path).mtimeMs : 0)

const newest = path =>
  existsSync(path) && statSync(path).isDirectory()
    ? Math.max(...readdirSync(path).map(name => newest(join(path, name))))
    : changed(path)

export function run(command, args, env = {}) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  if (status) process.exit(status)
}

/** Packages as the lock file names them; nothing when they are there already. */
export function installPackages() {
  if (changed('node_modules/.package-lock.json') >= changed('package-lock.json')) return
  console.log('Installing packages ...')
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
}

function build(folder, what, settings = {}) {
  // The app and its sandbox share keys, which the build makes when there are none.
  const keys = '.sandbox/keys.env'
  const sources = ['src', 'index.html', 'vite.config.ts', 'package-lock.json', keys, '.env']
  if (existsSync(keys) && changed(`${folder}/index.html`) > Math.max(...sources.map(newest))) return
  console.log(`Building ${what} ...`)
  run(bin('vite'), ['build', '--logLevel', 'error', '--outDir', folder], settings)
}
export const buildApp = () => build('dist', 'the app')
export const buildPhoneApp = () => build(phoneFolder, 'the app for phones', phoneSettings)
