import type { CodeLike } from '@/common/code'
import type { Method } from '@/common/httpServiceZQ'
import { done, failed, listOf, type Result } from '@/common/result'
import type { Next, Rows } from '@/composables/usePagedList'
import { toast } from '@/platform/ui'
import { getUser, request, type Reply } from './service'

/** A film about an accident, and what can be learnt from it. */
export interface Lesson {
  id: string
  fileName: string
  /** Codes: the type, the profession, and labels joined by ",". */
  fileType?: string
  profession?: string
  lables?: string
  workStage?: string
  contributor?: string
  /** 1 is new, 2 is recommended. */
  displayType?: CodeLike
  outerNetUrl?: string
  publishDate?: string
  objectScope?: string
  attName?: string
  fileResourcesCode?: string
  resourcesCode?: string
}
/** A lesson as somebody has studied it; its id is that of the record. */
export interface StudyRecord extends Lesson {
  learnerId: string
  /** The place in the film, in seconds. */
  readProgressTime?: number
  /** As in "35%". */
  schedule?: string
}
export interface EducationDictEntry {
  codeId: string
  /** Of a profession: the type that it belongs to. */
  codeType?: string
  name: string
}

type Data = Record<string, unknown>
const operation =
  <T>(path: string, method: Method = 'POST') =>
  (data: Data): Promise<Result<Reply<T>>> =>
    request<Reply<T>>(`vexa-study/${path}`, data, method)

export const warningEducationApi = {
  EducateGetList: operation<Lesson[]>('warningFileEducate/getList'),
  EducatePageList: operation<{ results?: StudyRecord[] }>('warningFileEducate/pageList'),
  addRecord: operation<string>('warningFileEducate/addRecord'),
  updateRecord: operation('warningFileEducate/updateRecord'),
  addStuClickRecord: operation('stuClickRecord/addStuClickRecord'),
  getDict: operation<EducationDictEntry[]>('warningFileEducate/getDict'),
  getDictList: operation('warningFileEducate/getDictList', 'GET'),
  getFileContent: operation('warningFileEducate/getFileContent', 'GET'),
}

/** What a yes brought. What the service says with its no is shown where somebody waits for the answer. */
export async function accepted<T>(
  asked: Promise<Result<Reply<T>>>,
  tells = false,
): Promise<Result<T | undefined>> {
  const reply = await asked
  if (!reply.success) return reply
  const { code, msg = '', data } = reply.data
  if (code === 0) return done(data)
  if (tells && msg) toast(msg)
  return failed('refused', msg)
}

// --- the service's words -------------------------------------------------------------------------------------------

/** Each table is asked for once, however many lessons need it at the same time; a failure doesn't last. */
const asked = new Map<string, Promise<Result<EducationDictEntry[]>>>()
function dict(level: string, pid: string): Promise<Result<EducationDictEntry[]>> {
  const key = `${level} ${pid}`
  const reply =
    asked.get(key) ??
    accepted(warningEducationApi.getDict({ level, pid })).then(found => {
      if (!found.success) asked.delete(key)
      return listOf(found)
    })
  asked.set(key, reply)
  return reply
}
export const lessonTypes = () => dict('1', '0')
export const labelsOf = (type: string) => dict('3', type)
async function professions(): Promise<EducationDictEntry[]> {
  const types = await lessonTypes()
  if (!types.success || !types.data.length) return []
  const all = await dict('2', types.data.map(({ codeId }) => codeId).join())
  return all.success ? all.data : []
}

/** A lesson's codes in words; codes that nobody knows are left out. */
export interface LessonWords {
  profession?: string
  labels: string[]
}
export async function wordsOf({ fileType = '', profession, lables = '' }: Lesson): Promise<LessonWords> {
  const [all, labels] = await Promise.all([professions(), labelsOf(fileType)])
  const names = labels.success ? labels.data : []
  return {
    profession: all.findLast(each => each.codeType === fileType && each.codeId === profession)?.name,
    labels: lables.split(',').flatMap(code => names.find(each => each.codeId === code.trim())?.name ?? []),
  }
}

// --- lists ---------------------------------------------------------------------------------------------------------

/** A lesson with its words. */
export type ShownLesson = Lesson & { words: LessonWords }

/** All lessons that fit; the service knows no pages of them. */
export async function getLessons(sought: {
  fileType: string
  lables: string[]
  inputText: string
}): Promise<Result<Rows<ShownLesson>>> {
  const reply = await accepted(warningEducationApi.EducateGetList(sought), true)
  if (!reply.success) return reply
  const rows = await Promise.all(
    (reply.data ?? []).map(async lesson => ({ ...lesson, words: await wordsOf(lesson) })),
  )
  return done({ rows, last: true })
}

export async function getStudyRecords(
  { page, size }: Next,
  tells = true,
): Promise<Result<Rows<StudyRecord>>> {
  const none = { fileName: '', learnerId: '', learningStartTime: '', learningEndTime: '', profession: '' }
  const wanted = { count: size, page, learnerId: getUser().id, params: { ...none, fileTypes: [] } }
  const reply = await accepted(warningEducationApi.EducatePageList(wanted), tells)
  return reply.success ? done({ rows: reply.data?.results ?? [] }) : reply
}

const two = (value: number) => (value < 10 ? `0${value}` : `${value}`)
/** As in 01小时02分钟05秒. */
export function secondsToTime(seconds = 0): string {
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)]
  return `${two(hours)}小时${two(minutes)}分钟${two(Math.round((seconds % 60) * 100) / 100)}秒`
}
