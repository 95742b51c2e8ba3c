/*
 * Searches the reference lists of clauses, risks and procedures, a page at a time where lists are
 * long. Text filters go through fits, which other modules use as well, while codes and ids are
 * compared whole. Nothing is changed here.
 */
import { refuse, route } from '../server/routes'
import { planDictionaries } from '../world/dictionaries'
import { clausesOf, proceduresOf, risksOf } from '../world/library'
import type { Row } from '../world/workflow'
import { pageOf } from './people'

/**
 * A name that the query leaves out or empty passes. One that is asked for must occur somewhere in
 * the row's value, and a row without that value fails.
 */
export const fits = (row: Row, query: Record<string, string>, names: string[]) =>
  names.every(name => !query[name] || String(row[name] ?? '').includes(query[name]))

// type has to match whole; the other fields match in part.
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
route('GET', '/quv-pla/risks/_filter', ({ world, query }) => {
  const steps = ['firstProcedureName', 'secondProcedureName', 'thirdProcedureName']
  // A match in one of the three steps is enough. Without procedureName the search is for '', which
  // every text contains.
  return pageOf(
    risksOf(world).filter(
      risk =>
        fits(risk, query, ['speciality', 'workType']) &&
        steps.some(name => String(risk[name] ?? '').includes(query.procedureName ?? '')),
    ),
    query,
  )
})
route('POST', '/quv-pla/risks/_batch/_get', ({ world, body }) => {
  // Takes the values, so the body may be a list or an object of ids. The answer follows the
  // library's order and skips unknown ids.
  const ids = Object.values(body)
  return risksOf(world).filter(risk => ids.includes(risk.id))
})
/**
 * Splitting first makes the codes match whole: '1' is found in '1|2' but not in '10|2'. No codes
 * means no limit.
 */
const isOf = (step: Row, specialities = '') =>
  !specialities || specialities.split('|').includes(String(step.specialityCode))
route('GET', '/quv-pla/proceduresQuery/page', ({ world, query }) => {
  const ids = String(query.proceduresIds ?? '').split(',')
  // The query uses plural names and the rows singular ones, so these two are renamed for fits.
  const { deviceNames: deviceName = '', riskLevels: riskLevel = '', ...rest } = query
  // Turns the words asked for into dictionary values, which are then sought among a step's
  // results, divided by ';'. Words that match no entry leave no steps.
  const results = planDictionaries.GeneralResults!.filter(({ name }) =>
    name.includes(query.generalResults ?? ''),
  )
  return pageOf(
    proceduresOf(world).filter(
      step =>
        fits(step, { ...rest, deviceName, riskLevel }, [
          'deviceName',
          'riskLevel',
          'context',
          'otherResult',
        ]) &&
        results.some(({ value }) => String(step.generalResult).split(';').includes(value)) &&
        isOf(step, query.specialityCode) &&
        (!query.isSelect || ids.includes(String(step.id))),
    ),
    query,
  )
})
route('GET', '/quv-pla/proceduresQuery/getSpecialityTree', ({ world, query }) => {
  const steps = proceduresOf(world).filter(step => isOf(step, query.code))
  // The Set keeps each device name once, in the order of first appearance.
  return [...new Set(steps.map(step => step.deviceName))].map(name => ({ name }))
})
route(
  'GET',
  '/quv-pla/proceduresQuery/detail/id',
  ({ world, query }) => proceduresOf(world).find(step => step.id === query.id) ?? refuse(404, '工序不存在'),
)
