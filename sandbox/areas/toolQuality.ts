import { openRoute, type Json } from '../server/routes'
import { knownBy } from '../server/toolServer'
import type { World } from '../world'
import { stockOf } from '../world/toolStock'

interface Complaint extends Json {
  applianceId: string
  url: string
}
const complaintsOf = (world: World): Complaint[] => world.part('toolComplaints', () => [])
/** Photos by the address that their host gave them. */
const photosOf = (world: World) => world.part('toolPhotos', () => [] as { url: string; text: string }[])

// Stands for a host of its own, which may refuse a single photo.
openRoute('POST', '/into/api/quality/feedback/uploadImg', ({ world, raw, headers }) => {
  // Nobody of ours has to tell it a token.
  if (!raw?.length || headers.authorization) return { code: 500 }
  const start = raw.indexOf('\r\n\r\n') + 4
  const photos = photosOf(world)
  const url = `http://photos.example/${photos.length + 1}.jpg`
  photos.push({ url, text: raw.subarray(start, raw.lastIndexOf('\r\n--')).toString('base64') })
  return { code: '200', object: url }
})
openRoute('GET', '/into/api/quality/feedback/list', ({ world }) => ({
  data: complaintsOf(world).map(({ url, ...complaint }) => ({
    ...complaint,
    urlList: photosOf(world)
      .filter(photo => url.split(',').includes(photo.url))
      .map(({ text }) => text),
  })),
}))
openRoute('GET', '/into/api/quality/feedback/count', ({ world }) => complaintsOf(world).length)
openRoute('POST', '/into/api/quality/feedback/addDataList', call => {
  const { applianceId, reason, describe, feedBackBy, url } = call.body
  const isRight =
    stockOf(call.world).tools.some(({ id }) => id === applianceId) &&
    reason &&
    describe &&
    /^(\S+?,)+$/.test(String(url)) &&
    knownBy(call, String(feedBackBy))
  if (!isRight) return { code: 500 }
  complaintsOf(call.world).unshift({
    applianceId: String(applianceId),
    url: String(url),
    ...{ reason, describe, feedBackTime: call.now },
  })
  return { code: 200 }
})
