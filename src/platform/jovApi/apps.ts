import { invoke, succeeded } from './bridge'

/** False when no app on the phone answers to the link. */
export const wakeThirdApp = async (schemeUrl: string): Promise<boolean> =>
  succeeded(await invoke('request3rdApp', { scheme: schemeUrl, needToken: 0 }))

/** In the system's browser. */
export const openUrl = async (url: string): Promise<boolean> =>
  succeeded(await invoke('openUrl', { type: 1, url }))
