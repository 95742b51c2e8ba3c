/*
 * Pins down the rules of a day in the field: which day is shown, when it is over, which photos a
 * stage needs, and what keeps it from being sent. Most cases start from a plain day, a set of
 * photos and a place that passes, and change one thing. For stageChecks they look at the first
 * check that applies, since that is the one told.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mediaTypes, type MediaItem } from '@/common/media'
import type { DailyPlan } from '@/common/records'
import { isOver, stagesDone } from '@/common/stages'
import { write } from '@/common/storage'
import { groupsOf, pickDay, stageChecks, storedItems } from './flow'

vi.mock('@/platform/files', () => ({ writeTextFile: async () => undefined }))

/**
 * Neither a renewal nor one of the kinds of work that groupsOf and needOf treat apart, so an
 * exception applies only where a test asks for it.
 */
const plan = (more: Partial<DailyPlan> = {}): DailyPlan => ({
  id: 'd',
  directorId: 'a',
  directorName: '甲',
  state: 'NOT_STARTED',
  workCharacter: '01' as never,
  ...more,
})
/**
 * One photo for each character, which is its group: '001' gives two photos of group 0 and one of
 * group 1.
 */
const photos = (text: string) =>
  text.split('').map((group): MediaItem => ({ type: mediaTypes.photo, picture_group: group, personId: 'a' }))
const here = { location: '东线 23 号杆', longitude: 112, latitude: 28 }

// The ten-minute rule is measured against this clock: a start at 09:00 is 9 minutes ago and still
// bars the end, one at 08:59 is exactly 10 and does not.
beforeEach(() => vi.useFakeTimers({ now: new Date('2026-12-22T09:09:00') }))
afterEach(() => vi.useRealTimers())

it('shows the day that was asked for, rather one that was not cancelled', () => {
  const days = [
    { id: '1', period: '20261222', state: 'REVOKED' },
    { id: '2', period: '20261222', state: 'WORKING' },
    { id: '3', period: '20261223', state: 'REVOKED' },
  ] as DailyPlan[]
  // The 22nd has a cancelled day and a working one, so the working one wins. The 23rd has only a
  // cancelled one, which is still shown. The new year has none, so the last of the list stands in.
  expect(['2026-12-22', '2026-12-23', '2027-01-01'].map(date => pickDay(days, date)?.id)).toEqual([
    '2',
    '3',
    '3',
  ])
})

it('lets a day that was begun end on the next one, and none begin', () => {
  const over = (state: DailyPlan['state'], date: string) => isOver(plan({ period: '20261222', state }), date)
  expect(over('NOT_STARTED', '2026-12-22')).toBe(false)
  expect(over('NOT_STARTED', '2026-12-23')).toBe(true)
  expect(over('WORKING', '2026-12-23')).toBe(false)
  expect(over('COMPLETED', '2026-12-23')).toBe(true)
  expect(over('WORKING', '2026-12-24')).toBe(true)
})

it('knows how far a suspended day had come', () => {
  expect(stagesDone(plan({ state: 'FINISHED' }))).toBe(2)
  // The state SUSPEND doesn't say which stage was reached, so the photo lists have to tell it.
  expect(stagesDone(plan({ state: 'SUSPEND', pcmAttachmentIds: ['x'] }))).toBe(1)
  expect(stagesDone(plan({ state: 'SUSPEND', smAttachmentIds: ['x'], pcmAttachmentIds: ['x'] }))).toBe(2)
})

it('asks for the photos that the kind of work has', () => {
  const groups = (more: Partial<DailyPlan>, index: 0 | 1 | 2) =>
    groupsOf(plan(more), index)
      .map(group => group.group)
      .join('')
  // Group 2 comes with a renewal only. Work '02' has no group 0 in the first stage, and work '05'
  // no group 1 in the second.
  expect(groups({}, 0)).toBe('01')
  expect(groups({ workCharacter: '02' as never, projectType: '01' as never }, 0)).toBe('12')
  expect(groups({ workCharacter: '05' as never }, 1)).toBe('0')
})

