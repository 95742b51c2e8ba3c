/** The answer, or the given one when none comes in time or asking fails. */
export function within<T>(ms: number, question: Promise<T>, otherwise: T): Promise<T> {
  return new Promise(resolve => {
    const timer = setTimeout(() => resolve(otherwise), ms)
    question.then(resolve, () => resolve(otherwise)).finally(() => clearTimeout(timer))
  })
}

/** What lies in the past is not waited for. A browser would take a time far below zero for days to come. */
export const pause = (ms: number): Promise<void> =>
  new Promise(resolve => setTimeout(resolve, Math.max(0, ms)))
