/*
 * Describes how engineering projects appear on cards and by which conditions they can be filtered.
 */
import { dictionary } from '@/common/businessServiceZQ/dictionary'
import type { CardHead, Field } from '@/components/card/fields'
import type { FilterField } from '@/components/filter/fields'

/** An engineering project that plans can belong to. */
export interface EngineeringProject {
  projectCode: string
  projectName?: string
  primaryUnit?: string
  minorUnit?: string
  completionTime?: string
  /** Becomes the name of the planned work. */
  plaAbstract?: string
}

export const projectHead: CardHead<EngineeringProject> = {
  title: project => project.projectName,
  // Units that are not given drop out before joining, so a single unit stands without a slash.
  where: project => [[project.primaryUnit, project.minorUnit].filter(Boolean).join(' / ')],
}
export const projectFields: Field<EngineeringProject>[] = [
  { label: '工程编号', key: 'projectCode' },
  { label: '计划竣工', key: 'completionTime' },
]

/**
 * A fixed range of ten years, 2020 to 2029; a project due later can't be chosen by year until the
 * length grows.
 */
const years = Array.from({ length: 10 }, (_, at) => String(2020 + at)).map(year => ({
  name: year,
  value: year,
}))
/**
 * Choices are functions, so the dictionary is read when they are called and not while this module
 * loads.
 */
export const projectConditions: FilterField[] = [
  { kind: 'text', label: '单位名称', key: 'unitName' },
  { kind: 'text', label: '工程名称', key: 'projectName' },
  { kind: 'text', label: '工程编号', key: 'projectCode' },
  { kind: 'choice', label: '项目类型', key: 'type', choices: () => dictionary('ProjectType') },
  { kind: 'choice', label: '计划竣工', key: 'completionTime', choices: () => years },
]
