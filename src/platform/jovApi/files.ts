import { invoke, succeeded, type Answer } from './bridge'

// --- Not called yet ---------------------------------------------------------------------------------------------

// The platform's own folders and recorder, for what a web view may not do by itself.

const ifDone = (answer: Answer): Answer | undefined => (succeeded(answer) ? answer : undefined)

/** The folder of this app, or the one that outlives its updates. */
export const getZipAppDirectory = async (
  type: 'APP_ROOT_DIR' | 'STORAGE_ROOT_DIR',
): Promise<Answer | undefined> => ifDone(await invoke('getZipAppDirectory', { type }))

export const ext_VoiceRecord_Start = async (path: string, name: string): Promise<Answer | undefined> => {
  const data = { recordFilePath: path, recordFileName: name, channelId: 'xxxxxxxx' }
  return ifDone(await invoke('ext_VoiceRecord_Start', { data }))
}
export const ext_VoiceRecord_Stop = async (path: string, name: string): Promise<Answer | undefined> =>
  ifDone(
    await invoke('ext_VoiceRecord_Stop', {
      data: { recordFilePath: path, recordFileName: name },
    }),
  )

export const ext_FileManager_Write = async (
  path: string,
  name: string,
  data: string,
  type: string,
): Promise<boolean> => succeeded(await invoke('ext_FileManager_Write', { data: { path, name, data, type } }))
export const ext_FileManager_Read = async (path: string, type: string): Promise<Answer | undefined> =>
  ifDone(await invoke('ext_FileManager_Read', { data: { path, type } }))
