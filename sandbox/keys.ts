import { generateKeyPairSync, randomBytes, randomInt } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'

// The sandbox makes its own keys and secrets at its first start. The build takes the app's half from the same file.
const folder = '.sandbox'
const file = `${folder}/keys.env`

function rsa(bits: number) {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', {
    modulusLength: bits,
    publicKeyEncoding: { type: 'spki', format: 'der' },
    privateKeyEncoding: { type: 'pkcs8', format: 'der' },
  })
  return { open: publicKey.toString('base64'), closed: privateKey.toString('base64') }
}

const again = (text: string) => Buffer.from(text).toString('base64')

function shuffled(signs: string): string {
  const left = [...signs]
  return signs.replace(/./g, () => left.splice(randomInt(left.length), 1)[0]!)
}

function make(): Record<string, string> {
  const [server, app, login, util, phone] = [rsa(1024), rsa(1024), rsa(512), rsa(512), rsa(512)]
  return {
    VITE_SERVER_RSA_PUBLIC: server.open,
    VITE_APP_RSA_PRIVATE: app.closed,
    VITE_LOGIN_RSA_PUBLIC: login.open,
    VITE_UTIL_RSA_PUBLIC: again(util.open),
    VITE_UTIL_RSA_PRIVATE: again(util.closed),
    VITE_PHONE_RSA_PRIVATE: phone.closed,
    VITE_CLIENT_SECRET: randomBytes(32).toString('hex'),
    VITE_SIGN_TEXT: randomBytes(12).toString('hex'),
    VITE_FILE_SIGN_TEXT: randomBytes(17).toString('hex'),
    VITE_LOG_TOKEN: randomBytes(16).toString('hex'),
    VITE_HANDOVER_PASSWORD: String(randomInt(10)),
    VITE_LETTER_SHIFT: String(randomInt(1, 26)),
    VITE_RANDOM_ALPHABET: shuffled('ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'),
    VITE_MAP_KEY: randomBytes(16).toString('hex'),
    VITE_MAP_SN: randomBytes(16).toString('hex'),
    SANDBOX_SERVER_RSA_PRIVATE: server.closed,
    SANDBOX_APP_RSA_PUBLIC: app.open,
    SANDBOX_LOGIN_RSA_PRIVATE: login.closed,
    SANDBOX_PHONE_RSA_PUBLIC: phone.open,
  }
}

/** The keys of this sandbox, made when there are none yet. */
function sandboxKeys(): Record<string, string> {
  if (!existsSync(file)) {
    mkdirSync(folder, { recursive: true })
    const lines = Object.entries(make()).map(([name, value]) => `${name}=${value}`)
    writeFileSync(file, `${lines.join('\n')}\n`, { mode: 0o600 })
  }
  const lines = readFileSync(file, 'utf8').split('\n').filter(Boolean)
  return Object.fromEntries(
    lines.map(line => [line.slice(0, line.indexOf('=')), line.slice(line.indexOf('=') + 1)]),
  )
}

/** Settings are the environment's, then those of the file `.env`; what neither gives is the sandbox's own. */
export function loadSettings(): void {
  if (existsSync('.env')) process.loadEnvFile('.env')
  for (const [name, value] of Object.entries(sandboxKeys())) process.env[name] ??= value
}
