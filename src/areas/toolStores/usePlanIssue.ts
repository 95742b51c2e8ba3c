import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { done } from '@/common/result'
import { write } from '@/common/storage'
import { getStoreRows } from '@/composables/getRows'
import { useAction } from '@/composables/useAction'
import { useForm } from '@/composables/useForm'
import { scanCode } from '@/platform/scan'
import { getPlanLines } from './plans'
import { isSameKind, numberIn, toolIdOf, type StoreTool } from './rows'
import { takenSince, takenText, toldOf } from './takenSince'
import { useHandOut } from './unfit'
import { tell } from './useStep'

/** The first line that a tool can fill: the one that it came with, or an open one of its kind. */
const lineFor = (lines: StoreTool[], tool: StoreTool): StoreTool | undefined =>
  lines.find(line => line.applianceId === tool.id) ??
  lines.find(line => !line.applianceId && isSameKind(line, tool))

const find = (id: string) =>
  asToolUser(userId =>
    getStoreRows<StoreTool>(`/into/api/common/appliance/list/${userId}`, undefined, { id }),
  )

/** What a day's plan needs, and the tools that were scanned for it. */
export function usePlanIssue(start: string) {
  const plan = ref(start)
  const lines = shallowRef<StoreTool[]>([])
  /** By the line that they fill. They outlive the app, until they are sent or the page is left. */
  const form = useForm<{ filled: Record<string, StoreTool>; store?: string }>(
    async () => {
      const reply = await loadLines()
      if (!reply.success) return reply
      if (!reply.data.length) void tell('工作票未绑定对应器具')
      return done({ filled: {} })
    },
    { draft: () => `planIssue ${plan.value}`, isNew: true },
  )
  const filled = (line: StoreTool) => form.data?.filled[line.id]
  const tools = computed(() =>
    lines.value.map((line): StoreTool => {
      const tool = filled(line)
      if (!tool) return line
      const { id, serialNum, pairCount, statusName, stationName } = tool
      return { ...line, applianceId: id, serialNum, pairCount, statusName, stationName }
    }),
  )
  const { restored, mayHandOut } = useHandOut()
  watch(
    () => form.data,
    data => data && restored(Object.values(data.filled)),
  )
  const last = shallowRef<StoreTool>()

  const add = useAction((id: string) => ({
    mask: '加载中',
    send: () => find(id),
    then: ({ rows: [tool] }) => {
      last.value = undefined
      if (!tool) return tell('未匹配到对应的器具')
      const known = tools.value.some(line => filled(line) && toolIdOf(line) === tool.id)
      if (known) return tell('该器具已在列表中')
      const line = lineFor(tools.value, tool)
      if (!line) return tell('该器具不在待领用的器具中')
      form.data!.filled[line.id] = tool
      form.data!.store = tool.stationName
      last.value = tool
    },
    refused: ({ message }) => tell(message || '加载失败'),
  }))

  async function loadLines() {
    const reply = await getPlanLines(plan.value, 0)
    if (reply.success) lines.value = reply.data
    return reply
  }

  return reactive({
    plan,
    form,
    tools,
    last,
    /** Whether they may leave the store as they are. */
    mayHandOut: () => mayHandOut(lines.value.flatMap(line => filled(line) ?? (line.applianceId ? line : []))),
    isFilled: (line: StoreTool) => !!filled(line),
    /**
     * What was scanned stays with its line. Where a colleague was quicker with the line, the tool goes to the next open one
     * of its kind; where there is none, or he has taken the tool itself, it is named.
     */
    async refresh() {
      await loadLines()
      const all = form.data!.filled
      const scanned = Object.values(all)
      const given = lines.value.flatMap(line =>
        line.applianceId && !filled(line) ? { ...line, id: line.applianceId } : [],
      )
      const out = await takenSince([...scanned, ...given])
      const isOpen = (line: string) => lines.value.some(({ id }) => id === line)
      const moving: StoreTool[] = []
      for (const [line, tool] of Object.entries(all)) {
        if (isOpen(line) && !out.includes(tool)) continue
        delete all[line]
        if (!out.includes(tool)) moving.push(tool)
      }
      const left = moving.filter(tool => {
        const line = lineFor(tools.value, tool)
        if (line) all[line.id] = tool
        return !line
      })
      return [
        takenText(scanned.filter(tool => out.includes(tool))),
        toldOf(
          given.filter(tool => out.includes(tool)),
          '已不在库房，请删除该项后再次提交',
        ),
        toldOf(
          moving.filter(tool => !left.includes(tool)),
          '的位置已由他人领用，已换到同类的下一个，可再次提交',
        ),
        toldOf(left, '已没有可领用的位置，已移除'),
      ]
        .filter(Boolean)
        .join('\n')
    },
    missing: computed(() => tools.value.filter(line => !filled(line))),
    async scan() {
      const text = await scanCode()
      if (!text) return
      const found = numberIn(text)
      if (!found) return add(text)
      plan.value = found
      if (!text.includes('$')) void write('expOrder', found)
      form.phase = 'loading'
      await form.load()
    },
    /** The server takes the line off the plan. What it answers is told nowhere, so it is asked for the lines again. */
    async remove(line: StoreTool) {
      const reply = await toolServer.post('/into/api/work/appliance/remove', {
        planId: plan.value,
        id: line.id,
      })
      const left = await loadLines()
      if (!left.success) return left
      if (left.data.some(({ id }) => id === line.id)) return reply.success ? done({ success: 0 }) : reply
      delete form.data?.filled[line.id]
      return done({ success: 1 })
    },
  })
}
