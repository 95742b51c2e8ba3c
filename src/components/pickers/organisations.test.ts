/*
 * Checks how the tree of organisations is begun and which of its nodes a form refuses. A mocked
 * server records each question and gives the same three children to all of them, while a mocked
 * session describes a user who is visiting another unit. The module under test is imported after
 * both mocks.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const asked: { path: string; data: Record<string, unknown> }[] = []
const listed = [
  { id: '2', name: '配电运检部', classification: 'DEPT', dept: 'd2' },
  { id: '3', name: '安全监察部', classification: 'DEPT', deptCharacter: 'SAFETY_DEPT', hasChildren: false },
  { id: '4', name: '配电一班', classification: 'TEAM' },
]
// The init members tell where the user belongs, the others what is being looked at. They differ so
// that a mix-up shows.
vi.mock('@/common/session', () => ({
  personInfo: () => ({
    initUnitId: 'own',
    initUnitName: '云溪供电公司',
    unitId: 'visited',
    initOrganizationId: 'team',
    initOrganizationPath: 'own/team',
    initOrganizationPathName: '云溪供电公司/一班',
    organizationId: 'visited',
    organizationPath: 'visited',
  }),
}))
vi.mock('@/common/httpServiceZQ', () => ({
  get: async (path: string, data: Record<string, unknown>) => {
    asked.push({ path, data })
    return { success: true, data: listed }
  },
}))
const { loadChildren, loadRoots, refusal } = await import('./organisations')
type Ask = Parameters<typeof loadRoots>[0]['ask']
/**
 * The chosen characters go to the server joined by a comma, as POWER,HOLDING.
 */
const tree = (ask: Ask) => ({ ask, industry: false, chosenCharacters: ['POWER', 'HOLDING'] })

beforeEach(() => {
  asked.length = 0
})

it('begins at the own unit, also while another one is looked at', async () => {
  // The top is built from the session without a request, so the first recorded question is the one
  // for its children. The node carries the id of the unit, but its record that of the
  // organisation. Only hasChildren false makes a leaf; the team, which lacks the member, is none.
  const [top] = (await loadRoots(tree({}))) ?? []
  expect(top).toMatchObject({ id: 'own', name: '云溪供电公司' })
  expect(top?.record).toMatchObject({ id: 'team', path: 'own/team', pathName: '云溪供电公司/一班' })
  expect(top?.children).toMatchObject([{ leaf: false, record: { deptId: 'd2' } }, { leaf: true }, {}])
  expect(asked[0]?.data).toMatchObject({ organizationId: 'own', characters: 'POWER,HOLDING' })
})

// Each row holds the question, the refusal expected for the top, and those for the three listed
// children in their order.
it.each<[Ask, string | undefined, (string | undefined)[]]>([
  [{}, undefined, [undefined, undefined, undefined]],
  [{ rule: 'belowUnit' }, '必须选择至部门级别', [undefined, undefined, undefined]],
  [
    { rule: 'equipment', code: 'K' },
    '设备运维部门不能是安监和班组',
    [undefined, '设备运维部门不能是安监和班组', '设备运维部门不能是安监和班组'],
  ],
  [
    { rule: 'safety', code: 'K' },
    '必须选择至部门级别且只能是安监部',
    ['必须选择至部门级别且只能是安监部', undefined, undefined],
  ],
])('with %j it refuses the top of the company list and what does not fit', async (ask, top, below) => {
  const children = (await loadChildren(tree(ask), '1')) ?? []
  expect(children.map(node => refusal(node, ask.rule))).toEqual(below)
  // root is needed for belowUnit, which would otherwise begin at the own unit. With a rule the
  // tops lose their records, so the rule judges undefined.
  const roots = (await loadRoots(tree({ root: true, ...ask }))) ?? []
  expect(refusal(roots[0]!, ask.rule)).toBe(top)
})
