import { computed, reactive, ref } from 'vue'
import { done } from '@/common/result'
import { useAction } from '@/composables/useAction'
import { draftOf, dropDraft, keepDraft } from '@/composables/useDraft'
import { useForm } from '@/composables/useForm'
import { same } from '@/common/code'
import { scanCode } from '@/platform/scan'
import { ask, toast } from '@/platform/ui'
import { lookUp } from './lookUp'
import { isListed, numberIn, type StoreTool } from './rows'
import { takenSince, takenText } from './takenSince'
import { tell } from './useStep'

/**
 * Tools that scans put together, one by one. They outlive the app, until they are sent or the page is left. Where they
 * are taken for a ticket, the code of another one can be scanned: then they are that one's.
 */
export function useCollection(step: string, start?: string) {
  const ticket = ref(start)
  const draft = () => `${step}${ticket.value ?? ''}`
  const form = useForm<{ tools: StoreTool[] }>(async () => done({ tools: [] }), { draft })
  const tools = computed(() => form.data?.tools ?? [])

  async function moveTo(number: string) {
    const former = draft()
    ticket.value = number
    if (draft() === former) return
    // Some may have been scanned for it before.
    const begun = draftOf<{ tools?: StoreTool[] }>(draft())?.tools ?? []
    tools.value.push(...begun.filter(({ id }) => !tools.value.some(tool => same(tool.id, id))))
    if (begun.length) toast('已恢复上次未提交的内容')
    if (tools.value.length) await keepDraft(draft(), { tools: tools.value }, { tools: [] })
    await dropDraft(former)
  }

  const add = useAction((text: string) => ({
    mask: '加载中',
    send: () => lookUp(text),
    then: async reply => {
      const [found] = reply?.data ?? []
      if (!found) return tell('未匹配到对应的器具')
      if (tools.value.some(({ id }) => same(id, found.id))) return tell('该器具已在列表中')
      tools.value.push(found)
    },
    refused: ({ message }) => tell(message || '加载失败'),
  }))

  function drop(gone: StoreTool[]) {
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
    /** Some are out already. */
    drop,
    async refresh() {
      const taken = await takenSince(tools.value)
      if (taken.length) drop(taken)
      return takenText(taken)
    },
    async remove(tool: StoreTool) {
      if (!(await ask({ title: '提示', content: '是否确定删除' }))) return
      tools.value.splice(tools.value.indexOf(tool), 1)
      await tell('删除成功')
    },
  })
}
