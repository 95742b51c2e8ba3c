import { bin, installPackages, run } from './setup.mjs'

const [system] = process.argv.slice(2)
if (!['android', 'ios'].includes(system)) {
  console.error('Name the system: npm run build:phone -- android (or ios)')
  process.exit(1)
}
installPackages()
run(bin('vite'), ['build', '--logLevel', 'error'], { VITE_PHONE: system })
console.log('The app for phones is in dist-phone/.')
