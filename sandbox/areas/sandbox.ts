import { toBuffer } from 'qrcode'
import { Answer } from '../server/http'
import { openRoute } from '../server/routes'
import { byAccount } from '../world/workflow'

/** What the world holds, for tests that check where a record arrived. */
openRoute('GET', '/sandbox/state', ({ world, query }) =>
  query.part
    ? (world.parts.get(query.part) ?? null)
    : { people: world.people, parts: [...world.parts.keys()] },
)

/** The office moves people: each gets the place and the role that a colleague has. */
openRoute('POST', '/sandbox/move', ({ world, body }) => {
  for (const [account, like] of Object.entries(body as Record<string, string>)) {
    const { id, userId, password, name, phone, idNumber, photoId } = byAccount(world, account)
    const own = { id, userId, account, password, name, phone, idNumber, photoId }
    Object.assign(byAccount(world, account), byAccount(world, like), own)
  }
})

/** The picture of a code, to be chosen in the scanner. */
openRoute(
  'GET',
  '/sandbox/code/*',
  async ({ path }) =>
    new Answer('image/png', await toBuffer(path.slice('/sandbox/code/'.length), { width: 300 })),
)
