import { bin, installPackages, run } from './setup.mjs'

const [system] = process.argv.slice(2)
if (!['android', 'ios'].includes(system)) {
  console.error('Name the system: npm run build:phone -- android (or ios)')
  process.exit(1)
}
installPackages()
run(bin('vite'), ['build', '--logLevel', 'error'], { VITE_PHONE: system })
console.log('The app for phones is in dist-phone/.')

const { register } = await import('tsx/esm/api')
register()
const { loadSettings } = await import('../sandbox/keys.ts')
loadSettings()
if (process.env.VITE_SANDBOX)
  console.warn(
    'It has the keys of the sandbox here: other servers understand nothing that it sends (.env.example).',
  )
