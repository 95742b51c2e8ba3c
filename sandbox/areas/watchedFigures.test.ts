import { expect, it } from 'vitest'
import { findRoute } from '../server/routes'
import { createWorld } from '../world'
import { toolUserId } from '../world/toolStock'
import { byAccount } from '../world/workflow'
import './watchedFigures'

it.each(['province', 'leader', 'tester'])('the home of %s counts what its pages count by units', account => {
  const now = Date.parse('2026-12-22T01:00:00Z')
  const world = createWorld(now)
  const person = byAccount(world, account)
  const ask = <T>(statistic: string, query = {}) => {
    const path = `/into/api/home/app/${statistic}/${toolUserId(person)}`
    return findRoute('GET', path)!.answer({
      method: 'GET',
      path,
      query,
      body: {},
      headers: {},
      person,
      world,
      now,
    }) as T
  }
  const [, inStore] = ask<{ ALLCOUNT: number }[]>('statistics')
  const { data: units } = ask<{ data: Record<string, number>[] }>(
    'library/statistics',
    account === 'province' ? { sfzydw: '1' } : {},
  )
  const counts = units.flatMap(unit =>
    ['use', 'overDue', 'noInspection', 'exception'].map(of => unit[`${of}Count`]!),
  )
  expect(counts.reduce((sum, count) => sum + count)).toBe(inStore!.ALLCOUNT)
})
