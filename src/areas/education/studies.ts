import { get } from '@/common/httpServiceZQ'
import { sendingOnce } from '@/common/httpServiceZQ/repeats'
import { formatDate } from '@/common/public/dates'
import type { Study } from '@/common/records'
import { personInfo } from '@/common/session'
import { change, read } from '@/common/storage'
import { now, today } from '@/platform/clock'
import { onHide, usePage } from '@/platform/pages'
import { accepted, getStudyRecords, warningEducationApi, type Lesson, type StudyRecord } from './lessons'

/** Records that were made since the app started. */
const ids = new Map<string, string>()
const idOf = ({ key, id }: Study) => id ?? ids.get(key)

/** How far the records are that were watched since the app started. */
const latest = new Map<string, Study>()

function keep(study: Study): Promise<void> {
  const kept = { ...study, id: idOf(study) }
  if (kept.id) latest.set(kept.id, kept)
  return change('lessonStudies', all => [...all.filter(({ key }) => key !== study.key), kept]).catch(
    () => undefined,
  )
}

/** Where a record ended. A list may still show how far it was before it was watched last. */
function endOf({ id, readProgressTime }: StudyRecord): Pick<Study, 'learningDuration' | 'readProgressTime'> {
  const listed = Math.floor(Number(readProgressTime) || 0)
  const known = latest.get(id) ?? read('lessonStudies').findLast(study => study.id === id)
  return known && known.readProgressTime >= listed
    ? known
    : { learningDuration: listed, readProgressTime: listed }
}

/** A record of this lesson that nobody has watched yet is as good as a new one. Nothing when it can't be told. */
async function findUnwatched(record: Record<string, unknown>): Promise<{ id?: string } | undefined> {
  const listed = await getStudyRecords({ page: 1, size: 10, offset: 0 }, false)
  if (!listed.success) return undefined
  const found = listed.data.rows.find(
    row => row.resourcesCode === record.resourcesCode && !row.readProgressTime,
  )
  return { id: found?.id }
}

async function makeRecord({ record = {}, isAsked }: Study): Promise<string | undefined> {
  if (isAsked) {
    const earlier = await findUnwatched(record)
    if (!earlier || earlier.id) return earlier?.id
  }
  const isThere = async () => !!(await findUnwatched(record))?.id
  const reply = await sendingOnce(isThere, () => accepted(warningEducationApi.addRecord(record)))
  if (reply.success) return reply.data
  return reply.why === 'unanswered' ? (await findUnwatched(record))?.id : undefined
}

async function sendStudy(study: Study): Promise<void> {
  const { key, learningDuration, readProgressTime } = study
  let id = idOf(study)
  if (!id) {
    await change('lessonStudies', all =>
      all.map(each => (each.key === key ? { ...each, isAsked: true } : each)),
    )
    id = await makeRecord(study)
    if (!id) return
    ids.set(key, id)
  }
  if (learningDuration || readProgressTime) {
    const reply = await accepted(warningEducationApi.updateRecord({ id, learningDuration, readProgressTime }))
    if (!reply.success) return
  }
  // Somebody may have watched on meanwhile.
  const isSame = (each: Study) => each.key === key && each.learningDuration === learningDuration
  await change('lessonStudies', all =>
    all.filter(each => !isSame(each)).map(each => ({ ...each, id: idOf(each) })),
  )
}

let sending: Promise<unknown> = Promise.resolve()
/** Tells the service what was watched, one after the other: a record is made once, and what follows waits for its id. */
export function sendStudies(): Promise<unknown> {
  sending = sending
    .then(async () => {
      for (const study of read('lessonStudies')) await sendStudy(study)
    })
    .catch(() => undefined)
  return sending
}

/** Counts what is watched of one lesson, and goes on where a record of it ended. */
export function useStudy(lesson: Lesson | StudyRecord) {
  const page = usePage()
  const isRecord = 'learnerId' in lesson && !!lesson.learnerId
  const { learningDuration, readProgressTime } = isRecord
    ? endOf(lesson as StudyRecord)
    : { learningDuration: 0, readProgressTime: 0 }
  const study: Study = {
    key: `${now()}`,
    id: isRecord ? lesson.id : undefined,
    learningDuration,
    readProgressTime,
  }
  let stop: (() => void) | undefined
  let told = learningDuration
  const isKnown = () => !!study.id || !!study.record

  function pause() {
    stop?.()
    stop = undefined
  }
  onHide(async () => {
    pause()
    if (!isKnown() || told === study.learningDuration) return
    told = study.learningDuration
    await keep(study)
    void sendStudies()
  })

  return {
    study,
    /** The film is there: a lesson that was not begun before gets its record, once. */
    async open(totalDuration: number) {
      if (isKnown()) return
      const { attName, fileName, fileResourcesCode, resourcesCode } = lesson
      const { id, name, baseCharacter, unitId, unitName } = personInfo() ?? {}
      study.record = {
        attName,
        fileName,
        fileResourcesCode,
        learningCarrier: '02',
        learningDuration: 0,
        learningTime: formatDate(today(), 'yyyy-MM-dd HH:mm:ss'),
        readProgressTime: 0,
        resourcesCode,
        totalDuration: Math.floor(totalDuration),
        learnerId: id,
        createUserId: id,
        createUserName: name,
        name,
        workNature: baseCharacter,
        createUnitId: unitId,
        createUnitName: unitName,
        learnerUnitId: unitId,
        learnerUnit: unitName,
      }
      const card = await get('/quv-otp/extra/getPersonIdCard', {}, { quiet: true })
      if (card.success) study.record.idCard = card.data
      await keep(study)
      void sendStudies()
    },
    play() {
      stop ??= page.every(1000, () => {
        study.learningDuration++
        // The system may end the app at any moment.
        if (isKnown() && study.learningDuration % 5 === 0) void keep(study)
      })
    },
    pause,
  }
}
