import { Capacitor } from '@capacitor/core'
import { answerOf, completed, openDatabase } from './database'
import { fromBase64, toBase64 } from './encoding'
import { readTextFile, removeTextFile, writeTextFile } from './files'
import { pause } from './patience'

// On a phone the system's key store guards these values. In a browser they are encrypted under a key that the
// browser keeps and that no script can read out.
const phone = Capacitor.isNativePlatform()
// The plug-in itself can't be the answer of a promise: it would be taken for one, as it answers to every name.
const keyStore = () => import('@aparajita/capacitor-secure-storage')

async function browserKey(): Promise<CryptoKey> {
  const db = await openDatabase('keys', made => made.createObjectStore('keys'))
  try {
    const kept = await answerOf<CryptoKey | undefined>(
      db.transaction('keys').objectStore('keys').get('secrets'),
    )
    if (kept) return kept
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    const writing = db.transaction('keys', 'readwrite')
    writing.objectStore('keys').put(made, 'secrets')
    await completed(writing)
    return made
  } finally {
    db.close()
  }
}

const path = (name: string) => `secrets/${name}`
class LockedError extends Error {}

/** The key store takes short texts: longer ones are sealed under a key that lies there. */
async function phoneKey(): Promise<CryptoKey> {
  const { SecureStorage } = await keyStore()
  const kept = await SecureStorage.getItem('sealingKey')
  const wasMade = !!(await readTextFile(path('wasMade')))
  // As long as an iPhone is locked, its key store looks empty. A new key would open nothing that is sealed.
  if (!kept && wasMade && Capacitor.getPlatform() === 'ios') throw new LockedError('The key store is locked')
  const bytes = kept ? fromBase64(kept as string) : crypto.getRandomValues(new Uint8Array(32))
  if (!kept) await SecureStorage.setItem('sealingKey', toBase64(bytes))
  if (!wasMade) await writeTextFile(path('wasMade'), 'true')
  return crypto.subtle.importKey('raw', bytes as BufferSource, 'AES-GCM', false, ['encrypt', 'decrypt'])
}

let key: Promise<CryptoKey> | undefined
const getKey = (): Promise<CryptoKey> =>
  (key ??= (phone ? phoneKey() : browserKey()).catch(error => {
    key = undefined
    throw error
  }))

/** A text that only this phone can read. */
export async function seal(text: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const content = new TextEncoder().encode(text)
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await getKey(), content)
  return `${toBase64(iv)}.${toBase64(new Uint8Array(sealed))}`
}

/** Nothing when the text was not sealed here. Rejects when the key store does not answer. */
export async function unseal(text: string): Promise<string | undefined> {
  const key = await getKey()
  try {
    const [iv = '', sealed = ''] = text.split('.')
    const algorithm = { name: 'AES-GCM', iv: fromBase64(iv) }
    return new TextDecoder().decode(await crypto.subtle.decrypt(algorithm, key, fromBase64(sealed)))
  } catch {
    return undefined
  }
}

export async function writeSecret(name: string, text: string): Promise<void> {
  if (phone) await (await keyStore()).SecureStorage.setItem(name, text)
  else await writeTextFile(path(name), await seal(text))
}

async function openSecret(name: string): Promise<string | undefined> {
  if (!phone) return unseal((await readTextFile(path(name))) ?? '')
  const { SecureStorage } = await keyStore()
  const text = (await SecureStorage.getItem(name)) as string | null
  // Rejects when the phone is locked.
  if (text === null) await getKey()
  return text ?? undefined
}

/**
 * A key store that is busy at the start must not sign anybody out: without a network they can't get in again. Rejects as
 * long as the phone is locked.
 */
export const readSecret = (name: string): Promise<string | undefined> =>
  openSecret(name)
    .catch(() => pause(500).then(() => openSecret(name)))
    .catch((error: unknown) => {
      if (error instanceof LockedError) throw error
      return undefined
    })

export async function removeSecret(name: string): Promise<void> {
  if (phone) await (await keyStore()).SecureStorage.removeItem(name)
  else await removeTextFile(path(name))
}
