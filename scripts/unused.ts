/*
 * Prints the exported names that nothing else takes and ends with exit code 1 if there is one. The
 * map from words to files is filled from all files before the first export is judged.
 */
import { readdirSync, readFileSync } from 'node:fs'

// What a file hands out and no other takes. Functions that wait for their page stand below the words "Not called yet".
const wordsIn = (text: string): string[] => text.match(/[\w$]+/g) ?? []
const users = new Map<string, string[]>()
const namesIn = (folder: string) =>
  readdirSync(folder, { recursive: true }).map(name => `${folder}/${String(name)}`)
const files = ['vite.config.ts', ...['src', 'sandbox', 'scripts', 'tests'].flatMap(namesIn)]
  .filter(path => /\.(ts|vue|mjs)$/.test(path))
  .map(path => ({ path, text: readFileSync(path, 'utf8') }))
for (const { path, text } of files)
  for (const word of new Set(wordsIn(text))) users.set(word, [...(users.get(word) ?? []), path])

const declared = /^export (?:async )?(?:function|const|class|interface|type) ([\w$]+)/gm
const unused = files.flatMap(({ path, text }) =>
  [...text.split('// --- Not called yet')[0]!.matchAll(declared)]
    .map(([, name = '']) => name)
    .filter(name => {
      const others = users.get(name)!.filter(user => user !== path)
      const isOwn = wordsIn(text).filter(word => word === name).length > 1
      // A name that its own file uses again must also occur in another file, where a test is
      // enough; one used nowhere else at home needs a file that is no test.
      return isOwn ? !others.length : others.every(user => user.endsWith('.test.ts'))
    })
    .map(name => `${path}: ${name}`),
)
for (const each of unused) console.log(each)
process.exitCode = unused.length ? 1 : 0
