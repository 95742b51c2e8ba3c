/*
 * Checks the fence rules and the scaling of its picture on small made-up coordinates. The HTTP
 * service is replaced: what is posted lands in `sent`, and whatever stands in `stored` is the
 * reply to a get. The first test feeds one into the other, so saving and reading are checked as a
 * round trip. The remaining tests call functions that return new values and share no state.
 */
import { expect, it, vi } from 'vitest'
import type { Fence } from './fence'

const sent: unknown[] = []
let stored: unknown
vi.mock('@/common/httpServiceZQ', async () => {
  const { done } = await import('@/common/result')
  return {
    withQuery: (path: string) => path,
    // `stored` is read when the call comes, so a test can set the reply long after ./fence was
    // imported.
    get: async () => done(stored),
    post: async (_: string, body: unknown) => done(sent.push(body)),
  }
})
const { getFences, lacksBall, saveFences, squareAround, withBall, withFence, withoutLast, workArea } =
  await import('./fence')
const { fitOf } = await import('./picture')

const place = (at: number) => ({ lat: 28 + at / 1000, lng: 112 + at / 1000 })
/**
 * Counting starts at 1, so places(3) ends at 28.003 and a mark at 4 or 5 carries on the row.
 */
const places = (count: number) => Array.from({ length: count }, (_, at) => place(at + 1))
const ball = (txt: '布' | '前', at = 9) => ({ ...place(at), txt })
const area = (points: number, marks: Fence['ball'] = []): Fence => ({
  type: workArea,
  points: places(points),
  ball: marks,
})

it('a saved work area comes back with its control ball, whatever order the server keeps', async () => {
  await saveFences('P', [
    area(3, [ball('布', 4), ball('前', 5)]),
    { type: '2020003', points: places(5), ball: [] },
  ])
  // Only the first body is taken: another test that saves has to empty `sent` or look further
  // along.
  const [body] = sent as { fences: { railList: object[] }[] }[]
  expect(body!.fences[0]!.railList[3]).toEqual({
    fenceLatitude: 28.004,
    fenceLongitude: 112.004,
    fenceOrderNo: 4,
  })
  // Reversed lists force the reading side to sort by `fenceOrderNo`. Without that the first two
  // corners would be split off as the ball.
  stored = { fences: body!.fences.map(fence => ({ ...fence, railList: fence.railList.toReversed() })) }
  const read = await getFences('P')
  expect(
    read.success && read.data.map(fence => [fence.points.length, fence.ball.map(mark => mark.txt)]),
  ).toEqual([
    [3, ['布', '前']],
    [5, []],
  ])
  expect(read.success && read.data[0]!.points[0]).toMatchObject(place(1))
})

// A work area needs five marks, ball included, and other regions three points. So 4 and 2 return
// the very same array, 6 replaces the work area, and 3 adds a second region.
it('a region keeps its earlier fence until the new one is complete', () => {
  const before = [area(3, [ball('布'), ball('前')])]
  expect(withFence(before, area(4))).toBe(before)
  expect(withFence(before, { type: '2020003', points: places(2), ball: [] })).toBe(before)
  expect(withFence(before, area(6))[0]!.points).toHaveLength(6)
  expect(withFence(before, { type: '2020003', points: places(3), ball: [] })).toHaveLength(2)
})

it('five points without a ball are not sent: two of them would be taken for it', () => {
  expect([area(5), area(4, [ball('布')]), area(4), area(3, [ball('布'), ball('前')])].map(lacksBall)).toEqual(
    [true, true, false, false],
  )
})

// The first mark gives [前1], the second [布2, 前1], and the third drops 布2 before it goes to the
// front.
it('the ball stands before what it faces, and each mark is there once', () => {
  const marks = [ball('前', 1), ball('布', 2), ball('布', 3)].reduce(withBall, [] as Fence['ball'])
  expect(marks).toEqual([ball('布', 3), ball('前', 1)])
})

it('takes marks back in the order of the work', () => {
  let fence = area(3, [ball('布'), ball('前')])
  let kind: 'point' | 'ball' = 'ball'
  const left: string[] = []
  while (fence.points.length || fence.ball.length) {
    // '布' stays the last ball mark throughout. Once it is gone, the first one left is taken, and
    // when no ball is left the kind turns to 'point'.
    const next = withoutLast(fence, kind, '布')
    fence = { ...fence, ...next }
    kind = next.kind
    left.push(`${fence.points.length}${fence.ball.map(mark => mark.txt).join('')}`)
  }
  expect(left).toEqual(['3前', '3', '2', '1', '0'])
})

// A step of latitude is about 11.1 m, so 7 are needed. At 26° north a step of longitude is only
// about 10 m: 7 give 70 m, so it takes 8.
it('the square around a helmet reaches 75 m, in steps of a ten-thousandth degree', () => {
  const [southWest, , northEast] = squareAround({ lat: 26, lng: 112 }).points
  const reach = [26 - southWest!.lat, 112 - southWest!.lng, northEast!.lat - 26, northEast!.lng - 112]
  // Rounding to whole steps removes the floating-point remainder of the subtractions.
  expect(reach.map(each => Math.round(each * 10_000))).toEqual([7, 8, 7, 8])
})

// The sides are 0.001 and 0.002 degrees, so the scale is 295 / 0.002 = 147500. Two equal places
// have no extent and get scale 1 instead of a division by zero.
it('the longer side of a picture takes 295 units; a single place stands in the middle', () => {
  const fit = fitOf([place(0), { lat: 28.001, lng: 112.002 }])
  expect([fit.lat, fit.lng, fit.scale * 0.002].map(each => Number(each.toFixed(4)))).toEqual([
    28.0005, 112.001, 295,
  ])
  expect(fitOf([place(0), place(0)])).toEqual({ ...place(0), scale: 1 })
})
