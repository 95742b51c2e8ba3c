import { hideKeyboard } from '@/platform/ui'

/** Scanned and typed tools enter their order one after the other: one that comes early waits, and each of them counts. */
export function useEntries(take: (applianceId: string) => Promise<unknown> | undefined) {
  let entering: Promise<unknown> = Promise.resolve()
  let isEntered = true
  return {
    enter(applianceId: string): void {
      const next = () => {
        const taking = take(applianceId)
        if (taking) isEntered = false
        return taking
      }
      entering = entering.then(next, next)
    },
    /** The last one is on the order. */
    entered: () => void (isEntered = true),
    /**
     * Leaving the field enters what was typed there. What was tapped waits for it, and doesn't happen where the order
     * hasn't taken it.
     */
    async after(tapped: () => unknown): Promise<void> {
      isEntered = true
      hideKeyboard()
      await entering
      if (isEntered) await tapped()
    },
  }
}
