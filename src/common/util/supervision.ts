import { post } from '@/common/httpServiceZQ'
import { failed, type Result } from '@/common/result'
import { ask } from '@/platform/ui'

/** Arranges a leader's supervision on a day, once the user has confirmed it. */
export async function supervisionCommandCreate(date: string, arrangement: object): Promise<Result<unknown>> {
  if (!(await ask({ title: '提示', content: `是否确定在${date}进行督导安排` })))
    return failed('cancelled', '')
  const supervisionDate = date.length < 19 ? `${date} 00:00:00` : date
  return post('/quv-pla/supervisionCommand/create', { ...arrangement, supervisionDate })
}
