/*
 * Holds the data of the completion form, from the stored record to what is sent. storedBlock and
 * editedBlock give the basic data as they came and as the form begins; the checks tell what is
 * wrong, isDue which further parts have to be sent, and personUpdate and examRecord build the
 * bodies. Input is kept as text or as lists of photos, so that an empty length means not filled in
 * and plain comparison finds changes. The own staff and outside people, told apart by isMain, are
 * checked differently and send different members.
 */
import { dictionary, type DictionaryEntry } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type CodeLike } from '@/common/code'
import type { MediaItem } from '@/common/media'
import { compareNow, formatDate } from '@/common/public/dates'
import type { Check } from '@/composables/useAction'
import { today } from '@/platform/clock'
import { isPassed } from '../declarations/record'
import { isMain, type Person, type Row } from '../person'

/** What a person tells about himself. Several codes are joined by ",". */
export interface Block {
  name: string
  sex: string
  politicalStatus: string
  qualifications: string
  /** "true" or "false" */
  productive: string
  healthCheckValidityDate: string
  specialities: string
  workTypes: string
}
export interface Project {
  projectDeptId: string
  projectDeptName: string
  managementUnitId: string
  managementUnitName: string
  constructionUnitId: string
  constructionUnitName: string
  teamId: string
  teamName: string
}
export interface Credential {
  type: string
  validityDate: string
  code: string
  obtainDate: string
  obtainAddress: string
  photos: MediaItem[]
}
export interface Exam {
  name: string
  takeDate: string
  specialities: string
  score: string
  photos: MediaItem[]
}
export interface Insurance {
  name: string
  code: string
  validityDate: string
  amount: string
  photos: MediaItem[]
}
export interface Completion {
  /** A new head photo. */
  photos: MediaItem[]
  block: Block
  project: Project
  /** Those that are added here. */
  credentials: Credential[]
  exam: Exam
  insurance: Insurance
}

/**
 * Made anew at each call, so that no two forms share a photos array. All members are empty, which
 * begun takes as an exam nobody has started.
 */
export const newExam = (): Exam => ({ name: '', takeDate: '', specialities: '', score: '', photos: [] })
export const newInsurance = (): Insurance => ({
  name: '',
  code: '',
  validityDate: '',
  amount: '',
  photos: [],
})
/**
 * The type is filled in from the start, so a new credential is not wholly empty. credentialChecks
 * therefore asks for its parts without looking whether it was begun.
 */
export const newCredential = (): Credential => ({
  type: dictionary('PersonCredentialType')[0]?.value ?? '',
  validityDate: '',
  code: '',
  obtainDate: '',
  obtainAddress: '',
  photos: [],
})

const text = (value: unknown) => codeText(value as CodeLike)
/**
 * Takes a single code as well as a list, since flat() brings both to a list: ['A', 'B'] becomes
 * 'A,B' and 'A' stays 'A'. Empty texts drop out, so no stray comma is left.
 */
const codes = (value: unknown) => ([value].flat() as CodeLike[]).map(codeText).filter(Boolean).join()

/** The record as it came: what differs from it has to be saved. */
export const storedBlock = (person: Person): Block => ({
  name: text(person.name),
  sex: text(person.sex),
  politicalStatus: text(person.politicalStatus),
  qualifications: text(person.qualifications),
  productive: text(person.productive),
  // Without the time that servers can add to a day.
  healthCheckValidityDate: text(person.healthCheckValidityDate).slice(0, 10),
  specialities: codes(person.specialities),
  workTypes: codes(person.workTypes),
})

/** The record as the form begins with it. Some records hold the sex as a word; without a word on it everybody is productive. */
export function editedBlock(person: Person): Block {
  const stored = storedBlock(person)
  // The stored sex may be the code or the word; the form gets the code for both. A record with the
  // word, or without productive, thus differs from storedBlock before the user has touched
  // anything and counts as changed.
  const sex = dictionary('Sex').find(({ value, name }) => [value, name].includes(stored.sex))
  return { ...stored, sex: sex?.value ?? '', productive: stored.productive || 'true' }
}

/**
 * Used without a record it still gives a full Project, so that the form and isDue.project have
 * something to compare with.
 */
