import { Capacitor } from '@capacitor/core'
import { fromBase64, toBase64 } from './encoding'
import { readTextFile, removeTextFile, writeTextFile } from './files'

// On a phone the system's key store guards these values. In a browser they are encrypted under a key that the
// browser keeps and that no script can read out.
const phone = Capacitor.isNativePlatform()
const keyStore = async () => (await import('@aparajita/capacitor-secure-storage')).SecureStorage

const asPromise = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

async function browserKey(): Promise<CryptoKey> {
  const opening = indexedDB.open('keys', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const db = await asPromise(opening)
  try {
    const kept = await asPromise<CryptoKey | undefined>(
      db.transaction('keys').objectStore('keys').get('secrets'),
    )
    if (kept) return kept
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    const writing = db.transaction('keys', 'readwrite')
    writing.objectStore('keys').put(made, 'secrets')
    await new Promise<void>((resolve, reject) => {
      writing.oncomplete = () => resolve()
      writing.onerror = () => reject(writing.error)
    })
    return made
  } finally {
    db.close()
  }
}

let key: Promise<CryptoKey> | undefined
const path = (name: string) => `secrets/${name}`

export async function writeSecret(name: string, text: string): Promise<void> {
  if (phone) {
    await (await keyStore()).setItem(name, text)
    return
  }
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const sealed = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    await (key ??= browserKey()),
    new TextEncoder().encode(text),
  )
  await writeTextFile(path(name), `${toBase64(iv)}.${toBase64(new Uint8Array(sealed))}`)
}

export async function readSecret(name: string): Promise<string | undefined> {
  try {
    if (phone) return (await (await keyStore()).getItem(name)) ?? undefined
    const [iv, sealed] = ((await readTextFile(path(name))) ?? '').split('.')
    if (!iv || !sealed) return undefined
    const opened = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: fromBase64(iv) },
      await (key ??= browserKey()),
      fromBase64(sealed),
    )
    return new TextDecoder().decode(opened)
  } catch {
    return undefined
  }
}

export async function removeSecret(name: string): Promise<void> {
  if (phone) await (await keyStore()).removeItem(name)
  else await removeTextFile(path(name))
}
