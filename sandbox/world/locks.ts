import type { World } from '.'
import { Padlock } from './padlocks'

export interface Door {
  id: string
  name: string
  type: string
  scene: string
  location: string
  keeper?: string
  qrCode?: string
  longitude?: number
  latitude?: number
  [member: string]: unknown
}
interface Lock {
  id: string
  name: string
  /** The padlock's Bluetooth name stands in it from the fifth sign on. */
  qrCode: string
  specification: string
  supplier?: string
  stockDate?: string
  manufactureDate?: string
  scrapDate?: string
  doorId?: string
}

const rows = (table: string) =>
  table.split(';').map(row => {
    const [value = '', text = ''] = row.split(' ')
    return { value, text }
  })
export const lockDictionaries: Record<string, { value: string; text: string }[]> = {
  ASSETS_TYPE: rows('1 开关柜;2 环网柜;3 配电箱;4 端子箱'),
  'zh_supplier,name,id': rows('S1 恒盾锁业;S2 安澜电气'),
  LOCK_SPECIFICATION: rows('1 挂锁40mm;2 挂锁60mm'),
}

const names = ['01A7C3E9', '02B1D4F6', '03C2E5A8', '04D3F6B9', '01A7C3F0']
const batteries = [3900, 85, 100, 90, 4130]

export const locksOf = (world: World) =>
  world.part('locks', () => ({
    doors: Array.from({ length: 13 }, (_, at): Door => {
      const [scene, sceneLocation, code] = [['云溪变', '河口变'][at % 2]!, '高压室', String(at + 1)]
      return {
        id: `D${at + 1}`,
        name: `${scene}${sceneLocation}#${code}_开关柜`,
        type: '1',
        scene,
        location: `示例省-云溪市-城东区-${scene}${sceneLocation}#${code}`,
        keeper: at % 2 ? undefined : world.people.find(person => person.account === 'director')?.id,
        qrCode: `GM${String(at + 1).padStart(6, '0')}`,
      }
    }),
    locks: names.map((name, at): Lock => ({
      id: `L${at + 1}`,
      name: `智能挂锁 ${at + 1} 号`,
      qrCode: `YXSJ${name}`,
      specification: at % 2 ? '2' : '1',
      supplier: at ? '恒盾锁业' : undefined,
      stockDate: '2026-03-02',
      manufactureDate: '2026-01-15',
      doorId: at < 4 ? 'D1' : undefined,
    })),
    openings: [] as Record<string, unknown>[],
  }))

/** The padlocks themselves, near everybody. */
export const padlocksOf = (world: World): Padlock[] =>
  world.part('padlocks', () => names.map((name, at) => new Padlock(name, batteries[at]!)))

/** What a scanned code stands for. */
export function lockOrDoor(world: World, code: string) {
  const { doors, locks } = locksOf(world)
  const [lock, door] = [locks, doors].map(all => all.find(each => each.qrCode === code))
  const found = lock ?? door
  return found && { id: found.id, type: lock ? 'LOCK' : 'DOOR', data: { id: found.id } }
}
