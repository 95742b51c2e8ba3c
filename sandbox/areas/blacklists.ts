/*
 * Serves two blacklists, one of people and one of outside companies, and lets the safety
 * department publish or lift an entry. The table named lists holds what differs between them: the
 * paths, how entries are made and the fields to search by. The loop at the end registers a query
 * and a change handler for each. Both work on the same stored entries, so a change shows in the
 * next query.
 */
import { formatDate } from '../../src/common/public/dates'
import { refuse, route } from '../server/routes'
import type { World } from '../world'
import { addDictionaries } from '../world/dictionaries'
import { outsideCompaniesOf } from '../world/companies'
import type { Row } from '../world/workflow'
import { pageOf } from './people'
import { fits } from './library'

addDictionaries('plan', {
  PersonBlackLevel: '1 省级;2 市级',
  PersonBlackState: '0 待发布;1 已发布;2 已解除',
  PersonSiteinfoRole: '1 项目经理;2 工作负责人;3 作业人员',
})

const reasons = ['伪造安全准入考试成绩', '一年内两次纳入负面清单', '违章指挥造成人身伤害']
/**
 * State, level and dates follow from the position. Position 0 is unpublished and has no dates, 1
 * took effect 61 days before the world's start, and 2 took effect 62 days before it and was lifted
 * 2 days before it.
 */
const entry = (world: World, kind: string, at: number): Row => {
  const day = (days: number) => formatDate(new Date(world.since + days * 86_400_000))
  return {
    id: `${kind}${at + 1}`,
    blacklistLevel: String((at % 2) + 1),
    releaseState: String(at % 3),
    inclusionCondition: reasons[at % reasons.length],
    attachmentIds: at % 2 ? [] : [`b3${'0'.repeat(30)}`],
    effectiveDate: at % 3 ? day(-60 - at) : '',
    blacklistrelDate: at % 3 === 2 ? day(-at) : '',
  }
}

/** Those of persons fill more than a page. */
const lists: Record<string, [list: string, change: string, make: (world: World) => Row[], sought: string[]]> =
  {
    persons: [
      'black_list_persons',
      'persons/blackId/type/black_list',
      world =>
        world.people
          .filter(({ account }) => account.startsWith('crew'))
          .map(({ name }, at) => ({
            ...entry(world, 'HP', at),
            name,
            personSiteinfoRole: String((at % 3) + 1),
          })),
      ['name', 'personSiteinfoRole'],
    ],
    companies: [
      'black_list_company',
      'company/blackId/type/black_update',
      world =>
        outsideCompaniesOf(world).map(({ name }, at) => ({
          ...entry(world, 'HC', at),
          siteinfoName: name,
          creditcode: `91430000MA4L${String(at).padStart(6, '0')}`,
          legalRepresentative: ['钱进', '严冬', '康健'][at % 3],
        })),
      ['siteinfoName', 'legalRepresentative'],
    ],
  }

for (const [kind, [list, change, make, sought]] of Object.entries(lists)) {
  // The kind is part of the key, so people and companies are stored apart.
  const entriesOf = (world: World) => world.part(`blacklist ${kind}`, () => make(world))
  route('GET', `/quv-otp/extra/${list}/_query`, ({ world, query }) => {
    // Dates are compared as text: an empty string sorts before any date and 9 after any year that
    // starts with a lower digit. An unpublished entry has an empty date, so it drops out as soon
    // as a begin date is given.
    const { beginDate = '', endDate = '9' } = query
    const found = entriesOf(world).filter(
      each =>
        fits(each, query, [...sought, 'blacklistLevel', 'releaseState']) &&
        String(each.effectiveDate) >= beginDate &&
        String(each.effectiveDate) <= endDate,
    )
    return pageOf(found, query)
  })
  route('POST', `/quv-otp/${change}`, ({ world, query, person, now }) => {
    const found = entriesOf(world).find(({ id }) => id === query.blackId) ?? refuse(404, '黑名单记录不存在')
    // Joining the codes makes this a substring test, so a longer code that contains SAFETY_DEPT
    // passes too.
    if (!person.roleCodes.join().includes('SAFETY_DEPT')) refuse(403, '只有安监部门可以发布或解除黑名单')
    if (found.releaseState === query.type) refuse(400, query.type === '1' ? '该记录已发布' : '该记录已解除')
    const date = formatDate(new Date(now))
    // Publishing sets the effective date to today and clears the lifting date. Lifting sets the
    // lifting date and keeps the effective one.
    Object.assign(
      found,
      { releaseState: query.type },
      query.type === '1' ? { effectiveDate: date, blacklistrelDate: '' } : { blacklistrelDate: date },
    )
    return { success: true, message: '操作成功' }
  })
}
