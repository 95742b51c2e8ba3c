import type { FileChooser } from 'playwright-core'
import { toBuffer } from 'qrcode'
import { address, glance, Phone, watchTaps, type ChosenFile } from '../harness'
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
    await this.page.addInitScript(watchTaps, glance)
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

  /** Width and height of its photos. Those of phones in the field take a while. */
  lens: [width: number, height: number] = [640, 480]

  override seen(): Promise<Buffer> {
    return super.seen(...this.lens)
  }

  protected override async give(chooser: FileChooser, file: ChosenFile): Promise<void> {
    const isCamera = (await chooser.element().getAttribute('capture')) !== null
    const name = isCamera ? await this.handset.photograph(file.name, file.buffer) : file.name
    await super.give(chooser, { ...file, name })
    if (isCamera && this.system === 'android') this.handset.setFront(true)
  }

  /** The next camera that the app opens by itself sees this code. */
  async showCode(text: string): Promise<void> {
    const picture = `data:image/png;base64,${(await toBuffer(text, { width: 400 })).toString('base64')}`
    await this.page.evaluate(async address => {
      const image = new Image()
      image.src = address
      await image.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 })
      const pen = canvas.getContext('2d')!
      const draw = () => {
        pen.fillStyle = '#ddd'
        pen.fillRect(0, 0, 1280, 720)
        pen.drawImage(image, 440, 160)
      }
      // Nobody holds a phone straight.
      pen.rotate(0.1)
      draw()
      const stream = canvas.captureStream()
      setInterval(draw, 100)
      navigator.mediaDevices.getUserMedia = () => Promise.resolve(stream)
    }, picture)
  }

  /** It lasts until the network is given back, also beyond the app's end. */
  override async offline(there = true): Promise<void> {
    this.handset.setNetwork(!there)
    await this.page.waitForTimeout(glance)
  }
}
