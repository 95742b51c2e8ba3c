import { existsSync } from 'node:fs'
import { folders } from '../src/app/registry/folders'

let count = 0
for (const [folder, names] of Object.entries(folders)) {
  const missing = names.filter(name => !existsSync(`src/${folder}/${name}.vue`))
  count += missing.length
  if (missing.length) console.log(`${folder}: ${missing.join(', ')}`)
}
console.log(`${count} pages are still to be built`)
