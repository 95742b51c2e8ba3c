import { dictionary, getDictText } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import { mediaTypes, type MediaItem } from '@/common/media'
import { listed, type Operation } from '@/common/operation'
import { formatDate, future } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { anyIdCardCheck, phoneCheck } from '@/common/util/validators'
import { getApplications } from '@/common/workflowTasks'
import type { Field } from '@/components/card/fields'
import type { FormField } from '@/components/form/fields'
import type { Check } from '@/composables/useAction'
import { today } from '@/platform/clock'

// The papers by which a company may work for the grid.

export type Row = Record<string, unknown>

interface Paper {
  validityDate: string
  photos: MediaItem[]
  /** As the server says of those that it has. New ones always carry it. */
  valid?: boolean
  /** Marks a new credential. */
  new?: boolean
  /** Empty in other new papers. */
  companyId?: string
}
interface Credential extends Paper {
  type: string
  /** Of contracts that it allows; empty where the type has none. */
  grade: string
  qualificationCertificateNo: string
}
interface Insurance extends Paper {
  name: string
  code: string
  amount: string
}
/** Somebody who leads has learned how to work safely. */
interface Training extends Paper {
  role: string
  name: string
  idNumber: string
  contactPhone: string
  code: string
}
export interface Materials {
  credentials: Credential[]
  insurances: Insurance[]
  trainings: Training[]
}
export const noMaterials = (): Materials => ({ credentials: [], insurances: [], trainings: [] })

// --- what a company has to show ------------------------------------------------------------------------------------------

/** Supervisors and manufacturers send nobody to work on site: no teams, and nobody who has to be trained. */
export const works = (kind: CodeLike): boolean => !['SUPERVISION', 'MANUFACTURER'].includes(codeText(kind))

const builders = ['POWER', 'COMMUNICATION', 'BUILDING']
interface Demand {
  list: 'credentials' | 'trainings'
  code: string
  /** Kinds of companies; without any, all of them. */
  of?: string[]
  /** What it is called where it must be there. */
  must?: string
}
/** What is special comes first: it is asked for first. */
const demands: Demand[] = [
  {
    list: 'credentials',
    code: 'CONSTRUCTION_BUSINESS_LICENSE',
    of: ['POWER', 'BUILDING'],
    must: '建筑企业资质',
  },
  {
    list: 'credentials',
    code: 'DECORATION_QUALIFICATION',
    of: ['POWER', 'COMMUNICATION'],
    must: '承装修试资质',
  },
  { list: 'credentials', code: 'SAFETY_PRODUCTION_LICENSE', of: builders, must: '安全生产许可证' },
  { list: 'trainings', code: 'ENTERPRISE', of: builders, must: '企业负责人' },
  { list: 'trainings', code: 'ENGINEERING', of: builders, must: '项目负责人' },
  { list: 'trainings', code: 'SECURITY', of: builders, must: '安全管理人员' },
  { list: 'credentials', code: 'BUSINESS_LICENSE', must: '营业执照' },
  { list: 'credentials', code: 'LEGAL_REPRESENTATIVE_LICENSE', must: '法人代表资格证书' },
  { list: 'credentials', code: 'LABOR_SUBCONTRACT_LICENSE', of: [...builders, 'OTHER'] },
  { list: 'credentials', code: 'OTHER_QUALIFICATIONS' },
]
const demandsOn = (kind: string) => demands.filter(({ of }) => of?.includes(kind) ?? true)

/** Those that are not in the lists yet. New papers that have ended since are left out when the lists go out. */
export const lacking = ({ credentials, trainings }: Materials, kind: string): Demand[] => {
  const isSent = (paper: Paper) => !isNew(paper) || holds(paper)
  const there = [
    ...credentials.filter(isSent).map(each => each.type),
    ...trainings.filter(isSent).map(each => each.role),
  ]
  return demandsOn(kind).filter(({ must, code }) => must && !there.includes(code))
}
const asked = { credentials: '承包商资质中添加', trainings: '承包商安全管理培训证书中添加角色' }
export const demandChecks = (materials: Materials, kind: string): Check[] =>
  lacking(materials, kind).map(({ list, must }) => ({
    when: true,
    toast: `请在${asked[list]}${must}`,
    field: titles[list],
    lacks: true,
  }))

// --- until when they hold ------------------------------------------------------------------------------------------------

export const titles = { credentials: '承包商资质', insurances: '保险信息', trainings: '安全管理培训证书' }
export type ListName = keyof typeof titles
export const listsOf = (kind: string): ListName[] =>
  works(kind) ? ['credentials', 'insurances', 'trainings'] : ['credentials', 'insurances']

