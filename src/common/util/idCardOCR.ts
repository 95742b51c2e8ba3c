/*
 * Reads an ID card photo through a recognition service and turns the answer into form fields plus
 * a verdict. The photo is compressed, encoded and sent while a busy notice shows; judge then maps
 * the answer without any input or output of its own, so it can be tested alone. A failed request
 * gives the caller undefined, while an answer with a problem still gives a reading, marked as not
 * normal.
 */
import { compressImage } from '@/platform/camera'
import { toBase64Text } from '@/platform/encoding'
import { send } from '@/platform/http'
import { busy, toast } from '@/platform/ui'
import { settings } from '@/settings'

interface CardFields {
  name: string
  birthday: string
  idNumber: string
  gender: string
  ethnic: string
  address: string
}
interface Answer {
  image_status?: string
  idcard_number_type?: number
  words_result_num?: number
  words_result?: Record<string, { words?: string }>
}

export interface CardReading {
  data: CardFields
  /** No problem was found. */
  isNormal: boolean
}

/**
 * The keys must match the service's labels exactly, since judge looks fields up by them.
 */
const labels: Record<string, keyof CardFields> = {
  姓名: 'name',
  出生: 'birthday',
  公民身份号码: 'idNumber',
  性别: 'gender',
  民族: 'ethnic',
  住址: 'address',
}

const pictureTexts: Record<string, string> = {
  reversed_side: '身份证正反面颠倒',
  non_idcard: '上传的图片中不包含身份证',
  blurred: '身份证模糊',
  other_type_card: '其他类型证照',
  over_exposure: '身份证关键字段反光或过曝',
  over_dark: '身份证欠曝（亮度过低）',
  unknown: '未知状态',
}
/**
 * Code 1 has no entry, and a missing entry means no problem.
 */
const numberTexts: Record<string, string> = {
  '-1': '身份证正面所有字段全为空',
  0: '身份证证号不合法，此情况下不返回身份证证号',
  2: '身份证证号和性别、出生信息都不一致',
  3: '身份证证号和出生信息不一致',
  4: '身份证证号和性别信息不一致',
}

/**
 * A function rather than a constant, because judge writes into the result and each reading needs
 * its own object.
 */
const nothing = (): CardFields => ({
  name: '',
  birthday: '',
  idNumber: '',
  gender: '',
  ethnic: '',
  address: '',
})

/** The fields of an answer, and what is wrong with it. */
export function judge(answer: Answer): { data: CardFields; problem?: string } {
  const { image_status = 'unknown', idcard_number_type, words_result_num, words_result = {} } = answer
  const problem =
    image_status === 'normal'
      ? numberTexts[String(idcard_number_type)]
      : (pictureTexts[image_status] ?? '未知状态')
  const data = nothing()
  // Unless exactly six results came, all fields stay blank, and the problem is whatever the status
  // codes gave.
  if (words_result_num !== 6 || idcard_number_type === -1) return { data, problem }
  for (const [label, { words }] of Object.entries(words_result)) {
    // The first label without words ends the loop and its message replaces an earlier problem.
    // Fields copied before it are kept, later ones stay empty.
    if (!words) return { data, problem: `${label}识别失败` }
    const field = labels[label]
    if (field) data[field] = words
  }
  return { data, problem }
}

/** What the service reads on the photo of a card; nothing when it doesn't answer. */
async function askService(photo: Blob): Promise<Answer | undefined> {
  const { address, key, secret } = settings.idCard
  // If compression yields nothing, the original photo is sent instead.
  const image = await toBase64Text((await compressImage(photo)) ?? photo)
  const reply = await send({
    method: 'POST',
    url: address,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      apiKey: key,
      secretKey: secret,
      name: photo instanceof File ? photo.name : '',
      image,
    }),
  })
  // Any status but 200 counts as no answer, so the caller shows the network message rather than
  // judging an error body.
  return reply.answered && reply.status === 200 ? (reply.body as Answer | undefined) : undefined
}

/** Reads the photo of an ID card's front. Nothing when no answer came. */
export async function idCardOCR(photo: Blob): Promise<CardReading | undefined> {
  const answer = await busy('识别中...', () => askService(photo))
  if (!answer) return void toast('识别失败，请检查网络情况')
  const { data, problem } = judge(answer)
  if (problem) toast(problem)
  return { data, isNormal: !problem }
}
