import { tablesArrived, type Dictionaries } from '@/common/businessServiceZQ/dictionary'
import { havePower } from '@/common/businessServiceZQ/permissions'
import { get } from '@/common/httpServiceZQ'
import { peek, write } from '@/common/storage'
import { personInfo } from '.'

const sources = [
  ['globalDicZQ', '/quv-otp/commons/notencrypt/dictionaries'],
  ['globalPlaDicZQ', '/quv-pla/commons/notencrypt/dictionaries'],
] as const

/** Without the code tables there is nothing to choose from, and codes have no words. */
export const hasDictionaries = (): boolean => sources.every(([key]) => Object.keys(peek(key)).length > 0)

/** Nobody can read or choose an entry without a name. */
const withNames = (tables: Dictionaries): Dictionaries =>
  Object.fromEntries(
    Object.entries(tables).map(([name, entries]) => [name, entries?.filter(entry => entry?.name)]),
  )

/** Fetches both code tables; what can't be fetched stays as it was. */
export async function getDictionaries(): Promise<void> {
  await Promise.all(
    sources.map(async ([key, path]) => {
      const reply = await get<Dictionaries>(path)
      if (reply.success && reply.data) await write(key, withNames(reply.data))
    }),
  )
  tablesArrived()
}

/** Violation clauses for work without a network, for those who inspect. */
async function saveRegulations(): Promise<void> {
  const inspects = ['DAILYPLA:QUERY', 'DAYINSPECTOR:QUERY', 'DAILYGROUP:QUERY'].some(havePower)
  if (!personInfo()?.isMainGroup || !inspects) return
  const reply = await get<{ items?: Record<string, unknown>[] }>('/quv-pla/regulations/_filter', {
    page: 1,
    size: 3000,
    noErrorMessage: '1',
  })
  if (reply.success && reply.data?.items) await write('regulations', reply.data.items)
}

export async function loginAtHome(): Promise<void> {
  if (!peek('regulations').length) await saveRegulations()
}
