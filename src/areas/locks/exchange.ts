import { askToAllow } from '@/common/util/permissions'
import type { Advertisement, Bluetooth, Characteristic } from '@/platform/bluetooth'
import { pause, within } from '@/platform/patience'
import { ask, busy, toast } from '@/platform/ui'
import type { LockProtocol, Reading } from './protocols'

export interface LockResult {
  /** The padlock has said that it is open. */
  success: boolean
  data?: Reading['data']
}

/** In milliseconds. */
const patience = { search: 5000, link: 10_000, answer: 10_000, battery: 2000 }
/** Padlocks need this long after each step in which they are got to know. */
const settling = 1000
const betweenReadings = 500

/**
 * One opening of one padlock. All that it knows ends with it, so no padlock answers for another. It goes on when the page
 * that began it is left.
 */
export class LockExchange {
  private deviceId = ''
  /** What stands on the padlock: several may be near. */
  private name?: string
  private takesCommands?: Characteristic
  /** The whole command is out: from now on a value can be an answer to it. */
  private isAsked = false
  private isOver = false
  private timer?: ReturnType<typeof setTimeout>
  /** What holds when nothing more comes. */
  private known: LockResult = { success: false }
  private settle!: (result: LockResult) => void
  private readonly result = new Promise<LockResult>(resolve => (this.settle = resolve))

  constructor(
    private readonly bluetooth: Bluetooth,
    private readonly protocol: LockProtocol,
    private readonly isWanted: (found: Advertisement) => boolean,
  ) {}

  /** Nothing when the padlock was asked for nothing; the user knows why. */
  async run(): Promise<LockResult | undefined> {
    try {
      const problem = await busy('连接中...', () => this.reach())
      if (typeof problem === 'object') return void askToAllow(problem.refused)
      if (problem) return void toast(problem, { duration: 3000 })
      if (
        await ask(
          { title: '提示', content: '是否进行解锁', about: this.name && `锁具 ${this.name}` },
          this.result,
        )
      )
        return await busy('解锁中...', () => this.unlock())
      if (this.isOver) toast('连接失败', { duration: 3000 })
      return undefined
    } finally {
      this.end()
      // Nobody finds a padlock that is still connected.
      if (this.deviceId) await this.bluetooth.disconnect(this.deviceId).catch(() => undefined)
    }
  }

  private end(): void {
    this.isOver = true
    clearTimeout(this.timer)
    this.settle(this.known)
  }

  private endAfter(ms: number): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.end(), ms)
  }

  /** Finds the padlock and gets ready to speak to it; else tells what went wrong. */
  private async reach(): Promise<string | { refused: string } | undefined> {
    const { bluetooth } = this
    try {
      await bluetooth.start()
    } catch (error) {
      const refused = await bluetooth.refused?.(error)
      return refused ? { refused } : '查看手机蓝牙是否打开'
    }
    try {
      this.deviceId = await this.search()
      if (!this.deviceId) return (await bluetooth.blocked?.()) ?? '连接失败'
      const link = bluetooth.connect(this.deviceId, () => this.end()).then(() => true)
      const isReady = (await within(patience.link, link, false)) && (await this.getReady())
      return isReady && !this.isOver ? undefined : '连接失败'
    } catch {
      return '连接失败'
    }
  }

  private async search(): Promise<string> {
    const { bluetooth, protocol } = this
    let tell: (deviceId: string) => void
    const found = new Promise<string>(resolve => (tell = resolve))
    await bluetooth.scan(advertisement => {
      if (!this.isWanted(advertisement)) return
      const { deviceId, name, data = new Uint8Array() } = advertisement
      if (protocol.parseAdvertisData?.(data) === false) return
      this.name ??= name
      tell(deviceId)
    })
    const deviceId = await within(patience.search, found, '')
    await bluetooth.stopScan().catch(() => undefined)
    return deviceId
  }

  private async getReady(): Promise<boolean> {
    const { bluetooth, deviceId, protocol } = this
    const { serviceId, writeCharacteristicsId } = protocol
    await pause(settling)
    const all = await bluetooth.characteristics(deviceId, serviceId)
    await pause(settling)
    for (const each of all) {
      const { id, read, notify, write, writeWithoutResponse } = each
      if (read) await this.fetch(id)
      const tell = (value: Uint8Array) => this.hear(value)
      if (notify) await bluetooth.listen(deviceId, serviceId, id, tell).catch(() => undefined)
      if ((write || writeWithoutResponse) && id === (writeCharacteristicsId ?? id)) this.takesCommands = each
    }
    return !!this.takesCommands
  }

  private unlock(): Promise<LockResult> {
    // A command can't be made where the keys are missing.
    this.command().catch(() => this.end())
    return this.result
  }

  private async command(): Promise<void> {
    const { getUnlockCommand, readCharacteristicsId } = this.protocol
    const packets = getUnlockCommand()
    for (const [at, { after, bytes }] of packets.entries()) {
      await pause(after)
      this.isAsked = at === packets.length - 1
      await this.write(bytes)
    }
    while (readCharacteristicsId && !this.isOver) {
      await pause(betweenReadings)
      await this.fetch(readCharacteristicsId)
    }
  }

  private async write(bytes: Uint8Array): Promise<void> {
    if (this.isOver) return
    this.endAfter(patience.answer)
    const { bluetooth, deviceId, protocol, takesCommands } = this
    // The padlock may have heard what the phone takes for lost: only its answer counts.
    await bluetooth.write(deviceId, protocol.serviceId, takesCommands!, bytes).catch(() => undefined)
  }

  private async fetch(characteristic: string): Promise<void> {
    const { bluetooth, deviceId, protocol } = this
    const value = await bluetooth
      .read(deviceId, protocol.serviceId, characteristic)
      .catch(() => new Uint8Array())
    this.hear(value)
  }

  private hear(value: Uint8Array): void {
    const reading = this.isAsked && !this.isOver ? this.protocol.analysisRception(value) : undefined
    if (!reading) return
    this.known = { success: reading.opened, data: reading.data }
    if (!reading.opened || reading.data) return this.end()
    if (reading.next) void this.write(reading.next)
    this.endAfter(patience.battery)
  }
}
