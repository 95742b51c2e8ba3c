import { address, glance, Phone } from '../harness'
import { origin } from './container'
import { Handset } from './handset'
import type { System } from './sources'

/** A phone on which the app is installed. It keeps its files, its key store and nothing else while the app is dead. */
export class InstalledPhone extends Phone {
  handset!: Handset

  constructor(private readonly system: System = 'android') {
    super()
  }

  override async start(): Promise<void> {
    this.handset ??= await Handset.create(address, this.system)
    this.watch(await this.handset.open(await this.newContext()))
    const loaded = this.settled
    this.settled = async () => {
      do await loaded()
      while (this.handset.isBusy)
    }
    await this.page.goto(origin)
  }

  override kill(): Promise<void> {
    return this.handset.kill()
  }

  override throwAway(): Promise<void> {
    return this.handset.throwAway()
  }

  /** It lasts until the network is given back, also beyond the app's end. */
  override async offline(there = true): Promise<void> {
    this.handset.setNetwork(!there)
    await this.page.waitForTimeout(glance)
  }
}
