import { generateKeyPairSync, randomBytes, randomInt } from 'node:crypto'
import { appendFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs'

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

const hex = (bytes: number) => randomBytes(bytes).toString('hex')
const digits = (count: number) => Array.from({ length: count }, () => randomInt(10)).join('')

function makers(): Record<string, () => string> {
  const pair = (bits: number) => {
    let made: ReturnType<typeof rsa> | undefined
    return () => (made ??= rsa(bits))
  }
  const [server, app, login, util, phone] = [pair(1024), pair(1024), pair(512), pair(512), pair(512)]
  return {
    VITE_SERVER_RSA_PUBLIC: () => server().open,
    VITE_APP_RSA_PRIVATE: () => app().closed,
    VITE_LOGIN_RSA_PUBLIC: () => login().open,
    VITE_UTIL_RSA_PUBLIC: () => again(util().open),
    VITE_UTIL_RSA_PRIVATE: () => again(util().closed),
    VITE_PHONE_RSA_PRIVATE: () => phone().closed,
    VITE_CLIENT_SECRET: () => hex(32),
    VITE_SIGN_TEXT: () => hex(12),
    VITE_FILE_SIGN_TEXT: () => hex(17),
    VITE_LOG_TOKEN: () => hex(16),
    VITE_HANDOVER_PASSWORD: () => digits(1),
    VITE_LETTER_SHIFT: () => String(randomInt(1, 26)),
    VITE_RANDOM_ALPHABET: () => shuffled('ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'),
    VITE_MAP_KEY: () => hex(16),
    VITE_MAP_SN: () => hex(16),
    VITE_LOCK_01_KEY: () => digits(16),
    VITE_LOCK_01_PASSWORD: () => digits(8),
    VITE_LOCK_01_FIXED: () => hex(4),
    VITE_LOCK_03_PASSWORD: () => digits(6),
    VITE_LOCK_03_CHECK_END: () => hex(1),
    VITE_LOCK_03_UNLOCK_END: () => hex(2),
    VITE_LOCK_04_KEY: () => hex(16),
    VITE_LOCK_04_PASSWORD: () => hex(4),
    VITE_LOCK_04_ASSOCIATED: () => hex(14),
    VITE_LOCK_04_FILLER: () => hex(12),
    VITE_LOCK_04_NONCE_ORDER: () =>
      Array.from(shuffled('0123456789abcdef'), sign => parseInt(sign, 16))
        .slice(4)
        .join(),
    SANDBOX_SERVER_RSA_PRIVATE: () => server().closed,
    SANDBOX_APP_RSA_PUBLIC: () => app().open,
    SANDBOX_LOGIN_RSA_PRIVATE: () => login().closed,
    SANDBOX_PHONE_RSA_PUBLIC: () => phone().open,
  }
}

function keptKeys(): Record<string, string> {
  if (!existsSync(file)) return {}
  const lines = readFileSync(file, 'utf8').split('\n').filter(Boolean)
  // Where two sandboxes started at once, what was written first holds for both.
  return Object.fromEntries(
    lines.reverse().map(line => [line.slice(0, line.indexOf('=')), line.slice(line.indexOf('=') + 1)]),
  )
}

/** The keys of this sandbox. Those that it doesn't have yet are made. */
function sandboxKeys(): Record<string, string> {
  const known = keptKeys()
  const missing = Object.entries(makers()).filter(([name]) => !(name in known))
  if (!missing.length) return known
  mkdirSync(folder, { recursive: true })
  const lines = missing.map(([name, make]) => `${name}=${make()}\n`)
  appendFileSync(file, lines.join(''), { mode: 0o600 })
  return keptKeys()
}

/** Settings are the environment's, then those of the file `.env`; what neither gives is the sandbox's own. */
export function loadSettings(): void {
  if (existsSync('.env')) process.loadEnvFile('.env')
  const own = sandboxKeys()
  for (const [name, value] of Object.entries(own)) process.env[name] ??= value
  // No other server could read what a build with these keys sends.
  const isForSandbox = process.env.VITE_SERVER_RSA_PUBLIC === own.VITE_SERVER_RSA_PUBLIC
  process.env.VITE_SANDBOX = isForSandbox ? '1' : ''
}
