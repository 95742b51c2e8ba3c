import { toast } from '../ui'
import { jovnet } from './bridge'

/** The text of a scanned code; nothing when the user left or the platform can't scan. */
export const scanQRCode = (): Promise<string | undefined> =>
  new Promise(resolve =>
    jovnet().scanQRCode({
      desc: 'scanQRCode desc',
      needResult: 1,
      scanType: ['qrCode', 'barCode'],
      success: ({ errMsg, resultStr }) => resolve(errMsg === 'scanQRCode:ok' ? resultStr : undefined),
      error: ({ errMsg }) => {
        if (errMsg?.includes('function_not_exist')) toast('版本过低请升级')
        resolve(undefined)
      },
    }),
  )
