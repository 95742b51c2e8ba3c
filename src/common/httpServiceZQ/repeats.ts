/** Whether the server has what is being sent; nothing when that can't be told. */
type Asks = () => Promise<boolean | undefined>

let open: Asks[] = []

/**
 * Networks repeat requests by themselves, and the token may expire between two copies. Until `send` settles, a
 * new record that met an expired token goes out again only when `isThere` doesn't tell that the first copy has arrived.
 */
export async function sendingOnce<T>(isThere: Asks, send: () => Promise<T>): Promise<T> {
  open.push(isThere)
  try {
    return await send()
  } finally {
    open = open.filter(each => each !== isThere)
  }
}

/** Whether the first copy has arrived. Each is asked once: its own questions may meet an expired token too. */
export const firstHasArrived = async (): Promise<boolean> => !!(await open.pop()?.())
