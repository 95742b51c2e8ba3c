import { expect, it } from 'vitest'
import { createWorld } from '.'
import { testsOf } from './toolFlow'
import { storedTools } from './toolStock'

it('counts as many tools before anybody looks at the tests as afterwards', () => {
  const world = createWorld(Date.now())
  const count = storedTools(world).length
  expect(testsOf(world).length).toBeGreaterThan(0)
  expect(storedTools(world)).toHaveLength(count)
})
