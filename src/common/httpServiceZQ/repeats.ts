type Asks = () => Promise<boolean | undefined>

let open: Asks[] = []

/**
 * Networks repeat requests by themselves, and the token may expire between two copies. Until `send` settles, a
 * new record that met an expired token goes out again only when `isDone` doesn't tell that the first copy has arrived.
 */
export async function sendingOnce<T>(isDone: Asks, send: () => Promise<T>): Promise<T> {
  open.push(isDone)
  try {
    return await send()
  } finally {
    open = open.filter(each => each !== isDone)
  }
}

/** Each is asked once: its own questions may meet an expired token too. */
export const hasArrived = async (): Promise<boolean> => !!(await open.pop()?.())
