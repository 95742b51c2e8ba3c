import { openRoute } from '../server/routes'

/** What the world holds, for tests that check where a record arrived. */
openRoute('GET', '/sandbox/state', ({ world, query }) =>
  query.part
    ? (world.parts.get(query.part) ?? null)
    : { people: world.people, parts: [...world.parts.keys()] },
)
