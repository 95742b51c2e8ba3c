/*
 * Describes the sections of a person's archive as data: where the rows come from, which are kept
 * in what order, and how they are labelled. load fetches the rows for a person's id, and arrange,
 * where given, works on them afterwards. mainSections and outsideSections put the definitions
 * together; several stand in both, so a change to one of those reaches the own staff and outside
 * people alike.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import type { Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { Field } from '@/components/card/fields'
import { getList, getOne, hasProject, partOf, type Person, type Row } from '../person'

/** Records of one kind in a person's archive. */
export interface ArchiveSection {
  title: string
  icon: string
  /**
   * A section with a single record gives a list too, so getOne and getList can be used alike.
   */
  load: (personId: string) => Promise<Result<Row[]>>
  /** Which of them are shown, and in what order. */
  arrange?: (rows: Row[]) => Row[]
  /** With more of them than this they wait folded. */
  foldAbove?: number
  fields: Field<Row>[]
  when?: (person: Person) => boolean
}

/**
 * The filter makes a new array, so a sort or reverse after it leaves the loaded rows as they were.
 */
const valid = (rows: Row[]) => rows.filter(row => row.valid)
/**
 * Compares b with a, so the newest comes first: '2024-05-01' stands before '2023-12-31'. The
 * comparison is one of text and fits dates only when they begin with the year.
 */
const by = (key: string) => (a: Row, b: Row) =>
  codeText(b[key] as CodeLike).localeCompare(codeText(a[key] as CodeLike))

/**
 * The text is fixed. It holds because the sections that use it let only valid rows through in
 * arrange; without that filter it would be shown for expired ones too.
 */
const inForce: Field<Row> = { label: '状态', value: () => '生效中', half: true }
const file = (label: string): Field<Row> => ({ label, slot: 'file', half: true })

/** What an evidence shows depends on its kind; some show nothing but themselves. */
export const evidenceContents: Record<string, string> = {
  SKILL_NAME: 'PersonSkillName',
  OCCUPATION_GRADE: 'PersonOccupationGrade',
  JOB_GRADE: 'PersonJobGrade',
}
/**
 * The kind of evidence picks the dictionary in which its value is looked up: a JOB_GRADE is looked
 * up in PersonJobGrade.
 */
export const evidenceContent = ({ type, value }: Row): string =>
  getZQGloPlaDicTitle(evidenceContents[String(type)] ?? '', value as CodeLike)

/**
 * Up to three valid rows stay open; with a fourth the section is folded. The count that matters is
 * the one left after arrange.
 */
const titles: ArchiveSection = {
  title: '三种人身份',
  icon: 'szrgl',
  load: getList(partOf('tctps')),
  arrange: valid,
  foldAbove: 3,
  fields: [
    { label: '工种类型', key: 'workType', dict: 'WorkType' },
    { label: '两票三种人身份', key: 'title', dict: 'PersonTctpTitle' },
    { label: '评定单位', key: 'unitName' },
    { label: '有效期', key: 'validityDate' },
  ],
}
const project: ArchiveSection = {
  title: '工程信息',
  icon: 'hammer',
  load: getOne(partOf('_project_info')),
  when: hasProject,
  fields: [
    { label: '项目部名称', key: 'projectDeptName' },
    { label: '建管单位', key: 'managementUnitName' },
    { label: '施工单位', key: 'constructionUnitName' },
    { label: '班组名称', key: 'teamName' },
  ],
}
const exams: ArchiveSection = {
  title: '安全考试',
  icon: 'text',
  load: getList(partOf('exams')),
  // valid comes first, so that sort works on its new array and not on the loaded rows.
  arrange: rows => valid(rows).sort(by('takeDate')),
  foldAbove: 2,
  fields: [
    { label: '考试名称', key: 'name' },
    { label: '考试时间', key: 'takeDate' },
    { label: '考试专业', key: 'speciality', dict: 'Speciality' },
    { label: '分数', slot: 'score', half: true },
    { label: '是否合格', value: ({ qualified }) => (qualified ? '合格' : '不合格'), half: true },
    { label: '有效期', key: 'validityDate' },
  ],
}
/**
 * evidenceContent serves as value and as condition, so the content line appears only for evidences
 * that have a text. The spread of inForce keeps its fixed value and changes nothing but the label.
 */
