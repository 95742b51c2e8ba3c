import { codeText, type CodeLike } from '@/common/code'
import { wmqRequest, type WmqPage } from '@/common/into/wmqApi'
import type { PlainOptions } from '@/common/plainHttp'
import { done, together, type Result } from '@/common/result'
import { toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import type { Option } from '@/components/pickers/ListPicker.vue'
import type { OrganisationNode } from '@/components/pickers/organisations'
import type { Rows } from '@/composables/usePagedList'

// What the tool-management service offers to choose from.

/** Every record of a list, however many pages it has. */
export async function allRecords<R>(
  path: string,
  query: object,
  pageSize?: number,
  options?: PlainOptions,
): Promise<Result<R[]>> {
  // Without a size of their own the first page is all that most of them have.
  const ask = (page: number) =>
    wmqRequest.get<WmqPage<R> | undefined>(
      path,
      { ...query, ...((pageSize || page > 1) && { page, pageSize }) },
      options,
    )
  const first = await ask(1)
  if (!first.success) return first
  const { records = [], pages = 1 } = first.data ?? {}
  const others = records.length ? Array.from({ length: pages - 1 }, (_, at) => ask(at + 2)) : []
  const rest = await together(...others)
  if (!rest.success) return rest
  return done([...records, ...rest.data.flatMap(page => page?.records ?? [])])
}
/** All of them as a list that is counted: it is there as a whole or not at all. */
export async function wholeList<R>(asked: Promise<Result<R[]>>): Promise<Result<Rows<R>>> {
  const all = await asked
  return all.success ? done({ rows: all.data, last: true }) : all
}
export const allRows = <R>(path: string, query: object, pageSize?: number): Promise<Result<Rows<R>>> =>
  wholeList(allRecords<R>(path, query, pageSize))

interface Named {
  id?: CodeLike
  name?: string
  spec?: string
  expCenterName?: string
}
const optionsOf = (reply: Result<Named[] | undefined>): Result<Option[]> =>
  reply.success
    ? done(
        (reply.data ?? []).map(({ id, name, spec, expCenterName }) => ({
          value: codeText(id),
          name: name ?? spec ?? expCenterName ?? '',
        })),
      )
    : reply

/** Teams give their stores the same names: such a one also tells whose it is. */
async function storesAt(path: string, query: object, pageSize: number): Promise<Result<Option[]>> {
  const reply = await allRecords<Named & { orgPath?: string }>(path, query, pageSize)
  const options = optionsOf(reply)
  if (!reply.success || !options.success) return options
  const names = reply.data.map(({ name }) => name)
  const isShared = (name: string) => names.indexOf(name) !== names.lastIndexOf(name)
  return done(
    options.data.map((option, at) => ({
      ...option,
      ...(isShared(option.name) && { note: reply.data[at]?.orgPath?.split('/').slice(-2).join(' / ') }),
    })),
  )
}

export const offered = {
  stations: (orgPath?: string) => storesAt('/wmq/api/station/getPageStation', { orgPath }, 30),
  /** The person's own, of which one can be patrolled. */
  myStations: (query: object = {}, pageSize = 30) =>
    storesAt('/wmq/api/station/getPageMyStation', query, pageSize),
  categories: async (query: object = {}) =>
    optionsOf(await wmqRequest.get('/wmq/api/applianceCategory/allTwoTree', query)),
  specs: async (categoryId?: CodeLike) =>
    categoryId ? optionsOf(await allRecords('/wmq/api/applianceSpec/page', { categoryId }, 100)) : done([]),
  /** The same for orders, also those that fit some goods. */
  orderedSpecs: async (categoryId: CodeLike, query: object = {}) =>
    optionsOf(await allRecords('/wmq/api/applianceSpec/listByCategoryId', { categoryId, ...query }, 100)),
  makers: async () => optionsOf(await allRecords('/wmq/api/manufacturer/page', {}, 100)),
  centres: async () => optionsOf(await allRecords('/wmq/api/expCenter/page', {}, 100)),
  /** Those that test for the person's unit. */
  ownCentres: async (query: object = {}): Promise<Result<Option[]>> => {
    const reply = await wmqRequest.get<{ expCenterId: string; expCenterName: string }[] | undefined>(
      '/wmq/api/expCenterToCompany/listByOrgId',
      query,
    )
    return reply.success
      ? done((reply.data ?? []).map(each => ({ value: each.expCenterId, name: each.expCenterName })))
      : reply
  },
}

interface OrganizationNode {
  objId: string
  name: string
  path?: string
  subNum?: number
}
/** The units below one, or the first ones. */
async function toolUnits(parentId?: string): Promise<OrganisationNode[] | undefined> {
  const reply = await wmqRequest.get<OrganizationNode[] | undefined>(
    '/wmq/api/organization/getListOrganization?isanqiju=1',
    { parentId },
    { loading: true },
  )
  if (!reply.success) return undefined
  return (reply.data ?? []).map(({ objId: id, name, path, subNum }) => ({
    id,
    name,
    leaf: subNum === 0,
    record: { id, name, path },
  }))
}

/** The conditions that the lists of tools and their orders have in common. */
export const toolConditions = {
  unit: {
    kind: 'organisation',
    label: '组织',
    key: 'orgId',
    nameKey: 'orgName',
    pathKey: 'orgPath',
    ask: { source: toolUnits },
  },
  station: {
    kind: 'offered',
    label: '库房',
    key: 'stationIds',
    nameKey: 'stationName',
    offers: ({ orgPath }) => offered.stations(orgPath),
  },
  category: {
    kind: 'offered',
    label: '类型',
    key: 'categoryIds',
    nameKey: 'categoryName',
    offers: () => offered.categories(),
  },
  spec: {
    kind: 'offered',
    label: '规格',
    key: 'specIds',
    nameKey: 'specName',
    offers: ({ categoryIds }) => offered.specs(categoryIds),
  },
  centre: {
    kind: 'offered',
    label: '中心',
    key: 'expCenterId',
    nameKey: 'expCenterName',
    offers: offered.centres,
  },
  from: { kind: 'date', label: '起始', key: 'startTime', before: '从' },
  until: { kind: 'date', label: '截止', key: 'endTime', before: '到' },
} satisfies Record<string, FilterField>

const names = ['orgName', 'stationName', 'categoryName', 'specName', 'expCenterName']
/** Those conditions as members of a request: what is only for the eye stays behind. */
export const toToolQuery = (values: FilterValues): Record<string, unknown> =>
  toQuery(values, Object.fromEntries(names.map(name => [name, false])))
