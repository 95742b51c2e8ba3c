import { ask } from '@/platform/ui'
import { getInspection } from './inspectionRoad'

/** Several people can share an assignment. What the second one has found needn't be lost: true files it by itself. */
export async function filesAnew(inspectionId: string): Promise<boolean> {
  const reply = await getInspection(inspectionId)
  const [filed] = reply.success ? reply.data : []
  if (!filed?.completeTime) return false
  const who = filed.personName ? `由${filed.personName}` : ''
  return ask({
    title: filed.content ?? '',
    content: `该检查计划已${who}提交，是否将您填写的内容作为新的检查提交？`,
    confirmText: '提交',
  })
}
