import { toast } from '../ui'
import { invoke, type Answer } from './bridge'

const direct = (orientation: '0' | '1'): Promise<Answer> =>
  invoke('ext_screenControl_direction', { data: { orientation } })

/** Turns the platform's window. It sometimes fails at first. */
export async function turnWindow(to: 'portrait' | 'landscape'): Promise<void> {
  const orientation = to === 'portrait' ? '1' : '0'
  const { error_msg, result } = await direct(orientation)
  if (error_msg === 'ext_screenControl_direction:fail') await direct(orientation)
  else if (to === 'landscape' && result === '当前已经是横屏') toast('请把手机屏幕锁定打开')
}
