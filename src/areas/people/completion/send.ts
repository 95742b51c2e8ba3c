/*
 * Sends a completion form as up to four separate requests and keeps `stored` level with what the
 * server has taken. sendCompletion first clears up doubts from an earlier try, then uploads the
 * files, builds the due tasks and sends them together. A task that succeeds updates `stored` or
 * empties its part of the form, so building the tasks a second time yields exactly what is still
 * missing. Both arguments are changed in place, and the next try must get the same objects.
 */
import { codeText, type CodeLike } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { done, failed, refusalIn, together, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { isSame } from '@/composables/changes'
import { actionSheet, holdToasts } from '@/platform/ui'
import { uploadHead } from '../headPhoto'
import { getList, getOne, getPerson, isMain, partOf, type Person, type Row } from '../person'
import {
  examRecord,
  isBlockChanged,
  isDue,
  newExam,
  newInsurance,
  personUpdate,
  projectOf,
  storedBlock,
  type Block,
  type Completion,
  type Credential,
  type Project,
} from './record'

/** What the server has. Whatever arrives becomes part of it, so that another try sends only the rest. */
export interface Stored {
  person: Person
  block: Block
  project: Project
  credentials: Row[]
  /** Something was sent without an answer. */
  isUnanswered?: boolean
}

/**
 * An update travels as a POST whose query carries `_method=put`.
 */
const put = (part: string, personId: string, body: object) =>
  post(withQuery(part, { personId, _method: 'put' }), { ...body })

/** What the person's record holds by now as it stands in the form has arrived. */
async function settlePerson(form: Completion, stored: Stored): Promise<void> {
  const { id } = stored.person
  const reply = await getPerson(id)
  if (!reply.success) return
  const person = reply.data
  // Both blocks are turned into an update of the same fetched person, so only differences between
  // the blocks count. Equal texts mean that the form's block has arrived.
  const sentOf = (block: Block) => JSON.stringify(personUpdate(block, person))
  if (sentOf(form.block) === sentOf(storedBlock(person)))
    Object.assign(stored, { person, block: { ...form.block } })
  // The photo in the form is the one the server now shows, so it need not be sent again.
  if (person.photoId && form.photos[0]?.fileId === person.photoId) {
    stored.person = { ...stored.person, photoId: person.photoId }
    form.photos = []
  }
  if (!isDue.project(form, stored.project)) return
  const records = await getOne(partOf('_project_info'))(id)
  // Measured against the fresh record: if nothing is due any more, the project update has arrived.
  if (records.success && !isDue.project(form, projectOf(records.data[0])))
    stored.project = projectOf(records.data[0])
}

// --- papers: an exam, an insurance, credentials ---------------------------------------------------------------------------

const idsOf = (photos: MediaItem[]) => photos.flatMap(({ fileId }) => fileId ?? [])

/**
 * The sent rows serve twice, as request bodies and for comparison with the server's papers. A
 * change to their fields also changes what counts as already filed.
 */
const sentExam = ({ exam }: Completion, personId: string): Row =>
  examRecord(exam, personId, idsOf(exam.photos))
const sentInsurance = (
  { insurance: { photos, amount, ...insurance } }: Completion,
  personId: string,
): Row => ({
  ...insurance,
  amount: Number(amount),
  attachmentIds: idsOf(photos),
  personId,
})
const sentCredential = ({ photos, ...credential }: Credential, personId: string): Row => ({
  ...credential,
  attachmentId: photos[0]?.fileId,
  personId,
})

/**
 * The filter drops the empty string that splitting an empty text gives; otherwise two papers
 * without files would seem to share one.
 */
const filesOf = ({ attachmentId, attachmentIds }: Row) =>
  codeText((attachmentIds ?? attachmentId) as CodeLike)
    .split(',')
    .filter(Boolean)
/** Servers join them in several ways. */
const specialitiesOf = ({ speciality, specialities }: Row) =>
  codeText((specialities ?? speciality) as CodeLike)
    .split(/[|,;]/)
    .sort()
const typed = ['type', 'name', 'code', 'obtainAddress', 'score', 'amount']
const dates = ['takeDate', 'obtainDate', 'validityDate']
/** The server may add the time to a day. */
const dayIn = (date: unknown) => codeText(date as CodeLike).slice(0, 10)
/**
 * Whether a filed paper says the same as the one here. A takeDate of "2026-12-01 00:00:00" equals
 * "2026-12-01", and the order of specialities or files does not matter. Files are compared as a
 * whole only where the server gives a list of them.
 */
const tells = (known: Row, sent: Row) =>
  typed.every(name => isSame(known[name], sent[name])) &&
  dates.every(name => dayIn(known[name]) === dayIn(sent[name])) &&
  isSame(specialitiesOf(known), specialitiesOf(sent)) &&
  (!known.attachmentIds || isSame(filesOf(known).sort(), filesOf(sent).sort()))

/** The papers that the server has. They are known by their files, and may have been corrected here since. */
async function getPapers(personId: string) {
  const lists = await together<Row[][]>(
    ...['exams', 'insurances', 'credentials'].map(list => getList(partOf(list))(personId)),
  )
  if (!lists.success) return lists
  // One shared file is enough to recognise a paper, whatever else was changed in it.
  const former = (sent: Row) =>
    lists.data.flat().filter(known => filesOf(known).some(file => filesOf(sent).includes(file)))
  return done({
    credentials: lists.data[2]!,
    // An exam filed with score 92 and then corrected to 95 is not isFiled but still wasFiled, and
    // that gap is what the user gets asked about.
    isFiled: (sent: Row) => former(sent).some(known => tells(known, sent)),
    wasFiled: (sent: Row) => former(sent).length > 0,
  })
}

/**
 * Papers that got no answer may have arrived: none must be there twice. Of what was corrected since, the user says
 * whether it is filed beside the former one. False when he left that open.
 */
async function settle(form: Completion, stored: Stored, asks = false): Promise<boolean> {
  await settlePerson(form, stored)
  const { id } = stored.person
  const papers = await getPapers(id)
  // Without the lists nothing can be decided. isUnanswered keeps its value, so the next try looks
  // again.
  if (!papers.success) return true
  const { isFiled, wasFiled, credentials } = papers.data
  // Each entry holds a label, the row as it would be sent, and the step that takes the paper off
  // the form. An untouched exam or insurance has no files, so it matches nothing and stays as it
  // is.
  const found: [string, Row, () => unknown][] = [
    ['安全考试', sentExam(form, id), () => (form.exam = newExam())],
    ['保险', sentInsurance(form, id), () => (form.insurance = newInsurance())],
    ...form.credentials.map((credential): [string, Row, () => unknown] => [
      '证书',
      sentCredential(credential, id),
      () => (form.credentials = form.credentials.filter(each => each !== credential)),
    ]),
  ]
  for (const [what, sent, takeOff] of found) {
    if (isFiled(sent)) takeOff()
    else if (asks && wasFiled(sent)) {
      const about = `${what}“${codeText((sent.name ?? sent.code) as CodeLike)}”`
      const chosen = await actionSheet(
        ['另外提交修改后的', '只保留已提交的'],
        `${about}此前已提交成功，之后修改的内容没有提交，请选择`,
      )
      // Dismissed without a choice: isUnanswered is not cleared, so the question returns on the
      // next try. Papers already taken off stay off.
      if (chosen === undefined) return false
      // 1 keeps only the filed paper; 0 leaves the corrected one in the form, to be sent as a
      // second record.
      if (chosen) takeOff()
    }
  }
  stored.isUnanswered = false
  stored.credentials = credentials
  return true
}

/** All files go up before the records that refer to them. */
async function upload({ credentials, insurance, exam }: Completion): Promise<Result<unknown>> {
  const lists = [
    ...credentials.map(({ photos }) => [photos, 'MAIN_PERSON_APTITUDE'] as const),
    [insurance.photos, 'OUT_PERSON_INSURANCE'] as const,
    [exam.photos, 'OUT_PERSON_EXAM'] as const,
  ]
  const among = lists.flatMap(([photos]) => photos)
  // The first failure ends the upload, and sendCompletion then returns before any record is
  // posted.
  for (const [photos, kind] of lists) {
    const sent = await uploadNew(photos, kind, { plain: true, among })
    if (!sent.success) return sent
  }
  return done()
}

interface Task {
  name: string
  send: () => Promise<Result<unknown>>
  arrived: () => unknown
}

/**
 * Derives the open tasks from the form and `stored` without sending anything. Photos need their
 * fileId by now, because the rows are built from it at once.
 */
function tasksOf(form: Completion, stored: Stored): Task[] {
  const { person } = stored
  const { id } = person
  const photoId = form.photos[0]?.fileId
  const tasks: Task[] = []
  // Lets a post look up whether its papers are there already. One match among several counts for
  // the whole batch, and a batch with only a head photo finds none.
  const taking = (...sent: Row[]) => ({
    async isTaken() {
      const papers = await getPapers(id)
      return papers.success ? done(sent.some(papers.data.isFiled)) : papers
    },
  })

  if (isBlockChanged(form.block, stored.block)) {
    // A copy, so that `arrived` records what was sent even if the form is edited while the request
    // runs.
    const block = { ...form.block }
    const update = personUpdate(block, person, photoId)
    tasks.push({
      name: '人员基本信息',
      send: () => put('/quv-otp/persons/personId', id, update),
      arrived: () => Object.assign(stored, { block, person: { ...person, ...update } }),
    })
  }
  if (isDue.project(form, stored.project)) {
    const project = { ...form.project }
    tasks.push({
      name: '工程信息',
      send: () => put(partOf('_project_info'), id, project),
      arrived: () => (stored.project = projectOf(project as unknown as Row)),
    })
  }
  if (isDue.exam(form, person)) {
    const exam = sentExam(form, id)
    tasks.push({
      name: '安全考试',
      send: () => post('/quv-otp/person_exams', exam, taking(exam)),
      arrived: () => (form.exam = newExam()),
    })
  }

  const credentials = form.credentials.map(credential => sentCredential(credential, id))
  const insurances = isDue.insurance(form, person) ? [sentInsurance(form, id)] : []
  if (photoId || credentials.length || insurances.length) {
    // Empty parts are left out of the body altogether: a length of 0 spreads to nothing.
    const body = {
      ...(photoId && { photoId }),
      ...(credentials.length && { credentials }),
      ...(insurances.length && { insurances }),
    }
    tasks.push({
      name: isMain(person) ? '头像' : '头像、证书和保险',
      send: () =>
        post(
          withQuery('/quv-otp/out_persons/personId/materials/_batch', { personId: id }),
          body,
          taking(...credentials, ...insurances),
        ),
      arrived() {
        stored.credentials = [...stored.credentials, ...credentials]
        // Spreads the current stored.person, not the captured `person`, since the block task may
        // have replaced it just before.
        if (photoId) stored.person = { ...stored.person, photoId }
        Object.assign(form, { photos: [], credentials: [] })
        // An insurance that was not due is kept in the form as the user left it.
        if (insurances.length) form.insurance = newInsurance()
      },
    })
  }
  return tasks
}

/** The names of what the server has not taken, when it has taken the rest; nothing when there was nothing to send. */
export async function sendCompletion(
  form: Completion,
  stored: Stored,
): Promise<Result<string[] | undefined>> {
  // A photo that has been uploaded may belong to a record that was sent before the app ended.
  const wasSent = [...form.credentials, form.exam, form.insurance].some(({ photos }) =>
    photos.some(({ fileId }) => fileId),
  )
  const isUnanswered = stored.isUnanswered || wasSent
  if (isUnanswered && !(await settle(form, stored, true))) return failed('unsent', '')
  const kind = isMain(stored.person) ? 'MAIN_PERSON_HEAD' : 'OUT_PERSON_HEAD'
  const head = form.photos[0] ? await uploadHead(form.photos[0], kind) : done()
  if (!head.success) return head
  const uploaded = await upload(form)
  if (!uploaded.success) return uploaded
  const tasks = tasksOf(form, stored)
  // Toasts are held back because a request without an answer may prove to have arrived; `tell` is
  // called only if something is missing in the end.
  const { result: replies, tell } = await holdToasts(() =>
    Promise.all(tasks.map(async task => refusalIn(await task.send()))),
  )
  // The replies stand in the order of the tasks. This must come before the tasks are derived
  // again, or what was taken would count as missing.
  tasks.forEach((task, at) => replies[at]!.success && task.arrived())
  if (replies.some(reply => !reply.success)) {
    stored.isUnanswered = true
    // Does not ask here: papers found on the server leave the form, and corrected ones wait for
    // the next try.
    await settle(form, stored)
  }
  const missing = tasksOf(form, stored).map(({ name }) => name)
  if (missing.length) tell()
  const refusal = replies.find(reply => !reply.success)
  // Nothing got through, so the caller gets the refusal itself. With one of two tasks taken, it
  // gets the name of the other instead.
  if (refusal && missing.length === tasks.length) return refusal
  // An empty list also results when no task was left because the doubts were settled, for example
  // when the only open paper was found on the server.
  return done(tasks.length || isUnanswered ? missing : undefined)
}
