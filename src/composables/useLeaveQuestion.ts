import { onBack, usePage } from '@/platform/pages'
import { ask } from '@/platform/ui'

/** Asks before anything that the user did is lost by going back. */
export function useLeaveQuestion(
  isChanged: () => boolean,
  {
    content = '填写的内容还没有保存，确定离开吗？',
    stay = '继续填写',
    leaving = () => undefined,
  }: { content?: string; stay?: string; leaving?: () => unknown } = {},
) {
  const page = usePage()
  async function leave(): Promise<void> {
    if (isChanged() && !(await ask({ content, confirmText: '离开', cancelText: stay }))) return
    void leaving()
    page.close()
  }
  /** Asks by itself when something would be lost. */
  function mayLeave(): boolean {
    if (isChanged()) {
      void leave()
      return false
    }
    void leaving()
    return true
  }
  onBack(mayLeave)
  return { leave, mayLeave }
}
