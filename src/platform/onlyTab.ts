/** Two tabs would write over each other's records. Settles when this one is alone, and keeps others out from then on. */
export function onlyTab(): Promise<void> {
  // Browsers have locks for safe addresses only.
  const locks = navigator.locks as LockManager | undefined
  if (!locks) return Promise.resolve()
  return new Promise(resolve => {
    const forEver = () => {
      resolve()
      return new Promise(() => undefined)
    }
    void locks.request('app', forEver)
  })
}
