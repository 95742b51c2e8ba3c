import { readdirSync, readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'

/** The first screen's scripts: what the page itself names, and nothing that comes later. */
export function firstLoad(dist = 'dist') {
  const page = readFileSync(`${dist}/index.html`, 'utf8')
  const scripts = new Set([...page.matchAll(/(?:src|href)="\/(assets\/[^"]+\.js)"/g)].map(match => match[1]))
  for (const script of scripts)
    for (const [, name] of readFileSync(`${dist}/${script}`, 'utf8').matchAll(
      /(?:from|import)"\.\/([^"]+\.js)"/g,
    ))
      scripts.add(`assets/${name}`)
  const first = readdirSync(`${dist}/assets`).filter(name => /^(index|login)-.*\.js$/.test(name))
  for (const name of first) if (/pages\/comm\/(index|login)/.test(name)) scripts.add(`assets/${name}`)
  return (
    [...scripts].reduce((sum, script) => sum + gzipSync(readFileSync(`${dist}/${script}`)).length, 0) / 1000
  )
}
