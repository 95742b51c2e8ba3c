/*
 * Runs the app's offline queues against a real sandbox server and compares what the server holds
 * afterwards. Each test starts a phone, which loads fresh modules, replaces the platform, signs in
 * and hands back the queue together with the server's own world. Jobs are queued first, then the
 * switches disturb chosen requests, and repeated runs have to bring the queue to empty without
 * filing anything twice. Photos go through one shared map that stands for the disk and is emptied
 * before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { loadSettings } from '../keys'
import { password } from '../world/people'
import type { Fieldwork } from '../world/fieldwork'

// The app's own client, uploads and queue against the sandbox over HTTP; only the phone's disk is a map.
loadSettings()

const disk = new Map<string, Blob>()

async function startPhone(account: string) {
  // Later imports give new module instances, so server, world, settings and queues do not carry
  // over from one test to the next.
  vi.resetModules()
  const server = await import('../server/http')
  // Imported for their side effect of registering routes; nothing is taken from them.
  await Promise.all([import('./accounts'), import('./inspections'), import('./supervisions')])
  const { fieldworkOf } = await import('../world/fieldwork')
  const { setSwitches } = await import('../server/switches')
  const { settings } = await import('../../src/settings')
  // Port 0 lets the system pick a free one, so the address is known only after the server has
  // started, and has to be set before the client sends anything.
  settings.server = `http://localhost:${await server.startServer(0)}`
  // doMock is not hoisted and affects later imports alone. The app modules must therefore be
  // imported below these calls, or they would get the real platform.
  vi.doMock('@/platform/files', () => ({
    readFile: async (name: string) => disk.get(name),
    listFiles: async () => [],
    writeTextFile: async () => undefined,
    removeAnyFile: async () => undefined,
  }))
  vi.doMock('@/platform/secrets', () => ({ writeSecret: async () => undefined }))
  vi.doMock('@/platform/ui', () => ({
    toast: () => undefined,
    busy: (_: string, work: () => unknown) => work(),
  }))
  vi.doMock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
  const storage = await import('@/common/storage')
  const { reqToken } = await import('@/common/session')
  const person = server.world.people.find(each => each.account === account)!
  // Signing in is checked here so that a failure shows at once and not as a queue that never
  // empties.
  expect((await reqToken({ account, password })).success).toBe(true)
  storage.setOwner(person.id)
  await storage.write('personInfo', { id: person.id, name: person.name, roles: [] })
  const queue = await import('@/common/locationSaveHelper/queue')
  // Loaded for its effects, after the mocks and the sign-in.
  await import('@/app/queues')
  return { queue, person, world: fieldworkOf(server.world) as Fieldwork, setSwitches }
}

const photo = (name: string, picture_group = '0') => {
  // The name serves as content, which makes each photo different and never empty; the server
  // refuses empty files.
  disk.set(name, new Blob([name], { type: 'image/jpeg' }))
  return { type: 0 as const, filePath: name, personName: '周明远', time: '2026-12-22 08:00', picture_group }
}

beforeEach(() => {
  disk.clear()
  // Reads find nothing and writes vanish, so nothing stays behind between tests.
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined })
})

it('carries a day through its three stages, although answers get lost and requests arrive twice', async () => {
  const { queue, person, world, setSwitches } = await startPhone('director')
  // This is the server's own object and not a copy, so the expectations below see its state change
  // without another request.
  const day = world.days.find(each => each.directorId === person.id && each.state === 'NOT_STARTED')!
  // All three stages are queued before the first run, so the queue itself has to keep them in
  // order. Each brings one photo for either picture group.
  for (const tabCurrentIndex of [0, 1, 2] as const)
    await queue.enqueue('stage', {
      id: day.id,
      planId: day.id,
      directorId: person.id,
      coordinate: '112.1,28.2',
      tabCurrentIndex,
      info: {},
      imageList: [photo(`${tabCurrentIndex}a`), photo(`${tabCurrentIndex}b`, '1')],
    })
  // The start and the completion each lose one answer, while the finish arrives twice.
  setSwitches({
    loseAnswer: ['_start', '_complete'].map(path => ({ path, times: 1 })),
    twice: { path: '_finish' },
  })
  await queue.runQueue('stage')
  // The start took effect although its answer was lost. The stage routes refuse a day that is past
  // the expected state, so simply sending the start again would get a 400; the queue has to cope
  // with that.
  expect(day.state).toBe('WORKING')
  await queue.runQueue('stage')
  await queue.runQueue('stage')
  expect(day.state).toBe('COMPLETED')
  expect(queue.waiting('stage')).toEqual([])
  // Two lists for each of the three stages. One id in each shows that a repeat added nothing, and
  // six different ids show that no photo landed in two lists.
  const lists = ['ticket', 'pcm', 'gwh', 'sm', 'gwr', 'acm'].map(
    name => day[`${name}AttachmentIds`] as string[],
  )
  expect(lists.map(ids => ids.length)).toEqual([1, 1, 1, 1, 1, 1])
  expect(new Set(lists.flat()).size).toBe(6)
})

it('files inspections and supervisions once, although every answer gets lost', async () => {
  const { queue, person, world, setSwitches } = await startPhone('leader')
  const assigned = world.inspections.find(each => each.inspectors[0]!.personId === person.id)!
  const before = world.inspections.length
  const finding = { regulationId: 'R1', violators: [{ personId: 'P1', fines: 200 }] }
  // The first job fills in an inspection that was already assigned; the second has no id and must
  // create one. That is why the count below grows by exactly one.
  for (const [sourceIndex, inspectionDataId] of [
    [0, assigned.id],
    [1, undefined],
  ] as const)
    await queue.enqueue('inspection', {
      sourceIndex,
      inspectionDataId,
      planId: assigned.planId,
      signInTime: '2026-12-22 09:00:00',
      inspectors: [{ personId: person.id }],
      info: {},
      problems: [],
      violations: [{ ...finding, imageList: [photo(`v${sourceIndex}`)] }],
      imageList: [photo(`i${sourceIndex}`)],
    })
  const record = world.records[0]!
  // A copy, so that the server's record changes only through what the queue sends.
  const visit = {
    ...record,
    supervisionDate: '2026-12-22 00:00:00',
    beginTime: '2026-12-22 09:00:00',
    endTime: '2026-12-22 11:00:00',
    info: {},
    imageList: [photo('s')],
    violationList: [{ ...finding, imageList: [photo('sv')] }],
  }
  await queue.enqueue('supervision', visit as never)

  setSwitches({ loseAnswer: ['_commit', 'pla/inspections', 'submitSup'].map(path => ({ path, times: 1 })) })
  // Further runs give the queues room to repeat what lost its answer, with both working at the
  // same time.
  for (let run = 0; run < 3; run++)
    await Promise.all([queue.runQueue('inspection'), queue.runQueue('supervision')])
  expect([...queue.waiting('inspection'), ...queue.waiting('supervision')]).toEqual([])
  expect(assigned.state).toBe('COMPLETED')
  expect(world.inspections).toHaveLength(before + 1)
  expect(record).toMatchObject({ state: 1, violationList: [{ regulationId: 'R1' }] })

  // A filed record that was changed without a network is no new one.
  await queue.enqueue('supervision', { ...visit, other: '已整改', wasFiled: true } as never)
  await queue.runQueue('supervision')
  expect(queue.waiting('supervision')).toEqual([])
  // The change has to reach the same record, with its one violation still there and not doubled.
  expect(record).toMatchObject({ other: '已整改', violationList: [{ regulationId: 'R1' }] })
  expect(record.violationList).toHaveLength(1)
})
