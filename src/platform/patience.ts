/** The answer, or the given one when none comes in time or asking fails. */
export function within<T>(ms: number, question: Promise<T>, otherwise: T): Promise<T> {
  return new Promise(resolve => {
    const timer = setTimeout(() => resolve(otherwise), ms)
    question.then(resolve, () => resolve(otherwise)).finally(() => clearTimeout(timer))
  })
}

export const pause = (ms: number): Promise<void> => new Promise(resolve => setTimeout(resolve, ms))
