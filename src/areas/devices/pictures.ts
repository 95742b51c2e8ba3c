import { same, type CodeLike } from '@/common/code'
import { reachOf, type SafeDevice } from './wearables'

type Signal = 'good' | 'medium' | 'bad'
export function signalOf(dbm: number | undefined): Signal {
  if (dbm === undefined) return 'medium'
  return dbm > -90 ? 'good' : dbm < -105 ? 'bad' : 'medium'
}

const ink = '#465160'
const grey = '#9aa5b1'
const good = '#0b7a50'
const warn = '#e07b00'
const bad = '#c81035'

const shapes = {
  cap: {
    color: '#f2b233',
    path: 'M7 30a15 15 0 0 1 10-14v8h2V14h6v10h2v-8a15 15 0 0 1 10 14zM4 32h36v4H4z',
  },
  vest: {
    color: '#e5484d',
    path: 'M13 10h5l4 9 4-9h5l5 6-4 5v17H24V23h-4v15H12V21l-4-5z',
  },
}

/** Bars at the upper right; the battery's charge below. */
const bars = (lit: number, color: string) =>
  [0, 1, 2]
    .map(at => {
      const height = 4 + at * 4
      return `<rect x="${35 + at * 4}" y="${14 - height}" width="3" height="${height}" fill="${at < lit ? color : '#cfd6de'}"/>`
    })
    .join('')
const battery = (charge: number) => {
  const color = charge >= 70 ? good : charge > 20 ? warn : bad
  const width = Math.max(2, Math.round(charge * 0.24))
  return `<rect x="8" y="41" width="28" height="6" rx="1.5" fill="#fff" stroke="${ink}"/><rect x="10" y="42.5" width="${width}" height="3" fill="${color}"/>`
}
const draw = (content: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48">${content}</svg>`)}`

/** A picture of a device: how it is reached, its battery and its signal; grey when nobody can watch it. */
export function getCapIconUrl(
  device: Partial<SafeDevice> | undefined,
  bound: boolean,
  type: CodeLike,
): string {
  const { path, color } = shapes[same(type, '26') ? 'vest' : 'cap']
  const reach = device ? reachOf(device) : 'offline'
  if (reach === 'online' && device?.electricity) {
    const lit = { good: 3, medium: 2, bad: 1 }[device.dbm ? signalOf(device.dbm) : 'bad']
    return draw(`<path d="${path}" fill="${color}"/>${bars(lit, ink)}${battery(device.electricity)}`)
  }
  if (reach === 'weak') return draw(`<path d="${path}" fill="${color}"/>${bars(1, bad)}`)
  // Somebody's, but not to be reached; or nobody's.
  return draw(
    bound
      ? `<path d="${path}" fill="${grey}"/>`
      : `<path d="${path}" fill="none" stroke="${grey}" stroke-width="1.5" stroke-dasharray="3 2"/>`,
  )
}
