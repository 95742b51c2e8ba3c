import { ref } from 'vue'
import { getProcedures, type RiskProcedure } from '@/common/businessServiceZQ/procedures'
import { formatDate } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'
import { today } from '@/platform/clock'
import { busy, clearToast, toast } from '@/platform/ui'
import type { Day } from './useDay'

/** The dangerous steps that were chosen for today: whoever opens the day is warned of them once. */
export function useProcedures(day: Day, show: (steps: RiskProcedure[]) => void) {
  let known: RiskProcedure[] = []
  /** They didn't load, which doesn't mean that there are none. */
  const isUnknown = ref(false)
  /** How often another job was chosen: slow answers may still tell of the former one. */
  let changes = 0

  async function ask(): Promise<Result<RiskProcedure[]>> {
    if (!day.state.day) return done([])
    const risks = await day.getRisks()
    if (!risks.success) return risks
    const date = formatDate(today())
    const ids = risks.data.find(risk => risk.effectiveTime?.startsWith(date))?.proceduresIds ?? []
    return ids.length ? getProcedures(ids) : done([])
  }
  async function load() {
    const asked = changes
    const reply = await ask()
    if (asked !== changes) return
    isUnknown.value = !reply.success
    if (!reply.success) return
    known = reply.data
    if (known.length) show(known)
  }

  return {
    isUnknown,
    async warn() {
      if (!known.length) await load()
    },
    async open() {
      if (known.length) return show(known)
      clearToast()
      await busy('加载中...', load)
      if (!known.length && !isUnknown.value) toast('该作业类型暂无工序风险')
    },
    /** Another job was chosen. */
    forget() {
      known = []
      changes++
    },
  }
}

export const procedureFields: Field<RiskProcedure>[] = [
  { label: '工序设备', key: 'deviceName' },
  { label: '工序内容', key: 'context' },
  { label: '常规后果', key: 'generalResult', dict: 'GeneralResults' },
  { label: '风险等级', key: 'riskLevel', dict: 'ProceduresRiskLevel', none: '低' },
  { label: '其他后果', key: 'otherResult' },
]