export const projectOf = (record: Row = {}): Project => ({
  projectDeptId: text(record.projectDeptId),
  projectDeptName: text(record.projectDeptName),
  managementUnitId: text(record.managementUnitId),
  managementUnitName: text(record.managementUnitName),
  constructionUnitId: text(record.constructionUnitId),
  constructionUnitName: text(record.constructionUnitName),
  teamId: text(record.teamId),
  teamName: text(record.teamName),
})

/** The work of the chosen specialities, one after the other. */
export const workTypesOf = (specialities: string): DictionaryEntry[] =>
  specialities
    .split(',')
    .filter(Boolean)
    .flatMap(code => dictionary('WorkType').filter(({ parentValue }) => same(parentValue, code)))

/** The same day of the next year; the last day of February where that year lacks it. */
export function yearAfter(date: string): string {
  // Only leap day needs care: '2024-02-29' gives '2025-02-28', while '2024-03-05' gives
  // '2025-03-05'. An empty date comes back empty, and not as a year without a day.
  const [year = '', month = '', day = ''] = date.split('-')
  const next = Number(year) + 1
  const isLeapDay = month === '02' && day === '29'
  return date && `${next}-${month}-${isLeapDay ? '28' : day}`
}

/**
 * An empty date is not over, so that a missing date is told by its own check and not by this one
 * too.
 */
const isOver = (date: string) => !!date && compareNow(date) >= 0
/**
 * Text and lists of photos both have a length, so one test serves for all members of a form part.
 */
const isMissing = (value: string | MediaItem[]) => !value.length
/**
 * Number('') is 0 and Number('abc') is NaN, so both fail, as do '0' and amounts below it; '20'
 * passes.
 */
const isAmount = (value: string) => Number(value) > 0

// --- what is wrong ----------------------------------------------------------------------------------------------------

export const isBlockChanged = (block: Block, stored: Block): boolean =>
  Object.entries(block).some(([member, value]) => value !== stored[member as keyof Block])

/**
 * Some rules look at changes only. Work types are asked for once something differs from stored,
 * and an expired health check date is refused only when it is a new one, so an old date does not
 * keep the user from saving the rest. A head photo is lacking only when neither the record nor the
 * form has one.
 */
export const blockChecks = ({ photos, block }: Completion, person: Person, stored: Block): Check[] => {
  const isChanged = isBlockChanged(block, stored)
  const date = block.healthCheckValidityDate
  return [
    { when: !person.photoId && !photos.length, toast: '请上传头像', field: '更新头像', lacks: true },
    { when: !block.politicalStatus, toast: '请选择政治面貌', field: '政治面貌', lacks: true },
    { when: !block.specialities, toast: '请选择专业', field: '专业', lacks: true },
    {
      when: isChanged && !isMain(person) && !block.workTypes,
      toast: '请选择工种类型',
      field: '工种类型',
      lacks: true,
    },
    {
      when: !isMain(person) && date !== stored.healthCheckValidityDate && isOver(date),
      toast: '健康体检有效期应晚于今天',
      field: '健康体检有效期',
    },
  ]
}

/**
 * One filled member is enough. Spaces count as well: a name of ' ' begins the exam, and the
 * trimmed check then reports the name as missing.
 */
const begun = (part: Exam | Insurance) => Object.values(part).some(value => !isMissing(value as string))
export const isExamBegun = (exam: Exam): boolean => begun(exam)

/**
 * An exam is optional as a whole: untouched it gives no complaints, but once begun every part is
 * required.
 */
export const examChecks = (exam: Exam): Check[] =>
  begun(exam)
    ? [
        { when: isMissing(exam.name.trim()), toast: '请输入考试名称', field: '考试名称', lacks: true },
        { when: isMissing(exam.takeDate), toast: '请选择考试时间', field: '参加考试时间', lacks: true },
        { when: isMissing(exam.specialities), toast: '请选择考试专业', field: '考试专业', lacks: true },
        { when: isMissing(exam.score), toast: '请输入考试分数', field: '分数', lacks: true },
        { when: isMissing(exam.photos), toast: '请上传考卷附件', field: '考卷附件', lacks: true },
      ]
    : []

/**
 * The amount is judged as a number, so '0' alone does not begin an insurance while '20' does. It
 * is emptied for begun, which would take '0' as filled in.
 */
