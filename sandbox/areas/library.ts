import { route } from '../server/routes'
import { clausesOf, proceduresOf, risksOf } from '../world/library'
import type { Row } from '../world/workflow'
import { pageOf } from './people'

export const fits = (row: Row, query: Record<string, string>, names: string[]) =>
  names.every(name => !query[name] || String(row[name]).includes(query[name]))

route('GET', '/quv-pla/regulations/_filter', ({ world, query }) =>
  pageOf(
    clausesOf(world).filter(
      clause =>
        fits(clause, query, ['description', 'accordingTerm', 'major', 'category', 'character']) &&
        (!query.type || clause.type === query.type),
    ),
    query,
  ),
)
route('GET', '/quv-pla/risks/_filter', ({ world, query }) =>
  pageOf(
    risksOf(world).filter(risk => fits(risk, query, ['factor', 'level', 'speciality', 'workType'])),
    query,
  ),
)
route('POST', '/quv-pla/risks/_batch/_get', ({ world, body }) => {
  const ids = Object.values(body)
  return risksOf(world).filter(risk => ids.includes(risk.id))
})
route('GET', '/quv-pla/proceduresQuery/page', ({ world, query }) => {
  const ids = String(query.proceduresIds ?? '').split(',')
  return pageOf(
    proceduresOf(world).filter(
      step =>
        fits(step, query, ['deviceName', 'context']) && (!query.isSelect || ids.includes(String(step.id))),
    ),
    query,
  )
})
