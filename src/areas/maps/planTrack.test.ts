/*
 * Checks how rangesOf orders people, merges their points by time, and treats unusable places and
 * missing lists.
 */
import { expect, it } from 'vitest'
import { rangesOf, type TrackPoint } from './planTrack'

/**
 * The minute is not padded, so use two digits: the times are compared as text.
 */
const point = (userName: string, type: number | string, minute: number): TrackPoint => ({
  longitude: 112,
  latitude: 28,
  userName,
  type,
  createTime: `2026-12-23 08:${minute}:00`,
})

it('puts the director first, with each stage once, and all points in the order of time', () => {
  const member = { name: '林小川', planGisViews: [point('林小川', '0', 11), point('林小川', '0', 15)] }
  const own = [
    ['0', 10],
    ['1', 12],
    [1, 13],
    ['0', 14],
  ] as const
  // The stage at minute 13 repeats the one at 12, as a number instead of text, and is expected to
  // go; the two points of type 0 both stay.
  const director = {
    name: '周明远',
    planGisViews: own.map(([type, minute]) => point('周明远', type, minute)),
  }
  const ranges = rangesOf([member, director], '周明远')
  expect(ranges.map(({ name }) => name)).toEqual(['全部', '周明远', '林小川'])
  expect(ranges.map(({ points }) => points.map(({ createTime }) => createTime.slice(14, 16)))).toEqual([
    ['10', '11', '12', '14', '15'],
    ['10', '12', '14'],
    ['11', '15'],
  ])
  const lost = [{ ...point('陈立', '0', 16), longitude: 0, latitude: '0' }, { createTime: '' } as TrackPoint]
  expect(rangesOf([{ name: '陈立', planGisViews: lost }], '周明远')[0]!.points).toEqual([])
  // The director has a range even when no track of his was handed in, hence three.
  expect(rangesOf([{ name: '陈立' }], '周明远').map(({ points }) => points.length)).toEqual([0, 0, 0])
})