const evidences: ArchiveSection = {
  title: '证明资料',
  icon: 'file',
  load: getList(partOf('evidences')),
  arrange: valid,
  foldAbove: 3,
  fields: [
    { label: '证明类型', key: 'type', dict: 'PersonEvidenceType' },
    { label: '证明内容', value: evidenceContent, when: evidenceContent },
    { ...inForce, label: '证明状态' },
    file('证明附件'),
  ],
}
/**
 * Without arrange the rows stay in the order in which they were loaded, and none is left out.
 */
const trainings: ArchiveSection = {
  title: '培训',
  icon: 'wzk',
  load: getList(partOf('trainings')),
  foldAbove: 2,
  fields: [
    { label: '内容', key: 'content' },
    { label: '培训日期', key: 'takeDate' },
  ],
}
const violations: ArchiveSection = {
  title: '违章信息',
  icon: 'warn',
  load: getOne('/quv-pla/extra/person/violators/personId/_query'),
  foldAbove: 3,
  fields: [
    { label: '单位', key: 'unitName' },
    { label: '班组', key: 'teamName' },
    { label: '专业', key: 'speciality', dict: 'Speciality' },
    { label: '违章次数', key: 'violatorNum', half: true },
    { label: '当前记分', key: 'currentDeducted', half: true },
    { label: '年累计记分', key: 'currentYearDeducted', half: true },
    { label: '负面清单纳入次数', key: 'negativeNum', half: true },
    { label: '停岗时间', key: 'negativeDate' },
  ],
}

/** Posts in the company: those of today first, each kind from the newest on. */
const posts: ArchiveSection = {
  title: '工作经历',
  icon: 'cbszr',
  load: getList(partOf('organization_workers')),
  arrange: rows => {
    // The state decides what is a present post, not the dates.
    const isToday = (row: Row) => row.state === 'WORKING'
    // Copied first, because sort changes the array it is called on.
    const latest = [...rows].sort(by('joinedDate'))
    // Both filters keep the order by date. Posts joined in 2019 and 2023 that are still held and
    // one of 2022 that has ended come out as 2023, 2019, 2022.
    return [...latest.filter(isToday), ...latest.filter(row => !isToday(row))]
  },
  foldAbove: 3,
  fields: [
    { label: '开始时间', key: 'joinedDate', half: true },
    { label: '有效期', key: 'validityDate', half: true, when: ({ validityDate }) => validityDate },
    { label: '状态', key: 'state', dict: 'CompanyWorkerState' },
    { label: '工作单位', key: 'organizationPathName' },
  ],
}
export const mainSections = [titles, project, exams, evidences, trainings, posts, violations]

const insurances: ArchiveSection = {
  title: '保险信息',
  icon: 'safety',
  load: getList(partOf('insurances')),
  arrange: valid,
  foldAbove: 2,
  fields: [
    { label: '保险公司', key: 'name' },
    { label: '保险单号', key: 'code' },
    { label: '保险有效期', key: 'validityDate', half: true },
    { label: '保险额度', key: 'amount', unit: '万', half: true },
    inForce,
    file('附件'),
  ],
}
const credentials: ArchiveSection = {
  title: '资质证书',
  icon: 'ryzr',
  load: getList(partOf('credentials')),
  // Not sorted by a date: the valid rows are only turned round, so the one loaded last comes
  // first.
  arrange: rows => valid(rows).reverse(),
  foldAbove: 2,
  fields: [
    { label: '资质名称', key: 'type', dict: 'PersonCredentialType' },
    { label: '资质获取时间', key: 'obtainDate' },
    { label: '资质获取地址', key: 'obtainAddress' },
    { label: '资质编号', key: 'code' },
    { label: '有效期', key: 'validityDate' },
    inForce,
    file('证书'),
  ],
}
/**
 * Keys with a dot reach into the nested team and worker of a row. For outside people this takes
 * the place that posts has for the own staff.
 */
const teams: ArchiveSection = {
  title: '工作经历',
  icon: 'cbszr',
  load: getList('/quv-otp/extra/persons/personId/team_workers'),
  foldAbove: 3,
  fields: [
    { label: '开始时间', key: 'worker.entryDate', half: true },
    { label: '结束时间', key: 'worker.leaveDate', half: true },
    { label: '工作单位', key: 'team.name' },
  ],
}
/**
 * violations is copied here to add a condition, which leaves the section in mainSections without
 * one. The condition asks for the pool of the session's person, not of the person shown, and is
 * worked out anew at each call.
 */
export const outsideSections = [
  project,
  insurances,
  titles,
  credentials,
  exams,
  evidences,
  trainings,
  teams,
  { ...violations, when: () => personInfo()?.pool !== 'INACTIVE' },
]
