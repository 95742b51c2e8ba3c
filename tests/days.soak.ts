/*
 * Runs whole working days with random actions and faults, and then checks that the servers hold
 * every photo taken. The seed settles the job, the kind of phone and the row of random numbers
 * from which the steps are drawn. During the day photos, submissions, kills, lost networks and
 * server errors mix; in the evening the faults end and the job is finished. Photos are known by a
 * hash of their bytes, which can be compared between camera, phone and server. The first filed()
 * call has to come before any step.
 */
import { createHash } from 'node:crypto'
import { appendFileSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { dayOf, dayWith } from './daySteps'
import { address, photograph, state, switchSandbox, useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { inFooter, shown, signedIn } from './steps'

// Days in the field as chance has them. Whatever happens, each photo that somebody took comes to the servers. What was
// done, and what became of each photo, stands in test-results/day-SEED.log.
const first = Number(process.env.SEED ?? 1)
/**
 * SEED=5 with DAYS=3 runs the days 5, 6 and 7; without either, only day 1 runs.
 */
const count = Number(process.env.DAYS ?? 1)

useSandbox()

/**
 * What a day works on: who does it, the text that finds its card, the page it is done on, and how
 * to ask the servers for the result.
 */
interface Job {
  account: string
  content: string
  page: string
  /** Ids of the files that the servers have in its records, once it is done. */
  filed: () => Promise<{ isDone: boolean; ids: unknown[] }>
}

const lists = ['ticket', 'pcm', 'gwh', 'sm', 'gwr', 'acm'].map(list => `${list}AttachmentIds`)
const workOf = (account: string, content: string): Job => {
  // Kept from the first call of filed(). Searching by content prefers a day that is not completed,
  // so once this one is done the same search could find another.
  let id = ''
  return {
    account,
    content,
    page: 'pages/quorlin/daily/workFlow_zq',
    async filed() {
      id ||= (await dayOf(content)).id
      const day = (await dayWith(id))!
      // A list that the day does not have counts as empty, so the ids are simply those of all six
      // lists together.
      return { isDone: day.state === 'COMPLETED', ids: lists.flatMap(list => day[list] ?? []) }
    },
  }
}
interface Inspection {
  id: string
  state: string
  attachmentIds?: string[]
}
const inspection: Job = {
  account: 'supervisor',
  content: '河口村 1 号台区',
  page: 'pages/quorlin/onDuty/dealDutyPlan',
  // Done as soon as one inspection is completed whose id does not begin with A7. The ids of all
  // such inspections are put together.
  async filed() {
    const { inspections } = await state<{ inspections: Inspection[] }>('fieldwork')
    const done = inspections.filter(({ id, state }) => state === 'COMPLETED' && !id.startsWith('A7'))
    return { isDone: done.length > 0, ids: done.flatMap(({ attachmentIds }) => attachmentIds ?? []) }
  },
}

/**
 * Camera image, file on the phone and file on the server all go through this one function; only so
 * can they be matched.
 */
const hashOf = (content: Buffer) => createHash('md5').update(content).digest('hex').slice(0, 8)
const troubled = ['_start', '_finish', '_complete', '_commit', 'uploadBatchFile', 'plans/planId', 'token']
const calm = { fail: [], loseAnswer: [], loseRequest: [], twice: [], slow: 0 }

/**
 * One phone at one job. It holds the random numbers, the log, the state of the network and the
 * photos taken. Most actions swallow a failed tap and carry on, because a button that is covered
 * or gone is part of such a day; what counts is the comparison at the end.
 */
class Day {
  /**
   * From the hash of each photo to the section it was taken for. The final check goes through
   * these keys.
   */
  readonly taken = new Map<string, string>()
  private readonly name: string
  private readonly begin = Date.now()
  private drawn: number
  private seen: Buffer = Buffer.of()
  private isOffline = false

  constructor(
    seed: number,
    readonly phone: InstalledPhone,
    private readonly job: Job,
  ) {
    this.drawn = seed * 7919
    mkdirSync('test-results', { recursive: true })
    this.name = `day-${seed}`
    // Notes are appended, so the log of an earlier run with the same seed has to go first.
    rmSync(`test-results/${this.name}.log`, { force: true })
    const look = phone.seen.bind(phone)
    // Wraps the camera of the phone so that the last image it delivered is kept here for hashing.
    // The bind is needed because the original is called without its object.
    phone.seen = async () => (this.seen = await look())
  }

  note(text: string): void {
    const time = ((Date.now() - this.begin) / 1000).toFixed(1)
    appendFileSync(`test-results/${this.name}.log`, `${time} ${text}\n`)
  }
  /** What was on the screen is kept too. */
  private async stuck(why: string): Promise<void> {
    this.note(`  ${why}`)
    await this.phone.picture(this.name).catch(() => undefined)
  }
  /**
   * Draws the next number and picks an entry by it. Seed 1 starts from 7919; the first draw gives
   * 626273788, about 0.29 of the range, so 25 entries yield index 7. An empty list gives undefined
   * but still uses up a draw. The same seed gives the same row of numbers, though a dialog that
   * appears at another moment can shift who uses which.
   */
  one<T>(list: readonly T[]): T {
    this.drawn = (this.drawn * 1103515245 + 12345) % 2147483648
    return list[Math.floor((this.drawn / 2147483648) * list.length)]!
  }
  pause = (ms: number) => this.phone.page.waitForTimeout(ms)

  /** Answers whatever the app asks. */
  async answer(): Promise<void> {
    // One answer may bring up the next question, so up to eight are handled in turn. It returns as
    // soon as no dialog is left.
    for (let turn = 0; turn < 8; turn++) {
      const dialog = shown(this.phone, '[role=alertdialog], [role=dialog]').first()
      if (!(await dialog.count())) return
      const text = (await dialog.innerText({ timeout: 1000 }).catch(() => '')).replace(/\s+/g, ' ')
      // Draws a number only when this question is asked: half of the time the phone declines to go
      // offline.
      const stays = text.includes('是否切换到离线状态') && this.one([true, false])
      this.note(`  asked: ${text.slice(0, 60)}${stays ? ' - no' : ''}`)
      await this.pause(320)
      // The order matters where a dialog has several of these buttons: the one that goes ahead is
      // taken before 取消.
      for (const name of stays ? ['取消'] : ['确定', '知道了', '继续作业', '取消']) {
        const button = dialog.getByRole('button', { name, exact: true })
        if (!(await button.count())) continue
        await button
          .last()
          .click({ timeout: 2000 })
          .catch(() => undefined)
        break
      }
      await this.pause(350)
    }
  }

  /** Whether the page of the work is open now. */
  async open(): Promise<boolean> {
    await this.answer()
    // A token that was refused is taken for a wrong password.
    if (await shown(this.phone, '[data-page="pages/comm/login"]').count()) {
      await this.phone.signIn(this.job.account)
      await this.pause(3000)
      await this.answer()
    }
    const isOpen = () => shown(this.phone, `[data-page="${this.job.page}"]`).count()
    if (await isOpen()) return true
    const tab = shown(this.phone, 'nav').getByText('待办', { exact: true })
    // Only the inspection is reached through this tab; the plans are looked for on the page that
    // is showing.
    if (this.job === inspection && (await tab.count()))
      await tab.click({ timeout: 3000 }).catch(() => undefined)
    const way = shown(this.phone, 'article')
      .filter({ hasText: this.job.content })
      .getByRole('button', { name: /^(开工|继续作业|执行|执行计划)$/ })
    await way
      .first()
      .click({ timeout: 6000 })
      .catch(() => this.stuck('no way in'))
    await this.pause(600)
    await this.answer()
    // A way that could not be tapped is no error here. The caller learns from false that it has to
    // leave the step out.
    return (await isOpen()) > 0
  }

  async photograph(wanted?: string): Promise<void> {
    const sections = shown(this.phone, 'section.card').filter({
      has: this.phone.page.getByRole('button', { name: '拍照' }),
    })
    // Without a wish, any section that has a camera button is drawn. If there is none, the title
    // is undefined and the step ends with a note.
    const title = wanted ?? this.one(await sections.getByRole('heading').allInnerTexts())
    if (!title) return this.note('  nothing to photograph')
    const shutter = sections.filter({ hasText: title }).getByRole('button', { name: '拍照' }).first()
    try {
      // A trial click waits until the button can be tapped but does not tap it. A covered button
      // thus ends in the note below before the camera is opened.
      await shutter.click({ trial: true, timeout: 8000 })
      await photograph(this.phone, title, 1)
      // Entered only after the photo has been taken without an error; one that failed is not
      // expected on the servers.
      this.taken.set(hashOf(this.seen), title)
      this.note(`  photo ${hashOf(this.seen)}: ${title}`)
    } catch {
      this.note(`  no photo: ${title}`)
    }
  }

  /** The button at the thumb. */
  async submit(): Promise<void> {
    await this.answer()
    const button = inFooter(this.phone).getByRole('button').last()
    const name = await button.innerText({ timeout: 2000 }).catch(() => 'nothing')
    await button.click({ timeout: 5000 }).catch(() => this.note('  could not'))
    this.note(`  pressed ${name}`)
    if (name !== '收工') return
    await this.pause(350)
    await this.answer()
  }

  /** One of the other ways. */
  async press(name: string): Promise<void> {
    const more = inFooter(this.phone).getByRole('button', { name: '更多操作' })
    if (!(await more.count())) return
    await more.click({ timeout: 3000 }).catch(() => undefined)
    await this.pause(350)
    const way = this.phone.page.getByRole('menuitem', { name, exact: true })
    // If the sheet does not offer this way it is closed by its own cancel button, or it would
    // cover the page for the steps that follow.
    const chosen = (await way.count()) ? way : this.phone.page.locator('.sheet .cancel')
    await chosen.click({ timeout: 2000 }).catch(() => undefined)
    await this.pause(350)
  }

  /**
   * Without an argument it switches over: online, isOffline is false, so isThere becomes false and
   * the network goes. The evening passes true to have it back whatever the state.
   */
  async turnNetwork(isThere = this.isOffline): Promise<void> {
    this.isOffline = !isThere
    await this.phone.offline(!isThere)
  }

  async kill(...waits: number[]): Promise<void> {
    // Repeating a value makes it likelier: of 0, 0, 30 the kill comes at once in two cases out of
    // three.
    const wait = this.one(waits)
    await new Promise(resolve => setTimeout(resolve, wait))
    await this.phone.restart()
    this.note(`  killed after ${wait} ms`)
    await this.pause(2000)
  }

  async trouble(): Promise<void> {
    // An outright failure is listed twice and so comes up in two draws out of five. Only that kind
    // carries a status.
    const kind = this.one(['fail', 'fail', 'loseAnswer', 'loseRequest', 'twice'])
    const status = kind === 'fail' ? this.one([400, 500, 503]) : undefined
    const what = { path: this.one(troubled), times: this.one([1, 2]), status }
    this.note(`  ${kind} ${JSON.stringify(what)}`)
    await switchSandbox({ [kind]: what })
  }

  /** Where the phone has what the servers lack. */
  whereabouts(hash: string): string {
    const { disk, system } = this.phone.handset
    const folder = disk.folder(system === 'ios' ? 'LIBRARY_NO_CLOUD' : 'DATA')
    const textOf = (...path: string[]) => readFileSync(join(folder, ...path))
    // Finds the photo by its content, then the records that mention its file name. A file without
    // such a record is still there, but none of the keys point to it.
    const file = readdirSync(join(folder, 'media')).find(name => hashOf(textOf('media', name)) === hash)
    const keys = readdirSync(join(folder, 'keys')).filter(name => file && textOf('keys', name).includes(file))
    return file ? `${file} in ${keys.join(', ') || 'no open record'}` : 'not on the phone either'
  }
}

for (let seed = first; seed < first + count; seed++)
  it(`every photo of day ${seed} arrives`, { timeout: 600_000 }, async () => {
    // With three jobs and two systems, six seeds in a row meet every pair: seed 1 is the member on
    // android, seed 2 the inspection on ios.
    const job = [workOf('director', '跌落式'), workOf('member', '低压熔断器'), inspection][seed % 3]!
    const system = seed % 2 ? 'android' : 'ios'
    const phone = await signedIn(job.account, undefined, new InstalledPhone(system))
    // Called for its effect: a plan fixes the id of its day here, before any step can complete it.
    await job.filed()
    const day = new Day(seed, phone, job)
    day.note(`${job.account} on ${system}`)
    // A phone that starts without a network knows the real day only.
    const later = (minutes: number) => switchSandbox({ clockAhead: minutes * 60_000 })
    const steps: [weight: number, name: string, act: () => Promise<unknown>][] = [
      [7, 'photo', async () => (await day.open()) && day.photograph()],
      [2, 'photo, kill', async () => (await day.open()) && (await day.photograph(), day.kill(0, 0, 30))],
      [2, 'submit', async () => (await day.open()) && day.submit()],
      [2, 'submit, kill', async () => (await day.open()) && (await day.submit(), day.kill(0, 50, 200, 600))],
      [1, 'upload', async () => (await day.open()) && day.press('上传')],
      [1, 'keep', async () => (await day.open()) && day.press('离线提交')],
      [1, 'kill', () => day.kill(0, 300, 1000)],
      [2, 'network', () => day.turnNetwork()],
      [3, 'trouble', () => day.trouble()],
      [1, 'calm', () => switchSandbox(calm)],
      [1, 'slow', () => switchSandbox({ slow: 300 })],
      [1, 'expired tokens', () => switchSandbox({ expireTokens: true })],
      [1, 'later', () => later(day.one([15, 30, 60]))],
    ]
    // Repeats each step by its weight. The weights add up to 25, so a plain photo comes up in 7
    // draws out of 25.
    const all = steps.flatMap(step => Array<typeof step>(step[0]).fill(step))
    for (let at = 0; at < 30 && !(await job.filed()).isDone; at++) {
      const [, name, act] = day.one(all)
      day.note(name)
      await act()
      await day.pause(day.one([0, 200, 700]))
    }

    day.note('evening')
    // Ends the faults before the job is finished, for the check asks whether photos survived them,
    // not whether they arrive during them.
    await switchSandbox(calm)
    await day.turnNetwork(true)
    for (let turn = 1; turn < 12 && !(await job.filed()).isDone; turn++) {
      // From 72 minutes ahead in the first turn to 192 in the eleventh: each turn is later than
      // the one before, and later than the 60 that a step of the day sets at most.
      await later(60 + 12 * turn)
      await day.kill(0)
      // If the page cannot be reached, the next turn tries again with a fresh start and a later
      // clock.
      if (!(await day.open())) continue
      await phone.settled()
      // A slow machine asks late.
      await day.answer()
      const left = phone.page.locator('li', { hasText: '开工' }).filter({ hasText: '未上传' })
      if (await left.count()) await left.getByRole('button').click()
      const lacking = shown(phone, 'section.card').filter({ hasText: '还差' })
      // Takes what the sections still lack, four at most in a turn. These photos are entered like
      // the others and have to arrive too.
      for (let more = 0; more < 4 && (await lacking.count()); more++)
        await day.photograph(await lacking.first().getByRole('heading').innerText())
      // By the clock that was moved on each place looks old, and is asked for twice.
      await day.pause(2500)
      await day.submit()
      await day.pause(2500)
    }
    const { isDone, ids } = await job.filed()
    // Fetches the files themselves, since an id in a record does not yet show that the right bytes
    // lie behind it.
    const arrived = await Promise.all(
      ids.map(async id =>
        hashOf(Buffer.from(await (await fetch(`${address}/sandbox/file/${id as string}`)).arrayBuffer())),
      ),
    )
    const missing = [...day.taken.keys()].filter(hash => !arrived.includes(hash))
    for (const hash of missing) day.note(`MISSING ${hash} ${day.taken.get(hash)}: ${day.whereabouts(hash)}`)
    day.note(`${day.taken.size} photos taken, ${missing.length} missing`)
    // Both are compared at once, so a failure shows whether the job was left undone, photos are
    // missing, or both.
    expect({ isDone, missing }).toEqual({ isDone: true, missing: [] })
    // No photo may be filed twice, as could happen when an upload is repeated after its answer was
    // lost.
    expect(new Set(arrived).size).toBe(arrived.length)
  })
