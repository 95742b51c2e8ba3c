/*
 * Lists the fields at the head of a person's archive, once for the own staff and once for outside
 * people, both starting with the shared ones. A field names a key of the person, with a dictionary
 * where the key holds a code, or works its text out with a function such as ageOf.
 */
import type { Field } from '@/components/card/fields'
import { ageOf, sexOf, type Person } from '../person'

const shared: Field<Person>[] = [
  { label: '手机号码', key: 'contactPhone' },
  { label: '账号', key: 'userAccount' },
  { label: '政治面貌', key: 'politicalStatus', dict: 'PoliticalStatus' },
  { label: '性别', value: sexOf },
  { label: '学历', key: 'qualifications', dict: 'Qualifications' },
  { label: '年龄', value: ({ birthDate }) => ageOf(birthDate) },
]
/**
 * Not part of shared, because the two lists place them differently: mainFields has kind before
 * speciality, outsideFields the other way round.
 */
const kind: Field<Person> = { label: '人员类型', key: 'discriminator', dict: 'PersonDiscriminator' }
const speciality: Field<Person> = { label: '专业', key: 'speciality', dict: 'Speciality' }

export const mainFields: Field<Person>[] = [
  ...shared,
  { label: '技能等级', key: 'skillGrade', dict: 'PersonSkillGrade' },
  kind,
  speciality,
  { label: '职称', key: 'title' },
  { label: '岗位', key: 'positionType' },
  { label: '工作单位', key: 'organizationPathName' },
  { label: '人员性质', key: 'classification', dict: 'MainPersonClassification' },
  { label: '技术职称', key: 'skillName', dict: 'PersonSkillName' },
  { label: '岗位能力认证', key: 'jobGrade', dict: 'PersonJobGrade' },
]
export const outsideFields: Field<Person>[] = [
  ...shared,
  speciality,
  kind,
  { label: '工程类型', key: 'workType', dict: 'WorkType' },
  { label: '体检有效期', key: 'healthCheckValidityDate' },
]