const tooEarly = '有效时间应该是今天以后'
const isNew = (paper: Paper) => paper.new || paper.companyId === ''
/** What ends today still holds today. A new paper may end while its form lies on the phone. */
const holds = (paper: Paper) => (!!paper.valid && !isNew(paper)) || paper.validityDate >= formatDate(today())
/** Each list needs a paper that is still in force. */
export function forceCheck(materials: Materials, lists: ListName[]): Check {
  const over = lists.filter(name => !materials[name].some(holds))
  const names = over.map(name => titles[name].replace(/证书$/, ''))
  return {
    when: over.length,
    toast: `请添加日期是今天及以后的${names.join()}证书`,
    field: over[0] && titles[over[0]],
    lacks: true,
  }
}
/** Where all papers are new, one that has ended is to be replaced. */
export const endedCheck = (materials: Materials, name: ListName): Check => ({
  when: !materials[name].every(holds),
  toast: tooEarly,
  field: titles[name],
})
export const inForce = (materials: Materials): Materials => ({
  credentials: materials.credentials.filter(holds),
  insurances: materials.insurances.filter(holds),
  trainings: materials.trainings.filter(holds),
})

// --- adding one ------------------------------------------------------------------------------------------------------------

const fresh = { validityDate: '', photos: [], valid: true }
const endsCheck = ({ validityDate }: Paper, field: string): Check => ({
  when: validityDate <= formatDate(today()),
  toast: tooEarly,
  field,
})
const ends = (label = '有效期', lack?: string) =>
  ({ kind: 'date', label, key: 'validityDate', must: true, lack, ...future(100) }) as const
const papers = (count?: number) =>
  ({ kind: 'photos', label: '附件', key: 'photos', must: true, count }) as const

const grades: Record<string, () => readonly { value: string; name: string }[]> = {
  CONSTRUCTION_BUSINESS_LICENSE: () => dictionary('OutCompanyUndertakeLevel'),
  DECORATION_QUALIFICATION: () =>
    ['三级 03', '二级 02', '一级 01', '特级 00'].map(row => {
      const [name = '', value = ''] = row.split(' ')
      return { name, value }
    }),
}
const gradesOf = (type: string) => grades[type]?.() ?? []
const firstGrade = (type: string) => gradesOf(type)[0]?.value ?? ''

const typesOf = (kind: string) => {
  const offered = demandsOn(kind).map(each => each.code)
  return dictionary('CompanyCredentialType').filter(({ value }) => offered.includes(value))
}
export const newCredential = (kind: string, type = typesOf(kind)[0]?.value ?? ''): Credential & Row => ({
  ...fresh,
  type,
  grade: firstGrade(type),
  qualificationCertificateNo: '',
  fileName: '',
  new: true,
  loading: false,
})
export const credentialFields = (kind: string): FormField<Credential>[] => [
  {
    kind: 'list',
    label: '资质名称',
    key: 'type',
    must: true,
    options: () => typesOf(kind),
    changed: form => (form.grade = firstGrade(form.type)),
  },
  ends('资质有效期'),
  {
    kind: 'list',
    label: '承包资质',
    key: 'grade',
    options: form => gradesOf(form.type ?? ''),
    when: form => gradesOf(form.type).length,
  },
  papers(1),
  { kind: 'text', label: '资质证书编号', key: 'qualificationCertificateNo', must: true },
]
export const credentialChecks = (form: Credential): Check[] => [endsCheck(form, '资质有效期')]

export const newInsurance = (): Insurance & Row => ({
  ...fresh,
  name: '',
  code: '',
  amount: '',
  companyId: '',
})
export const insuranceFields = (): FormField<Insurance>[] => [
  { kind: 'text', label: '保险名称', key: 'name', must: true },
  { kind: 'text', label: '保险单号', key: 'code', must: true },
  { kind: 'decimal', label: '保险额度', key: 'amount', must: true },
  ends('有效期', '请选择保险有效期'),
  papers(),
]
export const insuranceChecks = (form: Insurance): Check[] => [endsCheck(form, '有效期')]

const roles = () => dictionary('CompanyTrainingRole')
export const newTraining = (role = roles()[0]?.value ?? ''): Training & Row => ({
  ...fresh,
  role,
  name: '',
  idNumber: '',
  contactPhone: '',
  code: '',
  companyId: '',
})
export const trainingFields = (): FormField<Training>[] => [
  { kind: 'list', label: '角色', key: 'role', must: true, options: roles },
  { kind: 'text', label: '姓名', key: 'name', must: true },
  { kind: 'text', label: '身份证号', key: 'idNumber', must: true },
  { kind: 'tel', label: '电话号码', key: 'contactPhone', must: true },
  ends(),
  { kind: 'text', label: '资质证书编号', key: 'code', must: true, lack: '请输入资质证书' },
  papers(1),
]
export const trainingChecks = (form: Training): Check[] => [
  { when: !phoneCheck(form.contactPhone), toast: '手机号格式不正确', field: '电话号码' },
  { when: !anyIdCardCheck(form.idNumber), toast: '身份证号格式不正确', field: '身份证号' },
  endsCheck(form, '有效期'),
]

