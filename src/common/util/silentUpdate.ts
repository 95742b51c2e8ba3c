import { peek, remove, write } from '@/common/storage'
import { hasPackage } from '@/platform/packages'
import type { Update } from './version'

/** Where the offered package lies when it was fetched before. One of another version makes room. */
export async function waitingPackage({ downVersion }: Update): Promise<string | undefined> {
  const waiting = peek('update_path')
  if (!waiting) return undefined
  if (waiting.version === downVersion && (await hasPackage(waiting.path))) return waiting.path
  await remove('update_path')
  return undefined
}

export const keepPackage = (path: string, { downVersion: version }: Update): Promise<void> =>
  write('update_path', { path, version })
