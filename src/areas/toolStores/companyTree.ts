/*
 * Supplies the filter conditions of the tool server's lists with their choices: organisations,
 * test centres, kinds of tools and specs. The organisations are loaded one level at a time, and
 * the module-wide `known` carries from one call to the next what was learned about a node when it
 * was listed. The other loaders turn a reply into options and pass a failure on, whereas
 * `companyTree` answers a failure with undefined.
 */
import { toolServer } from '@/common/into/api'
import { getToolServerUser } from '@/common/into/userInfo'
import { done, type Result } from '@/common/result'
import type { FilterField } from '@/components/filter/fields'
import type { Option } from '@/components/pickers/ListPicker.vue'
import type { OrganisationNode } from '@/components/pickers/organisations'

interface TreeNode {
  id: string
  name: string
  path?: string
  child?: TreeNode[] | null
}
/** What lies below an organisation: units inside a unit, and the kind to ask for, which the server can't tell by itself. */
const known = new Map<string, { units: TreeNode[]; kind?: 'bm' | 'bz' }>()

/** Units, their departments, and the groups of these. */
async function companyTree(above?: string): Promise<OrganisationNode[] | undefined> {
  // At the top, and for an organisation that hasn't been listed yet, there are no units and no
  // kind.
  const { units = [], kind } = (above && known.get(above)) || {}
  const query = above ? { companyId: above, bmxz: kind } : {}
  const reply = await toolServer.get<{ child?: TreeNode[] | null } | null>(
    '/into/api/facility/queryCompanyTree',
    query,
  )
  if (!reply.success) return undefined
  // `below` is the kind of what lies under the node, not of the node itself. Without it the node
  // is a leaf.
  const nodeOf = (node: TreeNode, below?: 'bm' | 'bz'): OrganisationNode => {
    const { id, name, path } = node
    // Only a unit keeps its children from this reply; they are shown when it is opened, ahead of
    // what the server then sends.
    known.set(id, { units: below === 'bm' ? (node.child ?? []) : [], kind: below })
    return { id, name, leaf: !below, record: { id, name, path } }
  }
  // Goes one level down: nodes at the top get `bm`, those under a unit `bz`, and those under a
  // department nothing, which ends the tree.
  const next = kind === 'bm' ? 'bz' : kind ? undefined : 'bm'
  return [
    ...units.map(unit => nodeOf(unit, 'bm')),
    ...(reply.data?.child ?? []).map(node => nodeOf(node, next)),
  ]
}

interface Centre {
  expcenterid?: string
  expcentername?: string
}
/** Test centres as a server lists them, the last first. */
const centreOptions = (reply: Result<Centre[] | null | undefined>): Result<Option[]> =>
  reply.success
    ? done(
        (reply.data ?? [])
          .map(({ expcenterid = '', expcentername = '' }) => ({ value: expcenterid, name: expcentername }))
          .filter(({ value }) => value)
          .reverse(),
      )
    : reply

async function offeredCentres() {
  const user = await getToolServerUser()
  if (!user.success) return user
  const { isProvince, isCityUser, COMPANYID } = user.data
  // `Number` makes a text 0 count as no; by itself that text would be truthy.
  const query = isProvince ? {} : Number(isCityUser) ? { orgId: COMPANYID } : { companyId: COMPANYID }
  return centreOptions(
    await toolServer.get<Centre[]>('/into/api/common/appliance/category/listCenterByUser', query),
  )
}

/** Those that take tools of the person's company. */
export async function companyCentres(): Promise<Result<Option[]>> {
  const user = await getToolServerUser()
  if (!user.success) return user
  const path = '/into/api/common/appliance/category/listCenterObjId'
  return centreOptions(await toolServer.get<Centre[]>(path, { objId: user.data.COMPANYID }))
}

const kindsPath = '/into/api/common/appliance'
/** Kinds of tools and their specs, the last first. */
export const offeredKinds = async (path: string, query: object = {}): Promise<Result<Option[]>> => {
  const reply = await toolServer.get<{ id: string; name?: string; spec?: string }[] | null>(
    `${kindsPath}/${path}`,
    query,
  )
  if (!reply.success) return reply
  // Falls back to the spec where the name is null or missing; an empty name stays empty.
  return done(
    (reply.data ?? []).map(({ id, name, spec = '' }) => ({ value: id, name: name ?? spec })).reverse(),
  )
}

/** Conditions of the tool server's lists. Of an organisation only its path travels. */
export const storeConditions = {
  unit: {
    kind: 'organisation',
    label: '所属单位',
    key: 'orgId',
    nameKey: 'orgName',
    pathKey: 'path',
    ask: { source: companyTree },
  },
  centre: {
    kind: 'offered',
    label: '区域试验中心',
    key: 'experimentCenterId',
    nameKey: 'centreName',
    offers: offeredCentres,
  },
  category: {
    kind: 'offered',
    label: '器具类型',
    key: 'categoryId',
    nameKey: 'categoryName',
    offers: () => offeredKinds('category/list'),
    linked: { keys: ['specId', 'specName'], change: () => ({ specId: '', specName: '' }) },
  },
  spec: {
    kind: 'offered',
    label: '规格型号',
    key: 'specId',
    nameKey: 'specName',
    // Specs depend on the chosen kind, so there is no choice without one. `linked` in `category`
    // empties the spec when the kind changes, or one of the former kind would remain.
    when: ({ categoryId }) => !!categoryId,
    offers: ({ categoryId }) => offeredKinds('spec/listByCategory', { categoryId }),
  },
} satisfies Record<string, FilterField>