const isInsuranceBegun = ({ amount, ...others }: Insurance) =>
  isAmount(amount) || begun({ ...others, amount: '' })
const insuranceGaps = (insurance: Insurance): Check[] => [
  { when: isMissing(insurance.name.trim()), toast: '请输入保险公司！', field: '保险公司', lacks: true },
  { when: isMissing(insurance.code.trim()), toast: '请输入保险单号！', field: '保险单号', lacks: true },
  {
    when: isMissing(insurance.validityDate),
    toast: '请输入保险有效期！',
    field: '保险有效期',
    lacks: true,
  },
  { when: !isAmount(insurance.amount), toast: '请输入保险额度！', field: '保险额度', lacks: true },
  { when: isMissing(insurance.photos), toast: '请上传保险照片！', field: '保险照片', lacks: true },
]
/**
 * An expired date is told first. An empty one passes isOver and is reported by insuranceGaps, so
 * the date never gives two complaints at once.
 */
export const insuranceChecks = (insurance: Insurance): Check[] => [
  { when: isOver(insurance.validityDate), toast: '保险有效期应晚于今天!', field: '保险有效期' },
  ...(isInsuranceBegun(insurance) ? insuranceGaps(insurance) : []),
]

/**
 * obtainDate is compared with today as text, which works for dates that begin with the year and
 * have the same form. An empty one is smaller than any date and passes, so it may stay open.
 */
export const credentialChecks = (credential: Credential): Check[] => [
  { when: !credential.type, toast: '请选择证件类型', lacks: true },
  { when: !credential.validityDate, toast: '请选择证件有效期', field: '资质有效期', lacks: true },
  { when: isOver(credential.validityDate), toast: '证件有效期应晚于今天！', field: '资质有效期' },
  { when: !credential.code.trim(), toast: '请输入证件号', field: '资质证件号', lacks: true },
  {
    when: credential.obtainDate > formatDate(today()),
    toast: '证件取证时间不能晚于今天！',
    field: '资质取证日期',
  },
  { when: !credential.photos.length, toast: '请上传证件照！', field: '证件照', lacks: true },
]

// --- what has to be sent ------------------------------------------------------------------------------------------------

const list = (joined: string) => joined.split(',').filter(Boolean)

export const personUpdate = (block: Block, person: Person, photoId?: string): Row => {
  const { sex, politicalStatus, qualifications } = block
  // Only the own staff send productive; only outside people send name, work types and health check
  // date. What the other sort of person has stored there is left out of the body.
  const own = isMain(person)
    ? { productive: block.productive === 'true' }
    : {
        name: block.name,
        workTypes: list(block.workTypes),
        healthCheckValidityDate: block.healthCheckValidityDate,
      }
  // Without a newly uploaded photo the stored photoId is sent again. The joined codes become
  // lists, 'A,B' to ['A', 'B'] and an empty text to an empty list.
  return {
    photoId: photoId ?? person.photoId,
    sex,
    politicalStatus,
    qualifications,
    specialities: list(block.specialities),
    ...own,
  }
}

/**
 * The exam counts from the day it was taken and for a year. All attachments go along as a list,
 * and the last one also as attachmentId, which is undefined when there is none.
 */
export const examRecord = (
  { name, takeDate, specialities, score }: Exam,
  personId: string,
  attachmentIds: string[],
): Row => ({
  personId,
  type: 'PERSON_PERMIT',
  name,
  takeDate,
  effectiveDate: takeDate,
  validityDate: yearAfter(takeDate),
  score: Number(score),
  qualified: isPassed(score),
  specialities: list(specialities),
  attachmentIds,
  attachmentId: attachmentIds.at(-1),
})

/**
 * Tells which parts besides the basic data have to be sent.
 */
export const isDue = {
  // An exam or insurance of the own staff is never due, even with something filled in.
  exam: (form: Completion, person: Person): boolean => !isMain(person) && begun(form.exam),
  insurance: (form: Completion, person: Person): boolean =>
    !isMain(person) && isInsuranceBegun(form.insurance),
  // Only the ids of department and team decide. A difference in the names or in the units alone
  // does not make the project due.
  project: ({ project }: Completion, stored: Project): boolean =>
    project.projectDeptId !== stored.projectDeptId || project.teamId !== stored.teamId,
}
