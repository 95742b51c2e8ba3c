import { existsSync } from 'node:fs'
import { registry } from '../src/app/registry'

const missing = Object.keys(registry).filter(path => !existsSync(`src/${path}.vue`))
for (const path of missing) console.log(path)
console.log(`${missing.length} pages are still to be built`)
