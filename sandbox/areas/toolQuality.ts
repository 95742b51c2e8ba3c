/*
 * Takes complaints about tools over two separate sets of routes, each with its own list in the
 * world. Under /into, uploadImg stores a photo and answers with its address, addDataList takes a
 * complaint that names such addresses, and list swaps them back for the pictures. On the
 * tool-management service the photo travels inside the complaint as a data URL. Both lists have
 * the newest complaint first.
 */
import { openRoute, type Json } from '../server/routes'
import { knownBy } from '../server/toolServer'
import { moment, no, paged, toolOf, wmq } from '../server/toolService'
import type { World } from '../world'
import { stockOf, toolRecord, toolsIn } from '../world/toolStock'

/**
 * url is a run of photo addresses, each ended by a comma.
 */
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
  // The picture begins after the blank line that ends the part's headers, 4 being the length of
  // that break, and runs to the line break before the closing boundary. This fits a body with a
  // single part.
  const start = raw.indexOf('\r\n\r\n') + 4
  const photos = photosOf(world)
  const url = `http://photos.example/${photos.length + 1}.jpg`
  photos.push({ url, text: raw.subarray(start, raw.lastIndexOf('\r\n--')).toString('base64') })
  return { code: '200', object: url }
})
// Pictures come in the order of upload, not in that of url, and an address without a stored photo
// yields nothing.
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

// --- the same on the tool-management service, where the photo is part of the complaint

interface QualityFeedback extends Json {
  applianceId: string
  feedbackTime: string
}
/**
 * The list starts with one complaint, dated three days before world.since, and needs at least four
 * tools in stock.
 */
const feedbackOf = (world: World): QualityFeedback[] =>
  world.part('qualityFeedback', () => [
    {
      applianceId: stockOf(world).tools[3]!.id,
      reason: '外观破损',
      describe: '手套掌心有裂纹',
      feedbackByName: '林小川',
      feedbackTime: moment(world.since - 3 * 86_400_000),
    },
  ])
wmq('GET', 'qualityFeedback/getPageQualityFeed', call => {
  const { startTime, endTime, page, pageSize, ...query } = call.query
  // What is left of the query filters tools, and a complaint shows if its tool is among them.
  const tools = toolsIn(call.world, query, call.now)
  const found = feedbackOf(call.world).filter(
    ({ applianceId, feedbackTime }) =>
      tools.some(({ id }) => id === applianceId) &&
      (!startTime || feedbackTime >= startTime) &&
      (!endTime || feedbackTime <= `${endTime} 24`),
  )
  const records = found.map(feedback => {
    const { categoryName, stationName, serialNum } = toolRecord(
      call.world,
      toolOf(call, feedback.applianceId),
      call.now,
    )
    return { categoryName, stationName, serialNum, ...feedback }
  })
  return paged(records, { page: page!, pageSize: pageSize! })
})
wmq('POST', 'qualityFeedback/addQualityFeed', call => {
  const { applianceId, reason, describe, url } = call.body
  if (url !== undefined && !/^data:image\/jpeg;base64,./.test(String(url))) no('图片格式有误')
  // toolOf refuses an unknown tool while the argument is being built, before the list changes.
  feedbackOf(call.world).unshift({
    applianceId: toolOf(call, applianceId).id,
    ...{ reason, describe, url },
    feedbackByName: call.person.name,
    feedbackTime: moment(call.now),
  })
})
