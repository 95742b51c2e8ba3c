import { createReadStream, existsSync, statSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, normalize, resolve } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

const root = resolve(process.env.DIST ?? join(import.meta.dirname ?? '.', '../../dist'))
export const kinds: Record<string, string> = {
  '.html': 'text/html;charset=UTF-8',
  '.js': 'text/javascript;charset=UTF-8',
  '.mjs': 'text/javascript;charset=UTF-8',
  '.css': 'text/css;charset=UTF-8',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
}

/** Every phone of a journey fetches the same files. A new build has new times. */
const zipped = new Map<string, Promise<Buffer>>()
function zippedContent(file: string): Promise<Buffer> {
  const version = `${file} ${statSync(file).mtimeMs}`
  const known = zipped.get(version)
  if (known) return known
  const content = readFile(file).then(promisify(gzip))
  zipped.set(version, content)
  return content
}

/** The built app; what is no file is the app's own page. */
export async function serveApp(
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const wanted = join(root, normalize(path))
  const there = wanted.startsWith(root) && existsSync(wanted) && statSync(wanted).isFile()
  const file = there ? wanted : join(root, 'index.html')
  // The build can be missing, or be made again at this moment.
  if (!existsSync(file)) {
    response.writeHead(503, { 'content-type': 'text/plain;charset=UTF-8', 'retry-after': '5' })
    return void response.end('The app is not built: "npm start" does it.')
  }
  const kind = kinds[extname(file)] ?? 'application/octet-stream'
  const zip =
    /text|json|javascript|svg|wasm/.test(kind) && /gzip/.test(request.headers['accept-encoding'] ?? '')
  const content = zip ? await zippedContent(file) : undefined
  response.writeHead(200, {
    'content-type': kind,
    'cache-control': file.includes('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
    ...(zip && { 'content-encoding': 'gzip' }),
  })
  if (content) response.end(content)
  else
    createReadStream(file)
      .on('error', () => response.destroy())
      .pipe(response)
}