it.each([
  ['one ticket photo', {}, 0, '01', '票卡单图片至少提交两张'],
  ['two tickets, no briefing', {}, 0, '00', '班前会及安全交底图片不能为空'],
  ['a repair with one ticket photo', { workCharacter: '05' }, 0, '0', ''],
  ['a patrol without tickets', { workCharacter: '02' }, 0, '1', ''],
  ['a renewal without site photos', { projectType: '01' }, 0, '001', '技改大修现场图片不能为空'],
  ['later photos of a started day', { state: 'WORKING' }, 0, '0', ''],
  ['the work stage without photos', { state: 'WORKING' }, 1, '', ''],
  [
    'an end without ticket photo',
    { state: 'FINISHED' },
    2,
    '0',
    '请上传“票卡单”每日终结（收工）时间的照片！',
  ],
  [
    'an end 9 minutes after the start',
    { state: 'FINISHED', startTime: '2026-12-22 09:00:00' },
    2,
    '1',
    '开工之后10分钟内不允许收工',
  ],
  ['an end after 10 minutes', { state: 'FINISHED', startTime: '2026-12-22 08:59:00' }, 2, '1', ''],
  [
    'an early end of small repairs',
    { state: 'FINISHED', startTime: '2026-12-22 09:00:00', workCharacter: '03' },
    2,
    '1',
    '',
  ],
] as const)('checks %s', (_, more, index, items, told) => {
  const checks = stageChecks({
    plan: plan(more as unknown as Partial<DailyPlan>),
    index,
    items: photos(items),
    site: here,
    offline: false,
    upload: false,
  })
  // An empty text stands for a stage that may be sent. A started day passes with a single photo,
  // because the needs of a stage that is already done are not checked again.
  expect(checks.find(check => check.when)?.toast ?? '').toBe(told)
})

it('counts the ten minutes from when a start was made, not from when it came to the server', async () => {
  const day = plan({ state: 'FINISHED', startTime: '2026-12-22 09:05:00' })
  const ending = {
    plan: day,
    index: 2 as const,
    items: photos('1'),
    site: here,
    offline: false,
    upload: false,
  }
  const problem = () => stageChecks(ending).find(check => check.when)?.toast
  expect(problem()).toBe('开工之后10分钟内不允许收工')
  const param = { id: day.id, tabCurrentIndex: 0, savedAt: '2026-12-22 08:00:00' }
  const sent = { queueId: 'q', dataType: 0 as const, success: true, successText: '', operateTime: '', param }
  await write('lineOff_uploadHistory', [sent])
  // The server's 09:05 is only 4 minutes ago, but the start kept in the history was made at 08:00,
  // 69 minutes ago, and that one counts.
  expect(problem()).toBeUndefined()
})

it('sends from the province only, and without a network also from nowhere', () => {
  // The second stage of a day that was not started needs no photos, so only the checks of the
  // place can speak here.
  const first = (site: object, offline: boolean, upload = false) =>
    stageChecks({
      plan: plan(),
      index: 1,
      items: [],
      site: { location: '某地', ...site },
      offline,
      upload,
    }).find(check => check.when)?.toast
  expect(first({ longitude: 100, latitude: 40 }, false)).toContain('某地不合规')
  expect(first({}, false)).toContain('当前定位信息为空')
  expect(first({}, true)).toBeUndefined()
  const unnamed = { ...here, location: '' }
  expect(first(unnamed, false)).toContain('当前定位信息为空')
  // Coordinates without a name are too little to submit a stage, but enough when only photos are
  // uploaded.
  expect(first(unnamed, false, true)).toBeUndefined()
})

it("keeps everybody's stored files apart, and shows each once", () => {
  const day = plan({ state: 'WORKING', smAttachmentIds: ['1'], gwhAttachmentIds: ['2'] })
  const workers = [
    { personId: 'a', personName: '甲', gwhAttachmentIds: ['2'], attachmentIds: ['4'] },
    { personId: 'b', personName: '乙', attachmentIds: ['3'] },
  ]
  // File 2 is in the day's list and in the director's own record as a member; it stays once, where
  // the day's list put it.
  expect(storedItems(day, workers, 1).map(item => [item.fileId, item.personId, item.picture_group])).toEqual([
    ['2', 'a', '0'],
    ['1', 'a', '1'],
    ['4', 'a', '1'],
    ['3', 'b', '1'],
  ])
})
