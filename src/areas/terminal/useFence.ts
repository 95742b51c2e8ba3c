import { computed, onBeforeUnmount, shallowReactive } from 'vue'
import { changesOf, isSame } from '@/composables/changes'
import { settled, useTeller } from '@/composables/disputes'
import { draftOf, dropDraft, useDraft, withDraft } from '@/composables/useDraft'
import { useSend } from '@/composables/useSend'
import { valued } from '@/common/operation'
import { done, readable } from '@/common/result'
import { onHide, onLoad, onShow, usePage } from '@/platform/pages'
import { ask, toast } from '@/platform/ui'
import {
  getPersonPosition,
  getTeamPositions,
  getTerminalCodes,
  order,
  terminalTables,
  type HelmetBinding,
  type Position,
} from './calls'
import {
  builtInRegions,
  drawnIn,
  fencesOf,
  getFences,
  lacksBall,
  saveFences,
  squareAround,
  withBall,
  withFence,
  withoutLast,
  workArea,
  type BallText,
  type Drawn,
  type Fence,
  type MarkKind,
} from './fence'
import { fitOf, type Picture } from './picture'

/** Open fences by day: a terminal reports positions until the last one is closed. */
const open = new Map<string, number>()

/** The fence of a day's site, and who moves there. It is drawn by walking to its corners with a helmet. */
export function useFence(planId: string, monitors: boolean, team: HelmetBinding[]) {
  const page = usePage()
  const wearers = team.filter(each => each.devCode)
  const state = shallowReactive({
    phase: 'loading' as 'loading' | 'failed' | 'ready',
    regions: builtInRegions,
    wearer: wearers[0],
    /** Complete fences, one for each region. */
    fences: [] as Fence[],
    /** The fence of the chosen region, as far as it is drawn. */
    fence: { type: workArea, points: [], ball: [] } as Fence,
    hasEntrance: false,
    /** The kind of mark that was set last, while there is one to take back. */
    lastKind: undefined as MarkKind | undefined,
    isChanged: false,
    people: [] as Position[],
    /** The positions could not be renewed. */
    isStale: false,
  })
  let lastBall: BallText | undefined

  // --- what is seen ------------------------------------------------------------------------------------------------

  const view = shallowReactive({ fit: fitOf([]), showsPeople: true })
  const picture = computed((): Picture => ({
    fit: view.fit,
    fence: state.fence,
    hasEntrance: state.hasEntrance,
    people: view.showsPeople ? state.people : [],
  }))
  function refit(showsPeople = true) {
    const { points, ball } = state.fence
    Object.assign(view, { fit: fitOf([...points, ...ball, ...state.people]), showsPeople })
  }

  // --- positions ---------------------------------------------------------------------------------------------------

  /** Asks the helmets; the first position that they gave. */
  async function locate(quiet = false): Promise<Position | undefined> {
    const { wearer } = state
    if (!monitors && !wearer) return undefined
    const reply = monitors ? await getTeamPositions(planId, quiet) : await getPersonPosition(wearer!, quiet)
    state.isStale = !reply.success
    if (!reply.success) return undefined
    if (JSON.stringify(reply.data) !== JSON.stringify(state.people)) state.people = reply.data
    return reply.data[0]
  }

  let asking = false
  async function tick() {
    if (asking) return
    asking = true
    const before = state.people
    await locate(true)
    asking = false
    // A new mark is seen before the person who stands on it.
    if (state.people !== before || !view.showsPeople) refit()
  }
  let stop = () => {}
  function start() {
    stop()
    if (page.shown && (monitors || state.wearer)) stop = page.every(2000, tick)
  }
  async function refresh() {
    await locate()
    refit()
  }

  // --- opening and closing -----------------------------------------------------------------------------------------

  function enter(type: string) {
    state.fence = state.fences.find(fence => fence.type === type) ?? { type, points: [], ball: [] }
    state.hasEntrance = state.fence.points.length > 2
  }

  const draftName = `fence/${planId}`
  /** As the server had them. */
  let stored: Drawn = {}
  const drawn = (): Drawn => drawnIn(...state.fences, state.fence)
  useDraft(
    draftName,
    drawn,
    // Who only watches sketches an area that nobody shall submit.
    () => state.isChanged && !monitors,
    () => stored,
  )
  let areas: Drawn = {}
  useTeller((record, values) =>
    record === areas
      ? Object.entries(values).map(([type, text]) => ({
          label: state.regions.find(({ code }) => code === type)?.label ?? '围栏',
          text: text ? `${(JSON.parse(String(text)) as Fence).points.length} 个点` : '',
        }))
      : [],
  )
  /** Lays the areas that were drawn here over those that are there by now. */
  async function takeDraft(): Promise<boolean> {
    if (!draftOf(draftName)) return true
    const { form, disputed } = withDraft(draftName, stored)
    areas = form
    if (disputed.length && !(await settled(page, disputed))) return false
    const fences = fencesOf(form)
    state.fences = fences.reduce(withFence, [])
    state.isChanged = !isSame(form, stored)
    const own = fences.filter(({ type }) => form[type] !== stored[type])
    const unfinished = own.find(fence => !state.fences.includes(fence))
    enter((unfinished ?? own[0])?.type ?? workArea)
    if (unfinished) state.fence = unfinished
    return true
  }

  let isOpen = true
  async function setUp() {
    state.phase = 'loading'
    const came = await readable(async () => done(await bring()))
    if (!came.success) state.phase = 'failed'
  }
  async function bring() {
    await order(planId, 'locatUp')
    const regions = await getTerminalCodes(terminalTables.regions)
    if (regions.success && regions.data.length)
      state.regions = regions.data.toSorted(
        (a, b) => Number(b.code === workArea) - Number(a.code === workArea),
      )
    if (!monitors) await order(planId, 'camReset')
    const found = await getFences(planId)
    // What was saved for other regions would be lost with the next saving.
    if (!found.success) return void (state.phase = 'failed')
    stored = drawnIn(...found.data)
    state.fences = found.data
    enter(workArea)
    if (!monitors && !(await takeDraft())) return
    await locate()
    refit()
    state.phase = 'ready'
    if (isOpen) start()
  }
  open.set(planId, (open.get(planId) ?? 0) + 1)
  onLoad(setUp)
  onShow(() => {
    if (state.phase !== 'ready') return
    // Somebody else may have closed it meanwhile.
    void order(planId, 'locatUp')
    start()
  })
  onHide(() => stop())
  onBeforeUnmount(() => {
    isOpen = false
    stop()
    const others = open.get(planId)! - 1
    open.set(planId, others)
    if (!others) void order(planId, 'locatDown')
  })

  // --- drawing -----------------------------------------------------------------------------------------------------

  function change(fence: Partial<Fence>) {
    state.fence = { ...state.fence, ...fence }
    Object.assign(state, { hasEntrance: false, isChanged: true })
  }

  /** Whatever else was wrong has been told. */
  const tellNoPosition = () => {
    if ((monitors || state.wearer) && !state.isStale) toast('暂未获取到安全帽的位置，请到开阔处重试')
  }
  let marking = false
  async function mark(put: (position: Position) => void) {
    if (marking) return
    marking = true
    const position = await locate()
    if (position) put(position)
    else tellNoPosition()
    refit(false)
    // The second of two taps would mark the same place again.
    page.after(500, () => (marking = false))
  }
  const addPoint = () =>
    mark(position => {
      change({ points: [...state.fence.points, position] })
      state.lastKind = 'point'
    })
  const setBall = (txt: BallText) =>
    mark(position => {
      change({ ball: withBall(state.fence.ball, { ...position, txt }) })
      state.lastKind = 'ball'
      lastBall = txt
    })

  function removeLast() {
    if (!state.lastKind) return
    const { kind, ...left } = withoutLast(state.fence, state.lastKind, lastBall)
    change(left)
    state.lastKind = left.points.length || left.ball.length ? kind : undefined
    view.showsPeople = true
  }
  async function startAgain() {
    if (!(await ask({ content: '是否清空所有点重新开始绘制？' }))) return
    change({ points: [], ball: [] })
    state.lastKind = undefined
  }

  /** Keeps what is complete of the region that is left. */
  function chooseRegion(type: string) {
    state.fences = withFence(state.fences, state.fence)
    enter(type)
    refit()
  }
  async function chooseWearer(wearer: HelmetBinding) {
    state.wearer = wearer
    await refresh()
    start()
  }

  async function drawSquare() {
    const isDrawn = state.fences.length || state.fence.points.length
    const content = '已绘制的围栏将被替换，是否继续？'
    if (!monitors && isDrawn && !(await ask({ content }))) return
    await locate()
    const [centre] = state.people
    if (!centre) return tellNoPosition()
    state.fences = [squareAround(centre)]
    state.isChanged = true
    enter(workArea)
    refit()
  }

  const submit = useSend(() => {
    const { fence } = state
    const fences = withFence(state.fences, fence)
    const isWorkArea = fence.type === workArea
    return {
      draft: draftName,
      checks: () => [
        { when: fence.points.length < 3, toast: '围栏至少需要绘制三个点' },
        {
          when: (isWorkArea && fence.ball.length < 2) || fences.some(lacksBall),
          toast: '请设置布控球位置或方向',
        },
      ],
      async build() {
        // All areas are saved at once: those that somebody else has drawn meanwhile have to be among them.
        const found = await getFences(planId)
        if (!found.success) return found
        return done({ ...drawnIn(...found.data), ...changesOf(stored, drawnIn(...fences)).now } as Drawn)
      },
      send: all => saveFences(planId, fencesOf(all)),
      // Areas that nobody has changed are there, whether or not the server takes them.
      before: () => (state.isChanged ? [] : undefined),
      traces: async all =>
        valued(await getFences(planId), found => isSame(drawnIn(...found), drawnIn(...fencesOf(all)))),
      done: '保存成功',
      then(_, { what }) {
        stored = what
        Object.assign(state, { fences: fencesOf(stored), hasEntrance: true, isChanged: false })
        void dropDraft(draftName)
      },
    }
  })

  return {
    state,
    wearers,
    picture,
    setUp,
    refresh,
    addPoint,
    setBall,
    removeLast,
    startAgain,
    chooseRegion,
    chooseWearer,
    drawSquare,
    submit,
  }
}
