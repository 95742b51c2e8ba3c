import { Capacitor, registerPlugin } from '@capacitor/core'
import { mediaFolderPath } from './files'

/** A picture or recording from the monitor, and what the viewer wants to do with it. */
export interface Captured {
  /** Where the monitor has saved it. */
  imgUrl?: string
  /** 2 is a recording. */
  fileType?: number
  /** 0 make an inspection, 1 report a problem, otherwise only keep it */
  type?: number
  address?: string
}

interface MonitorPlugin {
  /** Shows the live picture of a device. What is captured is handed back while it runs. */
  gotoNativePage: (
    options: Record<string, unknown>,
    captured: (found: { items: Captured[] } | null) => void,
  ) => Promise<unknown>
}
const Monitor = registerPlugin<MonitorPlugin>('TN-Monitor')

/** Phones without it show the player page. */
export const hasMonitor = (): boolean =>
  Capacitor.getPlatform() === 'android' && Capacitor.isPluginAvailable('TN-Monitor')

/** The monitor saves into the app's own folder of pictures, so each file has its name there. */
export async function openMonitor(
  options: Record<string, unknown>,
  captured: (items: (Captured & { filePath?: string })[]) => unknown,
): Promise<void> {
  const fileSavePath = `${await mediaFolderPath()}/`
  await Monitor.gotoNativePage({ ...options, fileSavePath }, found =>
    captured((found?.items ?? []).map(item => ({ ...item, filePath: item.imgUrl?.split('/').pop() }))),
  )
}
