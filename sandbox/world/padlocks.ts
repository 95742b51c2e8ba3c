import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { settings } from '../../src/settings'

// Padlocks, seen from their own side. Nothing here is shared with the app that speaks to them.

interface Sent {
  /** In milliseconds from now. */
  after: number
  /** Nothing when the padlock goes out of reach. */
  value?: Buffer
}

/** What a padlock does with commands, in place of opening, or how its answers come. */
export type Mood =
  'refuses' | 'silent' | 'leaves' | 'pieces' | 'doubled' | 'damaged' | 'late' | 'much too late'
const delays: Partial<Record<Mood, number>> = { late: 1500, 'much too late': 14_000 }

/** Answers to a command; nothing to one that is none. */
type Ears = (command: Buffer) => Buffer[]

const text = (value: string) => Buffer.from(value, 'latin1')
const hex = (value: string) => Buffer.from(value, 'hex')
const word = (value: number) => Buffer.from([value >> 8, value & 0xff])
const sumOf = (bytes: Buffer) => bytes.reduce((sum, byte) => sum + byte, 0)

function crc(bytes: Buffer): number {
  let rest = 0xffff
  for (const byte of bytes)
    for (let bit = 7; bit >= 0; bit--) {
      const over = (rest >> 15) ^ ((byte >> bit) & 1)
      rest = ((rest << 1) & 0xffff) ^ (over ? 0x1021 : 0)
    }
  return rest
}

const check = (bytes: Buffer) => {
  const rest = (256 - (sumOf(bytes) % 256)) % 256
  return rest > 240 ? rest - 16 : rest
}

/** Category 01: enciphered frames, cut into packets of 20 bytes. */
function first(lock: Padlock): Ears {
  const { key, password, fixed } = settings.locks.first
  const cipher = (make: typeof createCipheriv | typeof createDecipheriv, bytes: Buffer) => {
    const aes = make('aes-128-ecb', text(key), null).setAutoPadding(false)
    return Buffer.concat([aes.update(bytes), aes.final()])
  }
  let come = Buffer.alloc(0)
  return packet => {
    come = Buffer.concat([packet.indexOf(hex('f11fffee')) === 0 ? Buffer.alloc(0) : come, packet])
    if (come.length < 43 || come.length !== 11 + Math.ceil(come.readUInt16BE(6) / 16) * 16) return []
    const body = cipher(createDecipheriv, come.subarray(8, -3))
    const payload = body.subarray(12, come.readUInt16BE(6))
    const time = payload.subarray(9, 16).toString('hex')
    const isSound =
      come.at(-3) === check(come.subarray(2, -3)) &&
      come.subarray(-2).equals(hex('f22f')) &&
      come.subarray(4, 6).equals(hex('2401')) &&
      body.readUInt16BE(0) === crc(payload) &&
      body.subarray(2, 8).toString('hex') === time.slice(2) &&
      body.subarray(8, 12).equals(hex(fixed)) &&
      payload.subarray(0, 8).equals(text(password)) &&
      payload[8] === 0x30 &&
      /^20\d{12}$/.test(time)
    if (!isSound) return []
    lock.turn()
    const said = Buffer.concat([
      Buffer.from([lock.isOpen ? 1 : 0, 0, 0]),
      word(lock.battery),
      Buffer.alloc(8),
      hex(time),
    ])
    const plain = Buffer.concat([word(crc(said)), Buffer.alloc(10), said])
    const frame = Buffer.concat([hex('ffee24010020'), cipher(createCipheriv, plain)])
    const whole = Buffer.concat([hex('f33f'), frame, Buffer.from([check(frame)]), hex('f44f')])
    return [whole.subarray(0, 20), whole.subarray(20, 40), whole.subarray(40)]
  }
}

/** Category 02: plain frames. It tells its battery when it is asked. */
function second(lock: Padlock): Ears {
  const answer = (code: number, ...payload: number[]) => {
    const counted = Buffer.from([code, 0, payload.length + 2, ...payload])
    return [Buffer.concat([hex('ef01'), counted, word(sumOf(counted))])]
  }
  return command => {
    if (command.equals(hex('ef0124000400010029'))) return answer(0x40, lock.battery)
    if (!command.equals(hex('ef0132000a000000003c'))) return []
    lock.turn()
    return lock.isOpen ? answer(0x32) : answer(0x33)
  }
}

/** Category 03: wants to be checked before it is opened. */
function third(lock: Padlock): Ears {
  const { password, checkEnd, unlockEnd } = settings.locks.third
  const checks = Buffer.concat([hex('800172724c905f85'), text(password), hex(checkEnd)])
  const opens = Buffer.concat([hex('800201'), text(`${password}000000`), hex(unlockEnd)])
  let isChecked = false
  return command => {
    if (command.equals(checks)) {
      isChecked = true
      return [hex('0001000000')]
    }
    if (!command.equals(opens) || !isChecked) return []
    lock.turn()
    return lock.isOpen ? [Buffer.from([0, 2, 0, 0, lock.battery])] : []
  }
}

