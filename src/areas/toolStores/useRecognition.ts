import { computed, reactive, shallowRef, type MaybeRefOrGetter } from 'vue'
import { done, type Result } from '@/common/result'
import { useForm } from '@/composables/useForm'
import { toldOf } from './takenSince'
import { isScanned, type IdMember, type StoreTool } from './rows'

/**
 * Tools of a list that are proved one by one. Those that were recognised outlive the app, until they are sent or the
 * page is left.
 */
export function useRecognition<T extends StoreTool>({
  load,
  draft,
  members,
  isHandled,
}: {
  load: () => Promise<Result<T[]>>
  /** Names the order and the step. */
  draft: MaybeRefOrGetter<string>
  members: IdMember[]
  /** The step was done for this tool before. */
  isHandled: (tool: T) => boolean
}) {
  const tools = shallowRef<T[]>([])
  const last = shallowRef<T>()
  const form = useForm<{ found: string[] }>(
    async () => {
      const reply = await load()
      if (!reply.success) return reply
      tools.value = reply.data
      last.value = undefined
      return done({ found: [] })
    },
    { draft, isNew: true },
  )
  const found = computed(() => form.data?.found ?? [])
  const open = computed(() => tools.value.filter(tool => !isHandled(tool)))
  const has = (tool: T) => found.value.includes(tool.id)

  return reactive({
    form,
    tools,
    open,
    recognised: computed(() => open.value.filter(has)),
    missing: computed(() => open.value.filter(tool => !has(tool))),
    /** The tool that was scanned just now. */
    last,
    isHandled,
    /** What was recognised stays so, unless somebody else has done the step for it: some lists have only what is left. */
    async refresh() {
      const sent = open.value.filter(has)
      const reply = await load()
      if (!reply.success) return
      tools.value = reply.data
      const left = open.value.map(({ id }) => id)
      const gone = sent.filter(({ id }) => !left.includes(id))
      return toldOf(gone, `已由他人办理${gone.length < sent.length ? '，其余器具可再次提交' : ''}`)
    },
    /** Marks what the text means; false when it means nothing here. */
    find(text: string, fits: typeof isScanned = isScanned): boolean {
      const meant = tools.value.filter(tool => fits(tool, text, members))
      last.value = meant[0]
      form.data?.found.push(...meant.filter(tool => !has(tool) && !isHandled(tool)).map(({ id }) => id))
      return meant.length > 0
    },
  })
}
export type Recognition = ReturnType<typeof useRecognition>
