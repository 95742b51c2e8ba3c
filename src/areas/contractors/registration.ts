import type { Team } from '@/areas/teams/team'
import { renamedTeam } from '@/areas/teams/team'
import { dictionary, getDictText } from '@/common/businessServiceZQ/dictionary'
import { codeText } from '@/common/code'
import { createCommand, starting } from '@/common/commands'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import type { Operation } from '@/common/operation'
import { past } from '@/common/public/dates'
import { done, listOf, refusalIn, together, type Result } from '@/common/result'
import { missing, type FormField } from '@/components/form/fields'
import type { FormSection } from '@/components/form/LongForm.vue'
import type { Check } from '@/composables/useAction'
import { getCompany, getPapers, getUnmasked, ownerField, type Company } from './companies'
import {
  applicationsWith,
  demandChecks,
  forceCheck,
  fromStored,
  inForce,
  listsOf,
  noMaterials,
  sentMaterials,
  titles,
  works,
  type Materials,
  type Row,
} from './materials'

const texts = {
  name: '',
  legalPerson: '',
  legalPersonIdNumber: '',
  legalPersonPhone: '',
  postalCode: '',
  registeredRegion: '',
  registeredAddress: '',
  registeredCapital: '',
  classification: '',
  shortName: '',
  creditCode: '',
  establishDate: '',
  ownerOrganizationName: '',
  ownerOrganizationId: '',
  remark: '',
}

/** A company that applies to work for the grid: for the first time, or again. */
export interface Registration extends Materials {
  company: typeof texts
  teams: Team[]
  /** The id of a returned application that this one takes the place of. */
  continues?: string
}

export const newRegistration = (
  classification = dictionary('CompanyClassification')[0]?.value ?? '',
): Registration => ({
  company: { ...texts, classification },
  ...noMaterials(),
  teams: [],
})

/** As the server has it. Its teams are not part of the application. */
export async function storedRegistration(companyId: string): Promise<Result<Registration>> {
  const reply = await together<[Company, Company, Row[], Row[], Row[]]>(
    getCompany(companyId),
    getUnmasked(companyId),
    getPapers('credentials')(companyId),
    getPapers('insurances')(companyId),
    getPapers('training')(companyId),
  )
  if (!reply.success) return reply
  const [company, { legalPersonIdNumber, legalPersonPhone, registeredAddress }, ...papers] = reply.data
  const record = { ...company, legalPersonIdNumber, legalPersonPhone, registeredAddress }
  const known = Object.keys(texts).map(key => [key, codeText(record[key as keyof Company])])
  return done({
    company: { ...record, ...(Object.fromEntries(known) as typeof texts) },
    credentials: fromStored(papers[0]),
    insurances: fromStored(papers[1]),
    trainings: fromStored(papers[2]),
    teams: [],
  })
}

export const getCompanyTeams = async (companyId: string): Promise<Result<{ team: Team }[]>> =>
  listOf(
    await get<{ team: Team }[] | undefined>(
      withQuery('/quv-otp/extra/companies/companyId/teams', { companyId }),
    ),
  )

// --- the form ------------------------------------------------------------------------------------------------------------

/** A unit of the grid company answers for it. Who builds is known by its teams instead. */
export const isIntroduced = ({ classification }: typeof texts, again: boolean): boolean =>
  again || ['SUPERVISION', 'MANUFACTURER', 'DESIGN'].includes(classification)

export const companyFields = (again: boolean): FormField<typeof texts>[] => [
  { kind: 'text', label: '承包商名称', key: 'name', must: true },
  { kind: 'text', label: '企业法人', key: 'legalPerson', must: true },
  { kind: 'text', label: '法人身份证号码', key: 'legalPersonIdNumber', must: true },
  { kind: 'tel', label: '法人联系电话', key: 'legalPersonPhone', must: true },
  { kind: 'text', label: '邮政编码', key: 'postalCode' },
  { kind: 'text', label: '注册地', key: 'registeredRegion', must: true, lack: '请输入公司注册地' },
  {
    kind: 'list',
    label: '厂家类型',
    key: 'classification',
    must: true,
    options: () => dictionary('CompanyClassification'),
  },
  { kind: 'text', label: '简称', key: 'shortName', must: true },
  { ...ownerField, when: company => isIntroduced(company, again) },
  { kind: 'text', label: '办公地址', key: 'registeredAddress', must: true, lack: '请输入地址' },
  { kind: 'text', label: '统一社会信用代码', key: 'creditCode', must: true, length: 18 },
  { kind: 'decimal', label: '注册资本（万）', key: 'registeredCapital' },
  { kind: 'date', label: '成立日期', key: 'establishDate', ...past() },
  { kind: 'long', label: '备注', key: 'remark' },
]

