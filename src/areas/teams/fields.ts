import { dictionary } from '@/common/businessServiceZQ/dictionary'
import type { FormField } from '@/components/form/fields'
import type { PageHandle } from '@/platform/pages'
import {
  asksCompany,
  asksUnit,
  isInternal,
  nameOf,
  offersProject,
  projectOf,
  type Mode,
  type TeamForm,
} from './form'

/** What other pages and the tree of organisations answer. */
interface Pickers {
  owner: (form: TeamForm) => unknown
  company: (form: TeamForm) => unknown
  project: (form: TeamForm) => unknown
}

interface Named {
  id: string
  name: string
}

/** An empty choice takes the former one back, but for a team at work: its server keeps the former one then. */
const pickSupervisor = (page: PageHandle, must: boolean) => async (form: TeamForm) => {
  const company = await page.open<Partial<Named>>('pages/comm/selectSupervisor', {
    current: form.supervisionCompanyId,
    must: must ? 1 : undefined,
  })
  if (company)
    Object.assign(form, { supervisionCompanyId: company.id ?? '', supervisionName: company.name ?? '' })
}
const pickLeader = (page: PageHandle) => async (form: TeamForm) => {
  const person = await page.open<Named>('pages/comm/ranksLeadingCadre', { current: form.leaderId })
  if (person?.id) Object.assign(form, { leaderId: person.id, leaderName: person.name })
}

/** Who the team is. Of a team that is at work only some of it can be changed. */
export function teamFields(mode: Mode, page: PageHandle, pickers: Pickers): FormField<TeamForm>[] {
  const readonly = mode === 'edit'
  return [
    {
      kind: 'list',
      label: '外包性质',
      key: 'character',
      must: true,
      lack: '外包性质不能为空',
      readonly,
      options: () => dictionary('TeamCharacter'),
    },
    {
      kind: 'choice',
      label: '专业',
      key: 'specialities',
      must: true,
      lack: '专业不能为空',
      several: true,
      choices: () => dictionary('Speciality'),
    },
    { kind: 'switch', label: '配改工程', key: 'isProject', when: offersProject, changed: pickers.project },
    {
      kind: 'told',
      label: '项目部',
      key: 'isProject',
      when: form => offersProject(form) && form.isProject,
      value: projectOf,
    },
    { kind: 'pick', label: '监理单位', key: 'supervisionName', pick: pickSupervisor(page, readonly) },
    {
      kind: 'pick',
      label: '业主单位',
      key: 'ownerName',
      must: true,
      lack: '业主单位不能为空',
      readonly,
      pick: pickers.owner,
    },
    {
      kind: 'organisation',
      label: '产业(直属)单位',
      key: 'subOrganizationId',
      nameKey: 'subOrganizationName',
      must: true,
      lack: '产业直属单位不能为空',
      when: asksUnit,
      readonly,
      ask: {
        title: '产业(直属)单位',
        code: 'CODE_TEAM_ORG',
        root: true,
        rule: 'teamUnit',
        more: { characters: 'DIRECTLY,COLLECTIVE' },
      },
    },
    {
      kind: 'pick',
      label: '所属承包商',
      key: 'companyName',
      must: true,
      lack: '承包商不能为空',
      when: form => asksCompany(form, mode),
      readonly,
      pick: pickers.company,
    },
    {
      kind: 'pick',
      label: '队伍负责人',
      key: 'leaderName',
      must: true,
      lack: '队伍负责人不能为空',
      readonly: form => readonly || isInternal(form),
      pick: pickLeader(page),
    },
    {
      kind: 'photos',
      label: '授权委托书(附件)',
      key: 'letter',
      must: true,
      lack: '委托授权书不能为空',
      count: 1,
    },
    { kind: 'told', label: '队伍名称', key: 'shortName', value: nameOf },
  ]
}
