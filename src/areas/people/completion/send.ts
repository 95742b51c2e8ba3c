import { codeText, type CodeLike } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { done, together, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { holdToasts } from '@/platform/ui'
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

const put = (part: string, personId: string, body: object) =>
  post(withQuery(part, { personId, _method: 'put' }), { ...body })

/** What the person's record holds by now as it stands in the form has arrived. */
async function settlePerson(form: Completion, stored: Stored): Promise<void> {
  const { id } = stored.person
  const reply = await getPerson(id)
  if (!reply.success) return
  const person = reply.data
  const sentOf = (block: Block) => JSON.stringify(personUpdate(block, person))
  if (sentOf(form.block) === sentOf(storedBlock(person)))
    Object.assign(stored, { person, block: { ...form.block } })
  if (person.photoId && form.photos[0]?.fileId === person.photoId) {
    stored.person = { ...stored.person, photoId: person.photoId }
    form.photos = []
  }
  if (!isDue.project(form, stored.project)) return
  const records = await getOne(partOf('_project_info'))(id)
  if (records.success && !isDue.project(form, projectOf(records.data[0])))
    stored.project = projectOf(records.data[0])
}

/** The papers that the server has. They are known by their files. */
async function getPapers(personId: string) {
  const lists = await together<Row[][]>(
    ...['exams', 'insurances', 'credentials'].map(list => getList(partOf(list))(personId)),
  )
  if (!lists.success) return lists
  const files = lists.data
    .flat()
    .flatMap(({ attachmentId, attachmentIds }) =>
      codeText((attachmentIds ?? attachmentId) as CodeLike).split(','),
    )
  const isFiled = ({ photos }: { photos: MediaItem[] }) =>
    photos.some(({ fileId }) => fileId && files.includes(fileId))
  return done({ isFiled, credentials: lists.data[2]! })
}

/** Papers that got no answer may have arrived: none must be there twice. */
async function settle(form: Completion, stored: Stored): Promise<void> {
  await settlePerson(form, stored)
  const papers = await getPapers(stored.person.id)
  if (!papers.success) return
  const { isFiled, credentials } = papers.data
  stored.isUnanswered = false
  stored.credentials = credentials
  form.credentials = form.credentials.filter(credential => !isFiled(credential))
  if (isFiled(form.exam)) form.exam = newExam()
  if (isFiled(form.insurance)) form.insurance = newInsurance()
}

/** All files go up before the records that refer to them. */
async function upload({ credentials, insurance, exam }: Completion): Promise<Result<unknown>> {
  const lists = [
    ...credentials.map(({ photos }) => [photos, 'MAIN_PERSON_APTITUDE'] as const),
    [insurance.photos, 'OUT_PERSON_INSURANCE'] as const,
    [exam.photos, 'OUT_PERSON_EXAM'] as const,
  ]
  for (const [photos, kind] of lists) {
    const sent = await uploadNew(photos, kind, { plain: true })
    if (!sent.success) return sent
  }
  return done()
}

const idsOf = (photos: { fileId?: string }[]) => photos.map(photo => photo.fileId!)

interface Task {
  name: string
  send: () => Promise<Result<unknown>>
  arrived: () => unknown
}

function tasksOf(form: Completion, stored: Stored): Task[] {
  const { person } = stored
  const { id } = person
  const photoId = form.photos[0]?.fileId
  const tasks: Task[] = []
  const taking = (...sent: { photos: MediaItem[] }[]) => ({
    async isTaken() {
      const papers = await getPapers(id)
      return papers.success ? done(sent.some(papers.data.isFiled)) : papers
    },
  })

  if (isBlockChanged(form.block, stored.block)) {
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
    const exam = examRecord(form.exam, id, idsOf(form.exam.photos))
    tasks.push({
      name: '安全考试',
      send: () => post('/quv-otp/person_exams', exam, taking(form.exam)),
      arrived: () => (form.exam = newExam()),
    })
  }

  const credentials = form.credentials.map(({ photos, ...credential }) => ({
    ...credential,
    attachmentId: photos[0]?.fileId,
    personId: id,
  }))
  const { photos, amount, ...insurance } = form.insurance
  const insurances = isDue.insurance(form, person)
    ? [{ ...insurance, amount: Number(amount), attachmentIds: idsOf(photos), personId: id }]
    : []
  if (photoId || credentials.length || insurances.length) {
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
          taking(...form.credentials, form.insurance),
        ),
      arrived() {
        stored.credentials = [...stored.credentials, ...credentials]
        if (photoId) stored.person = { ...stored.person, photoId }
        Object.assign(form, { photos: [], credentials: [] })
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
  if (isUnanswered) await settle(form, stored)
  const kind = isMain(stored.person) ? 'MAIN_PERSON_HEAD' : 'OUT_PERSON_HEAD'
  const head = form.photos[0] ? await uploadHead(form.photos[0], kind) : done()
  if (!head.success) return head
  const uploaded = await upload(form)
  if (!uploaded.success) return uploaded
  const tasks = tasksOf(form, stored)
  const { result: replies, tell } = await holdToasts(() => Promise.all(tasks.map(task => task.send())))
  tasks.forEach((task, at) => replies[at]!.success && task.arrived())
  if (replies.some(reply => !reply.success)) {
    stored.isUnanswered = true
    await settle(form, stored)
  }
  const missing = tasksOf(form, stored).map(({ name }) => name)
  if (missing.length) tell()
  const refusal = replies.find(reply => !reply.success)
  if (refusal && missing.length === tasks.length) return refusal
  return done(tasks.length || isUnanswered ? missing : undefined)
}
