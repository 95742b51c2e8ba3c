import { Capacitor, registerPlugin } from '@capacitor/core'
import { takePhoto } from './camera'
import { toBase64Text } from './encoding'
import { send } from './http'
import { within } from './patience'

interface OcrPlugin {
  startOcr: (options: { apiKey: string; secretKey: string; type: string }) => Promise<IosAnswer>
  startRecognize: (options: { side: string }) => Promise<CardFields>
}
const Ocr = registerPlugin<OcrPlugin>('IdCardOcr')
/** Time to find the card and hold it before the camera. */
const patience = 120_000

export interface CardFields {
  name: string
  birthday: string
  idNumber: string
  gender: string
  ethnic: string
  address: string
}
export interface IosAnswer {
  image_status?: string
  idcard_number_type?: number
  words_result_num?: number
  words_result?: Record<string, { words?: string }>
}

/** Reads the front of an ID card: fields, or the service's own answer. Nothing when the user left. */
export async function readIdCard(
  keys: { apiKey: string; secretKey: string },
  browserService: string,
): Promise<{ fields: CardFields } | { answer: IosAnswer } | undefined> {
  const platform = Capacitor.getPlatform()
  if (platform === 'ios') {
    const asked = Ocr.startOcr({ ...keys, type: 'localIdcardOCROnlineFront' })
    const answer = await within(patience, asked, undefined)
    return answer && { answer }
  }
  if (platform === 'android') {
    const fields = await within(patience, Ocr.startRecognize({ side: 'IDCardFront' }), undefined)
    return fields && { fields }
  }
  const [photo] = await takePhoto()
  if (!photo) return undefined
  const body = JSON.stringify({ name: photo.name, image: await toBase64Text(photo) })
  const reply = await send({ method: 'POST', url: browserService, body })
  return reply.answered && reply.status === 200 ? { answer: reply.body as IosAnswer } : { answer: {} }
}
