import { computed, reactive, ref, watch } from 'vue'
import { done } from '@/common/result'
import { useAction } from '@/composables/useAction'
import { draftOf, dropDraft, keepDraft } from '@/composables/useDraft'
import { useForm } from '@/composables/useForm'
import { same } from '@/common/code'
import { scanCode } from '@/platform/scan'
import { ask, toast } from '@/platform/ui'
import { lookUp } from './lookUp'
import { isListed, nameOfTool, numberIn, type StoreTool } from './rows'
import { takenSince, takenText } from './takenSince'
import { useHandOut } from './unfit'
import { tell } from './useStep'

/**
 * Tools that scans put together, one by one. They outlive the app, until they are sent or the page is left. Where they
 * are taken for a ticket, the code of another one can be scanned: then they are that one's. What the page lets choose
 * beside them is kept with them.
 */
export function useCollection(step: string, start?: string) {
  const ticket = ref(start)
  const draft = () => `${step}${ticket.value ?? ''}`
  const form = useForm<{ tools: StoreTool[]; choice: Record<string, string> }>(
    async () => done({ tools: [], choice: {} }),
    { draft, isNew: true },
  )
  const tools = computed(() => form.data?.tools ?? [])
  const { restored, mayHandOut } = useHandOut()
  watch(
    () => form.data,
    data => data && restored(data.tools),
  )

  const has = (list: StoreTool[], { id }: StoreTool) => list.some(tool => same(tool.id, id))
  const keep = (list: StoreTool[]) =>
    list.length ? keepDraft(draft(), { tools: list }, { tools: [] }) : dropDraft(draft())
  /** The ticket before the last one that was scanned, and what was there for that one already. */
  let former: { number?: string; begun: StoreTool[]; added: StoreTool[] } | undefined

  async function moveTo(number: string) {
    const [left, name] = [ticket.value, draft()]
    ticket.value = number
    if (draft() === name) return
    // Some may have been scanned for it before.
    const begun = draftOf<{ tools?: StoreTool[] }>(draft())?.tools ?? []
    const added = begun.filter(tool => !has(tools.value, tool))
    former = { number: left, begun, added }
    const before = tools.value.length
    tools.value.push(...added)
    restored(tools.value.slice(before))
    if (begun.length) toast('已恢复上次未提交的内容')
    await keep(tools.value)
    await dropDraft(name)
  }

  const add = useAction((text: string) => ({
    mask: '加载中',
    send: () => lookUp(text),
    then: async reply => {
      const [found] = reply?.data ?? []
      if (!found) return tell('未匹配到对应的器具')
      if (has(tools.value, found)) return tell('该器具已在列表中')
      tools.value.push(found)
    },
    refused: ({ message }) => tell(message || '加载失败'),
  }))

  function drop(gone: Pick<StoreTool, 'id'>[]) {
    const ids = gone.map(({ id }) => id)
    form.data!.tools = tools.value.filter(({ id }) => !ids.includes(id))
  }

  return reactive({
    form,
    tools,
    ticket,
    async scan() {
      const text = await scanCode()
      if (!text) return
      const number = start === undefined ? undefined : numberIn(text)
      if (number) return moveTo(number)
      if (tools.value.some(tool => isListed(tool, text))) return tell('该器具已在列表中')
      return add(text)
    },
    /** The scanned ticket was the wrong one: each has its own tools again. Says whether there is a former one. */
    async moveBack(): Promise<boolean> {
      if (!former) return false
      const { number, begun, added } = former
      former = undefined
      await keep(begun)
      ticket.value = number
      form.data!.tools = tools.value.filter(tool => !has(added, tool))
      await keep(tools.value)
      return true
    },
    /** Whether they may leave the store as they are. */
    mayHandOut: () => mayHandOut(tools.value),
    /** These are out already. */
    drop,
    /** Takes off those that somebody else has by now. */
    async refresh(find = takenSince) {
      const taken = await find([...tools.value])
      // Where none would be left, there is nothing to go on with.
      const isRest = taken.length < tools.value.length
      if (isRest) drop(taken)
      return takenText(taken, isRest)
    },
    async remove(tool: StoreTool) {
      if (!(await ask({ title: '提示', content: '是否确定删除', about: nameOfTool(tool) }))) return
      tools.value.splice(tools.value.indexOf(tool), 1)
      await tell('删除成功')
    },
  })
}
