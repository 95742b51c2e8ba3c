/*
 * Describes the inputs of the form in which a person completes his record: basic data, exam,
 * insurance and credentials. Each entry is bound to a member of the records in ./record, whose
 * checks repeat the labels as text in their field member, so a label changed here has to change
 * there too. Basic data differ for the own staff, who tell whether they are productive, and
 * outside people, who give a health check date and work types.
 */
import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { future, past } from '@/common/public/dates'
import type { FormField } from '@/components/form/fields'
import { isPassed } from '../declarations/record'
import { isMain, type Person } from '../person'
import { workTypesOf, yearAfter, type Block, type Credential, type Exam, type Insurance } from './record'

/**
 * The values are text because Block holds productive as text; personUpdate turns it into a
 * boolean.
 */
const yesNo = [
  { name: '是', value: 'true' },
  { name: '否', value: 'false' },
]
/**
 * A function, so that the dictionary is read when the options are needed and not when the module
 * loads.
 */
const specialities = () => dictionary('Speciality')

/** The own staff tells less: the company knows them. */
export const blockFields = (person: Person): FormField<Block>[] => [
  { kind: 'list', label: '性别', key: 'sex', options: () => dictionary('Sex') },
  { kind: 'list', label: '学历', key: 'qualifications', options: () => dictionary('Qualifications') },
  {
    kind: 'list',
    label: '政治面貌',
    key: 'politicalStatus',
    must: true,
    options: () => dictionary('PoliticalStatus'),
  },
  ...(isMain(person)
    ? [{ kind: 'list', label: '生产性人员', key: 'productive', must: true, options: () => yesNo } as const]
    : [
        {
          kind: 'date',
          label: '健康体检有效期',
          key: 'healthCheckValidityDate',
          placeholder: '请选择日期',
          readonly: !['INACTIVE', 'FREELY'].includes(person.pool ?? ''),
          ...future(),
        } as const,
      ]),
  {
    kind: 'list',
    label: '专业',
    key: 'specialities',
    must: true,
    several: true,
    options: specialities,
    // Work types belong to specialities, so a new choice empties them; otherwise codes of a
    // speciality no longer chosen would be sent. The own staff have no such field and keep their
    // value.
    changed: form => isMain(person) || (form.workTypes = ''),
  },
  {
    kind: 'list',
    label: '工种类型',
    key: 'workTypes',
    must: true,
    several: true,
    dict: 'WorkType',
    // Follows the specialities chosen at the moment; with none chosen the list is empty.
    options: form => workTypesOf(form.specialities ?? ''),
    when: () => !isMain(person),
  },
]

/**
 * The two 'told' entries store nothing. They work out the validity and the result from takeDate
 * and score with the functions that examRecord uses too, so what is shown is also what is sent.
 */
export const examFields: FormField<Exam>[] = [
  { kind: 'text', label: '考试名称', key: 'name' },
  { kind: 'date', label: '参加考试时间', key: 'takeDate', placeholder: '请选择日期', ...past() },
  { kind: 'told', label: '有效期', key: 'takeDate', value: ({ takeDate }) => yearAfter(takeDate) },
  { kind: 'list', label: '考试专业', key: 'specialities', several: true, options: specialities },
  { kind: 'decimal', label: '分数', key: 'score', placeholder: '请输入考试分数' },
  { kind: 'told', label: '是否合格', key: 'score', value: ({ score }) => (isPassed(score) ? '是' : '否') },
  { kind: 'photos', label: '考卷附件', key: 'photos' },
]

/**
 * A function, so that the limits from future() are worked out at each call.
 */
export const insuranceFields = (): FormField<Insurance>[] => [
  { kind: 'text', label: '保险公司', key: 'name' },
  { kind: 'text', label: '保险单号', key: 'code' },
  { kind: 'date', label: '保险有效期', key: 'validityDate', placeholder: '请选择日期', ...future() },
  { kind: 'decimal', label: '保险额度', key: 'amount', placeholder: '请输入保险额度（万）' },
  { kind: 'photos', label: '保险照片', key: 'photos' },
]

/**
 * newCredential already fills in the first type of the dictionary, so the message for a lacking
 * type is for an empty dictionary or a cleared choice.
 */
export const credentialFields = (): FormField<Credential>[] => [
  {
    kind: 'list',
    label: '资质名称',
    key: 'type',
    must: true,
    lack: '请选择证件类型',
    options: () => dictionary('PersonCredentialType'),
  },
  {
    kind: 'date',
    label: '资质有效期',
    key: 'validityDate',
    must: true,
    lack: '请选择证件有效期',
    ...future(),
  },
  {
    kind: 'text',
    label: '资质证件号',
    key: 'code',
    must: true,
    lack: '请输入证件号',
    placeholder: '请输入证件号',
  },
  { kind: 'date', label: '资质取证日期', key: 'obtainDate', ...past() },
  { kind: 'text', label: '资质证件取件地', key: 'obtainAddress', placeholder: '请输入取证地' },
  { kind: 'photos', label: '证件照', key: 'photos', must: true, count: 1, lack: '请上传证件照！' },
]
