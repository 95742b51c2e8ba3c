/** Two tabs would write over each other's records. Settles when this one is alone, and keeps others out from then on. */
export function onlyTab(): Promise<void> {
  // Browsers have locks for safe addresses only.
  const locks = navigator.locks as LockManager | undefined
  if (!locks) return Promise.resolve()
  const copyInUse = () => (navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller
  const first = copyInUse()
  return new Promise(resolve => {
    void locks.request('app', () => {
      // The other tab has brought a newer version: this one's pages are gone from the phone.
      if (copyInUse() !== first) return window.location.reload()
      resolve()
      return new Promise(() => undefined)
    })
  })
}
