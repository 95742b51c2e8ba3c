import { existsSync } from 'node:fs'
import { registry } from '../src/app/registry'

// Pages of the education portal share one view, which says where they are.
const isOwn = (path: string) => !path.startsWith('pelk-safety-home/')
const missing = Object.keys(registry).filter(path => isOwn(path) && !existsSync(`src/${path}.vue`))
for (const path of missing) console.log(path)
console.log(`${missing.length} pages are still to be built`)
