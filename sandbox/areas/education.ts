/*
 * Serves a small study service from fixed lessons and dictionaries written out below, with study
 * records kept in the world. A client reads the dictionaries to build its choices, lists lessons
 * by type, label and text, then streams the generated film in ranges. It files a record, updates
 * the progress in it, and reads it back through the paged list. That list joins record and lesson
 * by resourcesCode, so the two sides have to keep using the same codes.
 */
import { Answer } from '../server/http'
import { openRoute, route, type Call, type Json } from '../server/routes'
import { entries } from '../world/dictionaries'

const done = (data?: unknown) => ({ code: 0, msg: '操作成功', data })
const refused = (msg: string) => ({ code: 1, msg })

// --- types, their professions and labels ---------------------------------------------------------------------------

const types = entries('A1 人身事故;A2 设备事故;A3 违章案例')
const professions = entries('P1 配电 A1;P2 输电 A1;P3 变电 A2;P4 基建 A3')
const labels = entries('L1 触电 A1;L2 高处坠落 A1;L3 误操作 A2;L4 火灾 A2;L5 无票作业 A3;L6 未戴安全帽 A3')
const entry = ({ value, name, parentName }: (typeof types)[number]) => ({
  codeId: value,
  codeType: parentName ?? undefined,
  name,
})
route('POST', '/vexa-study/warningFileEducate/getDict', ({ body }) => {
  const parents = String(body.pid).split(',')
  // Both 2 and '2' find their list because the key is turned into a string. Any other level leaves
  // this undefined, and the next line then returns all the types without looking at pid.
  const below = ({ '2': professions, '3': labels } as Record<string, typeof types>)[String(body.level)]
  return done((below?.filter(each => parents.includes(each.parentName ?? '')) ?? types).map(entry))
})

// --- lessons -------------------------------------------------------------------------------------------------------

const lessons = `A1|P1|L1|未验电装设接地线触电事故|作业中|云溪供电公司|1
A1|P2|L2,L1|杆塔作业失去保护高处坠落|作业中|青岚供电公司|2
A1|P1|L1|低压带电作业未戴绝缘手套|作业前||
A2|P3|L3|走错间隔带负荷拉刀闸|作业中|临江供电公司|
A3|P4|L5,L6|无票作业典型违章|作业前|南屏供电公司|`
  .split('\n')
  .map((line, at): Json => {
    // A row's empty last columns come out as empty strings. The third row has no displayType,
    // Number('') is 0, and the || below turns that into undefined.
    const [fileType, profession, lables, fileName, workStage, contributor, displayType] = line.split('|')
    return {
      id: `V${at}`,
      fileType,
      profession,
      lables,
      fileName,
      workStage,
      contributor,
      displayType: Number(displayType) || undefined,
      attName: `${fileName}.mp4`,
      fileResourcesCode: `RF${at}`,
      resourcesCode: `RS${at}`,
      outerNetUrl: `/sandbox/lesson/${at}`,
      publishDate: `2026-11-${10 + at} 09:00:00`,
      objectScope: '全体作业人员、工作负责人和安全管理人员。',
    }
  })

route('POST', '/vexa-study/warningFileEducate/getList', ({ body }) => {
  // A lesson must carry each wanted label, so 'L2,L1' passes for [L1] and for [L1, L2]. An empty
  // list or an empty text lets everything of the type through.
  const wanted = (body.lables ?? []) as string[]
  const text = String(body.inputText ?? '')
  return done(
    lessons.filter(
      ({ fileType, lables, fileName, workStage }) =>
        fileType === body.fileType &&
        wanted.every(label => String(lables).split(',').includes(label)) &&
        `${String(fileName)}${String(workStage)}`.includes(text),
    ),
  )
})

const seconds = 300
const rate = 4000
/** A player takes it for a film. */
function silence(): Buffer {
  // One channel with one byte per sample makes samples and bytes the same number: 300 × 4000 =
  // 1,200,000.
  const size = seconds * rate
  const head = Buffer.alloc(44)
  head.write('RIFF', 0)
  // The RIFF size leaves out its own first eight bytes: 44 + size − 8, which is 1,200,036 here.
  head.writeUInt32LE(36 + size, 4)
  head.write('WAVEfmt ', 8)
  head.writeUInt32LE(16, 16)
  head.writeUInt16LE(1, 20)
  head.writeUInt16LE(1, 22)
  head.writeUInt32LE(rate, 24)
  head.writeUInt32LE(rate, 28)
  head.writeUInt16LE(1, 32)
  head.writeUInt16LE(8, 34)
  head.write('data', 36)
  head.writeUInt32LE(size, 40)
  // Unsigned 8-bit samples rest at 128; zeros would hold the signal at its lowest extreme.
  return Buffer.concat([head, Buffer.alloc(size, 128)])
}
let film: Buffer | undefined
/** Browsers jump to a place only in what comes in ranges. */
openRoute('GET', '/sandbox/lesson/*', ({ headers }) => {
  // Built on the first request and shared from then on by all lesson paths; the number in the path
  // is not read.
  film ??= silence()
  // Without a matching range header the empty array lets both defaults apply, and the whole film
  // is sent.
  const [, from = '0', to = ''] = /bytes=(\d+)-(\d*)/.exec(headers.range ?? '') ?? []
  // The end of a range is inclusive, hence last + 1 below: 'bytes=1000-1999' sends 1000 bytes. An
  // open end such as 'bytes=1000-' gives Number('') = 0 and falls back to the final byte.
  const last = Math.min(Number(to) || film.length - 1, film.length - 1)
  return new Answer(
    'audio/wav',
    film.subarray(Number(from), last + 1),
    { 'accept-ranges': 'bytes', 'content-range': `bytes ${from}-${last}/${film.length}` },
    206,
  )
})

// --- who has studied what ------------------------------------------------------------------------------------------

const recordsOf = ({ world }: Call) => world.part('studyRecords', () => [] as Json[])

route('GET', '/quv-otp/extra/getPersonIdCard', ({ person }) => person.idNumber)
route('POST', '/vexa-study/stuClickRecord/addStuClickRecord', () => done())
route('POST', '/vexa-study/warningFileEducate/addRecord', call => {
  const records = recordsOf(call)
  // The length before insertion numbers the record, so ids run S0, S1 and stay distinct as long as
  // nothing is removed from the list. The id is spread last so that one in the body cannot replace
  // it.
  const id = `S${records.length}`
  records.unshift({ ...call.body, id })
  return done(id)
})
route('POST', '/vexa-study/warningFileEducate/updateRecord', call => {
  const { id, learningDuration, readProgressTime } = call.body
  const record = recordsOf(call).find(each => each.id === id)
  if (!record) return refused('学习记录不存在')
  Object.assign(record, { learningDuration, readProgressTime })
  return done()
})
route('POST', '/vexa-study/warningFileEducate/pageList', call => {
  const { count, page, learnerId } = call.body as { count: number; page: number; learnerId: string }
  const own = recordsOf(call).filter(record => record.learnerId === learnerId)
  // Pages count from 1: page 2 with count 10 takes the records at 10 to 19. The record's id must
  // follow the lesson's spread, since updateRecord looks it up. A progress of 75 out of 300 shows
  // as 25%.
  return done({
    results: own.slice((page - 1) * count, page * count).map(record => ({
      ...lessons.find(({ resourcesCode }) => resourcesCode === record.resourcesCode),
      id: record.id,
      learnerId,
      readProgressTime: record.readProgressTime,
      schedule: `${Math.round((Number(record.readProgressTime) / Number(record.totalDuration)) * 100)}%`,
    })),
  })
})
