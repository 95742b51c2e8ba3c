import { within } from '../patience'

/** Says "<call>:ok", ":fail" or ":cancel"; the two calls that install apps say it in `error_msg`. */
export interface Answer {
  err_msg?: string
  error_msg?: string
  msg?: string
  code?: unknown
  result?: unknown
  /** A record, or its JSON text. */
  data?: unknown
}

interface ScanOptions {
  desc: string
  needResult: 1
  scanType: string[]
  success: (answer: { errMsg?: string; resultStr?: string }) => void
  error: (answer: { errMsg?: string }) => void
}

/** Positions that keep coming: iOS tells them as `location`, Android as `data`. */
export interface PositionEvent {
  location?: { coord?: [longitude: number, latitude: number] }
  data?: { coord?: [longitude: number, latitude: number] }
}
interface ContinuousLocation {
  config: (options: Record<string, unknown>) => void
  start: () => void
  stop: () => void
  on: (event: 'updatingLocation', tell: (event: PositionEvent) => void) => void
}

/** What the enterprise messaging platform gives the pages inside it. */
interface Jovnet {
  invoke: (call: string, parameters: object, tell: (answer: Answer) => void) => void
  scanQRCode: (options: ScanOptions) => void
  Location: ContinuousLocation
}
declare global {
  interface Window {
    jovnet?: Jovnet
  }
}

export const jovnet = (): Jovnet => window.jovnet!

export const invoke = (call: string, parameters: object, patience = 15_000): Promise<Answer> =>
  within(patience, new Promise<Answer>(tell => jovnet().invoke(call, parameters, tell)), {})

export const succeeded = ({ err_msg, error_msg }: Answer): boolean =>
  (err_msg ?? error_msg ?? '').endsWith(':ok')

export function contentOf<T>(answer: Answer): T | undefined {
  if (!succeeded(answer)) return undefined
  try {
    return (typeof answer.data === 'string' ? JSON.parse(answer.data) : answer.data) as T
  } catch {
    return undefined
  }
}
