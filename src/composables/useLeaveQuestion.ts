import { onBack, usePage } from '@/platform/pages'
import { ask } from '@/platform/ui'

/** Asks before anything typed is lost by going back. */
export function useLeaveQuestion(isChanged: () => boolean): void {
  const page = usePage()
  const leave = async () => {
    const content = '填写的内容还没有保存，确定离开吗？'
    if (await ask({ content, confirmText: '离开', cancelText: '继续填写' })) page.close()
  }
  onBack(() => {
    if (!isChanged()) return true
    void leave()
    return false
  })
}
