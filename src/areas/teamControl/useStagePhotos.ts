import { computed, ref, watch } from 'vue'
import { same } from '@/common/code'
import type { MediaItem, MediaType } from '@/common/media'
import { stages, type StageIndex } from '@/common/stages'
import { storedItem } from '@/common/util/storedMedia'
import { draftsOf, keepDrafts, notAmong } from './drafts'
import type { Day } from './useDay'

/** The photos of the open stage: what the server has, and what was not submitted yet. */
export function useStagePhotos(day: Day) {
  const index = ref<StageIndex>(0)
  const items = ref<MediaItem[]>([])
  const stage = computed(() => stages[index.value])
  const isDone = computed(() => index.value < day.done.value)
  const isOwn = ({ personId }: MediaItem) => same(personId, day.me)
  const planId = () => day.state.day!.id

  /** What was not submitted, also before the app was closed. */
  const leftIn = (wanted: StageIndex) => notAmong(day.itemsOf(wanted), draftsOf(planId(), wanted))

  function openStage(wanted: StageIndex, without: MediaItem[] = []) {
    index.value = wanted
    const out = isDone.value ? [] : without
    const stored = notAmong(out, day.itemsOf(wanted)).map(item => ({ ...item, unEdit: isDone.value }))
    items.value = [...stored, ...leftIn(wanted)]
    if (!day.offline.value) void tellKinds()
  }

  /** Opens the stage that is due. Where somebody stays in his, what he took out of it stays out until it ends. */
  async function reload(stays = false, mayTake?: () => boolean) {
    const opened = index.value
    const before = stays ? day.itemsOf(opened) : []
    if (!(await day.load(mayTake))) return
    const out = index.value === opened ? notAmong(items.value, before) : []
    openStage(Math.min(stays ? index.value : 2, day.done.value) as StageIndex, out)
  }

  const kinds = new Map<string, MediaType>()
  /** The day names its files by ids alone; the file service tells photos from videos and papers. */
  const tellKinds = () =>
    Promise.all(
      items.value.map(async item => {
        if (!item.fileId || item.filePath) return
        if (!kinds.has(item.fileId)) kinds.set(item.fileId, (await storedItem(item.fileId)).type)
        item.type = kinds.get(item.fileId)!
      }),
    )

  /** Neither on the server nor waiting to be sent there. */
  const unsent = () => notAmong(day.itemsOf(index.value), items.value)
  /** A full phone keeps them on the page only. */
  const keep = (photos: MediaItem[]) => keepDrafts(planId(), index.value, photos).catch(() => undefined)
  const keepUnsent = () => keep(unsent())
  watch(items, keepUnsent)

  return {
    index,
    stage,
    items,
    isDone,
    openStage,
    reload,
    leftIn,
    unsent,
    keepUnsent,
    forget: () => keep([]),
    isOwn,
    own: () => items.value.filter(isOwn),
  }
}
export type StagePhotos = ReturnType<typeof useStagePhotos>