// --- what the form tells of each -------------------------------------------------------------------------------------------

const until = {
  label: '有效期',
  key: 'validityDate',
  color: (paper: Paper) => (holds(paper) ? undefined : 'var(--bad)'),
}
export const credentialLines: Field<Credential>[] = [
  { label: '资质类型', key: 'type', dict: 'CompanyCredentialType' },
  until,
]
export const insuranceLines: Field<Insurance>[] = [{ label: '保险名称', key: 'name' }, until]
export const trainingLines: Field<Training>[] = [
  { label: '姓名', key: 'name' },
  { label: '角色', key: 'role', dict: 'CompanyTrainingRole' },
  until,
]

// --- the way from the server and back --------------------------------------------------------------------------------------

/** Some records name one file, others several. */
export const fileIdsOf = ({ attachmentId, attachmentIds }: Row): string[] =>
  [attachmentId || attachmentIds]
    .flat()
    .map(id => codeText(id as CodeLike))
    .join()
    .split(',')
    .filter(Boolean)

/** Those that hold come first. */
export const fromStored = <P extends Paper>(rows: Row[]): P[] =>
  [...rows]
    .sort((a, b) => Number(!!b.valid) - Number(!!a.valid))
    .map(
      row =>
        ({
          ...row,
          photos: fileIdsOf(row).map(fileId => ({ fileId, type: mediaTypes.photo })),
        }) as unknown as P,
    )

const uploads = {
  credentials: 'SOCIETY_CONTRATOR',
  insurances: 'SOCIETY_DUTY',
  trainings: 'SOCIETY_CULTIVATE',
}
const idsOf = (photos: MediaItem[]) => photos.map(photo => photo.fileId!)

/** Uploads what is new and gives the lists as the server takes them. */
export async function sentMaterials(materials: Materials): Promise<Result<Record<ListName, Row[]>>> {
  const names = Object.keys(uploads) as ListName[]
  const among = names.flatMap(name => materials[name].flatMap(({ photos }) => photos))
  for (const name of names)
    for (const { photos } of materials[name]) {
      const ids = await uploadNew(photos, uploads[name], { plain: true, among })
      if (!ids.success) return ids
    }
  return done({
    credentials: materials.credentials.map(({ photos, ...credential }) => ({
      ...credential,
      qualificationsName: getDictText('CompanyCredentialType', credential.type),
      attachmentId: photos[0]?.fileId,
    })),
    insurances: materials.insurances.map(({ photos, ...insurance }) => ({
      ...insurance,
      attachmentIds: idsOf(photos),
    })),
    trainings: materials.trainings.map(({ photos, ...training }) => ({
      ...training,
      roleName: getDictText('CompanyTrainingRole', training.role),
      attachmentIds: idsOf(photos),
    })),
  })
}

/** What the server keeps of a paper as it was sent; of who is named on it, it masks much. */
const marksOf = (paper: Row) =>
  [...fileIdsOf(paper), paper.validityDate, paper.qualificationCertificateNo, paper.code]
    .map(mark => codeText(mark as CodeLike))
    .filter(Boolean)

/** What is typed about a company. */
const typed = (
  'name shortName legalPerson legalPersonIdNumber legalPersonPhone postalCode registeredRegion registeredAddress ' +
  'registeredCapital classification creditCode establishDate ownerOrganizationId remark'
).split(' ')

/** The user's applications that hold all of these papers, and say nothing else of the company. */
export async function applicationsWith(kind: string, sent: Row): Promise<Result<string[]>> {
  const reply = await getApplications(1, 20, { [kind]: kind })
  if (!reply.success) return reply
  const marks = (Object.keys(titles) as ListName[]).flatMap(name =>
    ((sent[name] ?? []) as Row[]).flatMap(marksOf),
  )
  return listed(
    done(reply.data.items),
    ({ id }) => id,
    ({ data }) => {
      const text = JSON.stringify(data)
      const isOther = typed.some(member => {
        const [told, own] = [data, sent].map(each => codeText(each[member] as CodeLike)) as [string, string]
        // The server masks some, and adds the time to a day.
        return told && own && !told.includes('**') && !told.startsWith(own)
      })
      return !isOther && marks.every(mark => text.includes(mark))
    },
  )
}

/** New papers of an admitted company. */
export const altering = ({ id: companyId, name }: { id: string; name: string }): Operation<Row> => ({
  send: materials =>
    post(withQuery('/quv-otp/companies/companyId/materials', { companyId, _method: 'put' }), {
      ...materials,
    }),
  traces: materials => applicationsWith('COMPANY_ALTER', { ...materials, name }),
  makes: true,
})
