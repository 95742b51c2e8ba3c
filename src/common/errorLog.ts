import { now } from '@/platform/clock'
import { change, read } from './storage'

export interface ErrorLogEntry {
  timestamp: number
  type: string
  messge: string
}

const threeDays = 259_200_000
const most = 500

const kept = (entries: ErrorLogEntry[]) =>
  entries.filter(entry => now() - entry.timestamp <= threeDays).slice(-most)

/** Notes a failed call for the person who helps the user. Old entries go at the same time. */
export function addErrorData(type: string, message: string): void {
  const entry = { timestamp: now(), type, messge: message }
  void change('errorData', old => kept([...old, entry])).catch(() => undefined)
}

export const getAllErrorData = (): ErrorLogEntry[] => read('errorData')

export const delLongTimeErrorData = (): Promise<void> => change('errorData', kept)
