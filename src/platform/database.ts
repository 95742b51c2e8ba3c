// What a browser has in place of a phone's disk and key store.

export const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error as Error)
  })

/** Opens a database; `make` gives a new one its store. */
export function openDatabase(name: string, make: (database: IDBDatabase) => unknown): Promise<IDBDatabase> {
  const opening = indexedDB.open(name, 1)
  opening.onupgradeneeded = () => make(opening.result)
  return answerOf(opening)
}

/** Settles when all that this step has written is safe. */
export const completed = (step: IDBTransaction): Promise<void> =>
  new Promise((resolve, reject) => {
    step.oncomplete = () => resolve()
    step.onabort = () => reject(step.error ?? new Error('The browser gave up writing'))
  })
