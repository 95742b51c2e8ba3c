// A phone on which no page is open, and whose questions are answered with yes.

export const usePage = () => ({})
export const onLoad = (load: () => unknown): unknown => load()
export const onBack = (): void => undefined
export const onHide = (): void => undefined

export const ask = async (): Promise<boolean> => true
export const toast = (): void => undefined
export const clearToast = (): void => undefined
export const lastRefusal = (): string => ''
export const busy = (_: string, work: () => unknown): unknown => work()
export const holdToasts = async (work: () => Promise<unknown>) => ({
  result: await work(),
  tell: (): void => undefined,
})
