import { get } from '@/common/httpServiceZQ'
import { personInfo, type Place } from '@/common/session'
import { withQuery } from '@/common/httpServiceZQ/query'

/** An organisation as the server lists it. Pages read further members of it. */
export interface OrganisationRecord extends Place {
  id: string
  name: string
  hasChildren?: boolean
  classification?: string
  character?: string
  deptCharacter?: string
  path?: string
  pathName?: string
  [member: string]: unknown
}

export interface OrganisationNode {
  id: string
  name: string
  leaf: boolean
  /** Missing on the top level of the company's own list. */
  record?: OrganisationRecord
  children?: OrganisationNode[]
}

export interface OrganisationAsk {
  title?: string
  /** Which organisations the server offers. */
  code?: string
  /** Begins with the company's root list instead of the user's own unit, as the rules for departments do. */
  root?: boolean
  /** Members for every question about children. */
  more?: Record<string, unknown>
  rule?: Rule
  /** Another server's tree in place of the main server's: what lies below a node, or its tops. */
  source?: (above?: string) => Promise<OrganisationNode[] | undefined>
}

const characters = [
  { name: '供电', value: 'POWER' },
  { name: '直属', value: 'DIRECTLY' },
  { name: '产业', value: 'COLLECTIVE' },
  { name: '股份', value: 'HOLDING' },
]
export { characters as organisationCharacters }

const isSafety = (record: OrganisationRecord) => record.deptCharacter === 'SAFETY_DEPT'
const isWorkingDept = (record?: OrganisationRecord) => record?.classification === 'DEPT' && !isSafety(record)

/** What a form accepts; each rule gives the reason of its refusal. */
const rules = {
  equipment: (record?: OrganisationRecord) =>
    isWorkingDept(record) ? undefined : '设备运维部门不能是安监和班组',
  safety: (record?: OrganisationRecord) =>
    !record || (['DEPT', 'UNIT'].includes(record.classification ?? '') && !isSafety(record))
      ? '必须选择至部门级别且只能是安监部'
      : undefined,
  belowUnit: (record?: OrganisationRecord) =>
    !record?.classification || record.classification === 'UNIT' ? '必须选择至部门级别' : undefined,
  teamOwner: (record?: OrganisationRecord) =>
    isWorkingDept(record) ? undefined : '业主单位请选择部门并且不能是安监部',
  teamUnit(record?: OrganisationRecord) {
    if (!['COLLECTIVE', 'DIRECTLY'].includes(record?.character ?? ''))
      return '产业(直属)单位是产业单位或者直属单位'
    return isWorkingDept(record) ? undefined : '产业(直属)单位请选择部门并且不能是安监部'
  },
  department: (record?: OrganisationRecord) =>
    ['DEPT', 'TEAM'].includes(record?.classification ?? '') ? undefined : '必须选择至部门级别！',
}
type Rule = keyof typeof rules
export const refusal = (node: OrganisationNode, rule?: Rule): string | undefined =>
  rule && rules[rule](node.record)

/** Some lists call the department's id "dept". */
const nodeOf = ({ dept, ...record }: OrganisationRecord & { dept?: string }): OrganisationNode => ({
  id: record.id,
  name: record.name,
  leaf: record.hasChildren === false,
  record: { ...record, deptId: record.deptId ?? dept },
})

const listPath = '/quv-otp/extra_organ_select/organizations/organizationId/children/code'

interface Tree {
  ask: OrganisationAsk
  industry: boolean
  chosenCharacters: string[]
}

async function fetchNodes(path: string, data: Record<string, unknown>) {
  const reply = await get<OrganisationRecord[] | null>(path, data, { loading: true })
  return reply.success ? (reply.data ?? []).map(nodeOf) : undefined
}

/** The nodes below one; nothing when they could not be fetched. */
export function loadChildren(tree: Tree, organizationId: string): Promise<OrganisationNode[] | undefined> {
  const { ask, industry, chosenCharacters } = tree
  if (ask.source) return ask.source(organizationId)
  const path = ask.code
    ? withQuery(listPath, { code: ask.code })
    : '/quv-otp/organizations/organizationId/children/_filter'
  return fetchNodes(path, {
    organizationId,
    childrenAware: true,
    displayNonBusiness: true,
    characters: chosenCharacters.join(),
    ...(industry ? { hierarchyType: 'COLLECTIVE' } : { hierarchyType: 'MAIN', teamRequired: false }),
    ...ask.more,
  })
}

/** The top of the tree. The user's own unit is the one held before the first organisation switch. */
export async function loadRoots(tree: Tree): Promise<OrganisationNode[] | undefined> {
  if (tree.ask.source) return tree.ask.source()
  const person = personInfo()
  const id = person?.initUnitId ?? person?.unitId
  const name = person?.initUnitName ?? person?.unitName ?? ''
  const { ask, industry } = tree
  if (industry)
    return fetchNodes('/quv-otp/root_organizations', {
      organizationId: id,
      childrenAware: true,
      displayNonBusiness: true,
      hierarchyType: 'COLLECTIVE',
      ...ask.more,
    })
  if (ask.root || ask.rule === 'equipment' || ask.rule === 'safety') {
    const path = ask.code
      ? withQuery(listPath, { code: ask.code, organizationId: 0 })
      : '/quv-otp/root_organizations'
    const nodes = await fetchNodes(path, {})
    return ask.rule ? nodes?.map(node => ({ ...node, record: undefined })) : nodes
  }
  if (!id) return []
  const organizationId = person?.initOrganizationId ?? person?.organizationId
  const record: OrganisationRecord = {
    ...person,
    organizationId,
    id: organizationId ?? id,
    path: person?.initOrganizationPath ?? person?.organizationPath,
    pathName: person?.initOrganizationPathName ?? person?.organizationPathName,
    name,
    classification: 'UNIT',
  }
  return [{ id, name, leaf: false, record, children: await loadChildren(tree, id) }]
}