/** What the server has masked says nothing. */
const unmasked = (company: typeof texts) =>
  Object.fromEntries(
    Object.entries(company).map(([key, text]) => [key, codeText(text).includes('**') ? '' : text]),
  ) as typeof texts

const companyChecks = ({ company }: Registration, again: boolean): Check[] => [
  ...missing(companyFields(again), unmasked(company)),
  {
    when: company.creditCode && !/^\S{18}$/.test(company.creditCode),
    toast: '请输入正确的信用代码(统一代码为18位)',
    field: '统一社会信用代码',
  },
]
const teamsCheck = ({ company, teams }: Registration, again: boolean): Check => ({
  when: !isIntroduced(company, again) && !teams.length,
  toast: '请创建队伍',
  field: '队伍信息',
  lacks: true,
})

const credentialsCheck = ({ credentials }: Registration): Check => ({
  when: !credentials.length,
  toast: '请添加承包商资质',
  field: titles.credentials,
  lacks: true,
})

/** What each section still lacks. */
export function sectionsOf(form: Registration, again: boolean): FormSection[] {
  const { classification } = form.company
  const demands = demandChecks(form, classification)
  const hasTeams = !isIntroduced(form.company, again) || form.teams.length
  return [
    { name: 'company', title: '基本信息', checks: companyChecks(form, again) },
    ...listsOf(classification).map(name => ({
      name,
      title: titles[name],
      checks: [
        ...(name === 'credentials' ? [credentialsCheck(form)] : []),
        ...demands.filter(({ field }) => field === titles[name]),
        ...(form[name].length || name === 'insurances' ? [forceCheck(form, [name])] : []),
      ],
    })),
    ...(again || (works(classification) && hasTeams)
      ? [{ name: 'teams', title: '队伍信息', checks: [teamsCheck(form, again)] }]
      : []),
  ]
}
/** The same for the whole form, from its first gap to its last. */
export function registrationChecks(form: Registration, again: boolean): Check[] {
  const { classification } = form.company
  const demands = demandChecks(form, classification)
  const ofTrainings = demands.filter(({ field }) => field === titles.trainings)
  return [
    ...companyChecks(form, again),
    credentialsCheck(form),
    ...demands.filter(check => !ofTrainings.includes(check)),
    ...(ofTrainings.length ? [forceCheck(form, ['credentials', 'insurances']), ...ofTrainings] : []),
    forceCheck(form, listsOf(classification)),
    teamsCheck(form, again),
  ]
}

// --- sending it ------------------------------------------------------------------------------------------------------------

/** As reviewers read it. Its name follows the short name of the company. */
const sentTeam = (team: Team, { shortName }: typeof texts) => ({
  ...renamedTeam(team, shortName),
  characterName: getDictText('TeamCharacter', team.character),
  specialitiesName: team.specialities.map(code => getDictText('Speciality', code)).join('|'),
})

/** What goes out: a company with its papers, and the teams that come with it. */
interface Sent {
  record: Row
  teams: object[]
}
export async function sentRegistration(form: Registration, again: boolean): Promise<Result<Sent>> {
  const materials = await sentMaterials(inForce(form))
  if (!materials.success) return materials
  const { company, teams } = form
  return done({
    record: { ...company, ...materials.data, useCompanyCommandId: true, submissionControl: true },
    teams: again || !works(company.classification) ? [] : teams.map(team => sentTeam(team, company)),
  })
}

/** Gives the id of the application. */
export const registering = starting<Sent>('OUT_COMPANY_PERMIT', {
  recordOf: ({ record }) => record,
  between: (companyId, { teams }) =>
    together(...teams.map(team => createCommand('OUT_TEAM_PERMIT', { ...team, companyId }))),
})
/** An admitted company applies again. */
export const readmitting = (companyId: string): Operation<Sent, string> => ({
  async send({ record }) {
    const path = withQuery('/quv-otp/companies/reAccess', { companyId })
    const reply = refusalIn(await post(path, { ...record, originalId: companyId }))
    return reply.success ? done('') : reply
  },
  traces: ({ record }) => applicationsWith('OUT_COMPANY_PERMIT', record),
  makes: true,
})
