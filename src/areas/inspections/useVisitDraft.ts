import { reactive, ref } from 'vue'
import type { MediaItem } from '@/common/media'
import { draftOf, dropDraft, useDraft } from '@/composables/useDraft'
import { lastTry } from '@/composables/useSend'
import { onShow } from '@/platform/pages'
import { ask, toast } from '@/platform/ui'
import { draftOfFinding } from './opener'

/** The record of a visit while it is being written. */
export interface VisitForm {
  imageList: MediaItem[]
}

export const noRoom = '手机存储空间不足，未能保存'

interface Options<F> {
  fresh: () => F
  /** Something is there that must not get lost. */
  isBegun: (form: F) => boolean
  /** After all was given up: fills in what is known. */
  begin: () => Promise<unknown>
  /** What the form began with, where somebody else may change it too. */
  start?: () => F | undefined
  /** It isn't clear yet what the form holds: until then the phone keeps what it has. */
  waits?: () => boolean
}

/** Keeps the record of a visit on the phone from the first tap. */
export function useVisitDraft<F extends VisitForm>(name: string, options: Options<F>) {
  const { fresh, begin, start, waits = () => false } = options
  const draft = draftOf<F>(name)
  const form = reactive({ ...fresh(), ...draft }) as F
  const isBegun = () => options.isBegun(form)

  /** Something is there that was written before the page was opened. */
  const restored = ref(!!draft && isBegun())
  const oldPhotos = new Set(form.imageList.map(photo => photo.filePath))
  let begun = restored.value
  const {
    save: keep,
    forget,
    began,
  } = useDraft(
    name,
    () => form,
    () => !waits() && (begun ||= isBegun()),
    start,
  )
  const save = async () => {
    if (!waits()) await keep()
  }
  const keepDraft = () =>
    save().then(
      () => toast('本地保存成功'),
      () => toast(noRoom),
    )

  /** The app ended while a violation was being written. */
  const unfinished = ref(false)
  onShow(() => (unfinished.value = !!draftOf(draftOfFinding({ draft: name }, 'violation'))))

  /** A violation came in from its page. */
  function found() {
    unfinished.value = false
    void save().catch(() => undefined)
  }

  /** Gives up what was written before, but not the photos that came since. */
  async function startOver() {
    const imageList = form.imageList.filter(photo => !oldPhotos.has(photo.filePath))
    await dropDraft(name)
    begun = restored.value = unfinished.value = false
    Object.assign(form, fresh(), { imageList })
    await begin()
  }
  async function restart() {
    const content = '上次填写的内容、照片和违章将被删除，是否重新填写？'
    if (await ask({ content, confirmText: '重新填写' })) await startOver()
  }
  return {
    name,
    form,
    hasDraft: !!draft,
    isBegun,
    /** It went out, and its answer is missing. */
    isUnanswered: () => !!lastTry(name),
    restored,
    unfinished,
    found,
    save,
    began,
    keepDraft,
    forget,
    startOver,
    restart,
  }
}
export type VisitDraft<F extends VisitForm = VisitForm> = ReturnType<typeof useVisitDraft<F>>