/** Category 04: sealed with what it has advertised last. The answer waits to be read. */
function fourth(lock: Padlock): Ears {
  const { key, password, associated, filler, nonceOrder } = settings.locks.fourth
  const sealing = () => {
    const aes = createCipheriv('aes-128-ecb', hex(key), null).setAutoPadding(false)
    const block = aes.update(Buffer.concat([lock.random, hex(filler)]))
    return Buffer.from(nonceOrder.map(at => block[at]!))
  }
  return sealed => {
    const aes = createDecipheriv('aes-128-ccm', hex(key), sealing(), { authTagLength: 4 })
    aes.setAuthTag(sealed.subarray(-4)).setAAD(hex(associated), { plaintextLength: sealed.length - 4 })
    let command: Buffer
    try {
      command = aes.update(sealed.subarray(0, -4))
      aes.final()
    } catch {
      return []
    }
    if (!command.equals(Buffer.concat([hex('016e04'), hex(password), Buffer.alloc(9)]))) return []
    lock.turn()
    const said = Buffer.from([1, 0x6e, 2, lock.isOpen ? 0x6f : 0x64, lock.battery, 0, 0, 0, 0, 0])
    const seal = createCipheriv('aes-128-ccm', hex(key), sealing(), { authTagLength: 4 })
    seal.setAAD(hex(associated), { plaintextLength: said.length })
    const body = seal.update(said)
    seal.final()
    return [Buffer.concat([body, seal.getAuthTag()])]
  }
}

const uart = '6e400001-b5a3-f393-e0a9-e50e24dcca9e'
const short = (id: string) => `0000${id}-0000-1000-8000-00805f9b34fb`
const can = (id: string, ...abilities: string[]) => ({
  id,
  ...Object.fromEntries(
    ['read', 'notify', 'write', 'writeWithoutResponse'].map(name => [name, abilities.includes(name)]),
  ),
})
const kinds = {
  '01': {
    ears: first,
    service: uart,
    characteristics: [
      can(uart.replace('0001', '0002'), 'writeWithoutResponse'),
      can(uart.replace('0001', '0003'), 'read', 'notify'),
    ],
  },
  '02': {
    ears: second,
    service: uart,
    characteristics: [
      can(uart.replace('0001', '0003'), 'notify'),
      can(uart.replace('0001', '0002'), 'write', 'writeWithoutResponse'),
    ],
  },
  '03': {
    ears: third,
    service: short('fff0'),
    characteristics: [can(short('fff1'), 'read', 'write'), can(short('fff2'), 'notify', 'write')],
  },
  '04': {
    ears: fourth,
    service: short('ccd0'),
    characteristics: [can(short('ccd1'), 'read'), can(short('ccd2'), 'write'), can(short('ccd3'), 'write')],
  },
} as const

export class Padlock {
  isOpen = false
  /** What it has advertised last. */
  random: Buffer = randomBytes(4)
  private ears: Ears
  private readonly kind
  /** What can be read from it: first what was left there by others. */
  private readable: Buffer = randomBytes(14)

  constructor(
    /** Its category, and six more signs. */
    readonly name: string,
    /** In the form of its category. */
    readonly battery: number,
    public mood?: Mood,
  ) {
    this.kind = kinds[name.slice(0, 2) as keyof typeof kinds]
    this.ears = this.kind.ears(this)
  }

  turn(): void {
    this.isOpen = this.mood !== 'refuses'
  }

  /** With the maker's number before it. */
  advertise(): Buffer {
    this.random = randomBytes(4)
    return Buffer.concat([hex('ffff'), this.random, hex('00170101025e0a9c31b7d2')])
  }

  connect(): void {
    this.isOpen = false
    this.ears = this.kind.ears(this)
  }

  characteristics = (service: string) => (service === this.kind.service ? this.kind.characteristics : [])

  /** As a phone finds them, behind the one that every device has. */
  services = () => [
    { uuid: short('1800'), characteristics: [] },
    {
      uuid: this.kind.service,
      characteristics: this.kind.characteristics.map(({ id: uuid, ...properties }) => ({ uuid, properties })),
    },
  ]

  read = (): Buffer => this.readable

  write(command: Buffer): Sent[] {
    if (this.mood === 'silent') return []
    if (this.mood === 'leaves') return [{ after: 30 }]
    const answers = this.spoiled(this.ears(command))
    const delay = (this.mood && delays[this.mood]) ?? 40
    if (this.kind !== kinds['04']) return answers.map((value, at) => ({ after: delay + at * 10, value }))
    for (const answer of answers) setTimeout(() => (this.readable = answer), delay)
    return []
  }

  private spoiled(answers: Buffer[]): Buffer[] {
    if (this.mood === 'doubled') return answers.flatMap(answer => [answer, answer])
    if (this.mood === 'damaged')
      return answers.map(answer => Buffer.from(answer.map((byte, at) => (at === 1 ? byte ^ 0x10 : byte))))
    if (this.mood === 'pieces' && this.kind !== kinds['04'])
      return answers.flatMap(answer => [answer.subarray(0, 3), answer.subarray(3)])
    return answers
  }
}
