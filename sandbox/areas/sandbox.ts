import { toBuffer } from 'qrcode'
import { Answer } from '../server/http'
import { openRoute } from '../server/routes'

/** What the world holds, for tests that check where a record arrived. */
openRoute('GET', '/sandbox/state', ({ world, query }) =>
  query.part
    ? (world.parts.get(query.part) ?? null)
    : { people: world.people, parts: [...world.parts.keys()] },
)

/** The picture of a code, to be chosen in the scanner. */
openRoute(
  'GET',
  '/sandbox/code/*',
  async ({ path }) =>
    new Answer('image/png', await toBuffer(path.slice('/sandbox/code/'.length), { width: 300 })),
)
