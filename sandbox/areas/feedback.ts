/*
 * Keeps feedback items and takes each from its submission through an answer and a rating to a
 * second answer. No state is stored: what an item waits for is worked out from its reply, its
 * satisfaction and the wording of its history. The sample items go through the same answer and
 * rate functions as the requests do, so both leave the same traces. Requests find an item, check
 * the files and the person's part in it, and only then change it in place. The category tree is
 * joined into the shared dictionaries while the module loads.
 */
import { formatDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { addDictionaries, entries, personDictionaries, planDictionaries } from '../world/dictionaries'
import type { Person } from '../world/people'
import { checkFiles } from './files'
import { fits } from './library'
import { organisationRecord, pageOf } from './people'

// --- what feedback can be about ------------------------------------------------------------------------------------

const kinds: Record<string, string> = {
  'F1 系统功能': 'F101 页面报错;F102 操作不便;F103 功能建议',
  'F2 作业数据': 'F201 计划信息有误;F202 人员信息有误',
  'F3 其他': '',
}
addDictionaries('plan', { OpinionSubReplyType: '1 已解决;2 正在解决;3 暂不解决' })
/**
 * Each key is itself a one-entry list, which entries can read. F3 has no children, so its empty
 * text skips the parser and gives an empty array. Leaves carry their parent's name and value
 * because they also go, further down, into a flat list without the tree.
 */
const categories = Object.entries(kinds).map(([kind, children]) => {
  const [entry] = entries(kind)
  const parent = { parentName: entry!.name, parentValue: entry!.value }
  return { ...entry!, children: children ? entries(children).map(each => ({ ...each, ...parent })) : [] }
})
// Both services have the tree; the words of its leaves stand beside those of specialities.
for (const all of [personDictionaries, planDictionaries])
  Object.assign(all, { OpinionProblemCategory: categories })
// The list has to exist before this module loads, or push fails on undefined. It is extended in
// place, which keeps the entries it already has.
planDictionaries.SubProblemCategory!.push(...categories.flatMap(({ children }) => children))

// --- one item ------------------------------------------------------------------------------------------------------

interface Entry {
  history: string
  describe?: unknown
  satisfaction?: unknown
  file?: { id: unknown }[]
}
/**
 * A missing reply means nobody has answered, and a missing satisfaction means the submitter has
 * not rated. Both gaps are read as state, so neither field should be given a filler value on
 * creation.
 */
interface Feedback extends Json {
  id: string
  submitPersonId?: string
  disposePersonId?: string
  replyGroupId?: string
  reply?: string
  satisfaction?: number
  history: Entry[]
}
/**
 * This looks for the exact sentence that answer writes for replyType 1. Changing the wording in
 * one place alone would stop solved answers from being counted.
 */
const isSolved = ({ history }: Entry) => history.includes('解决，问题已解决。')
const solved = ({ history }: Feedback) => history.filter(isSolved).length
/**
 * An item waits when it has no reply, and again once it is rated with fewer than two solved
 * answers. A first solved answer followed by a rating therefore reopens it, and a second solved
 * answer closes it.
 */
const waitsForAnswer = (item: Feedback) => !item.reply || (!!item.satisfaction && solved(item) < 2)
const waitsForStars = (item: Feedback) => !!item.reply && !item.satisfaction

const timeAt = (now: number) => formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
const filesIn = (list: unknown) =>
  ((list ?? []) as { fileId: string }[]).map(({ fileId }) => ({ id: fileId }))

function answer(item: Feedback, who: Person, now: number, given: Json): void {
  const { replyFiles, reply = '', replyType } = given
  // The keys are the values of OpinionSubReplyType above. Any other type gets the neutral '已答复。',
  // which does not count as solved.
  const words: Record<string, string> = {
    1: '解决，问题已解决。',
    2: '正在处理，完成后再次答复。',
    3: '暂不处理。',
  }
  // The latest answer overwrites the previous one; earlier ones survive in the history alone. An
  // empty reply still becomes '<p></p>', which is truthy, so the item counts as answered.
  Object.assign(item, {
    reply: `<p>${String(reply)}</p>`,
    replyFiles: filesIn(replyFiles),
    replyType,
    disposePerson: who.name,
    disposePersonId: who.userId,
    disposeTime: timeAt(now),
  })
  // This has to follow the assignment, because describe reads the new reply from the item.
  item.history.push({
    history: `${timeAt(now)} ${who.name}答复：${words[String(replyType)] ?? '已答复。'}`,
    describe: item.reply,
    file: filesIn(replyFiles),
  })
}
function rate(item: Feedback, who: Person, now: number, given: Json): void {
  const satisfaction = Number(given.satisfaction)
  // waitsForStars tests this for truth, so the item counts as rated only with a number other than
  // 0.
  item.satisfaction = satisfaction
  item.history.push({
    history: `${timeAt(now)} ${who.name}评价`,
    describe: given.satisfactionDescribe,
    satisfaction,
    file: filesIn(given.satisfactionFileIds),
  })
}

/** One item in each state, three times. */
const feedbackOf = ({ world }: Call) =>
  world.part('feedback', () => {
    const who = (account: string) => world.people.find(person => person.account === account)!
    const [director, supervisor] = [who('director'), who('supervisor')]
    const { dept, deptName } = organisationRecord(world, supervisor.organisation!)
    const titles = ['照片上传后看不到', '希望计划可以复制', '人员工种显示不对', '地图打开很慢']
    return Array.from({ length: 12 }, (_, at): Feedback => {
      // Item 0 is one day older than the world and item 11 twelve days, so the list starts with
      // the newest, as it does when the add route puts new items in front.
      const since = world.since - (at + 1) * 86_400_000
      const item: Feedback = {
        id: `FB${at}`,
        serial: `YJ${timeAt(since).slice(0, 10).replaceAll('-', '')}${String(at).padStart(3, '0')}`,
        feedbackTime: timeAt(since),
        category: at % 2 ? 'F1' : 'F2',
        subcategory: at % 2 ? 'F103' : 'F202',
        title: titles[at % 4],
        describe: `${titles[at % 4]}，请帮忙处理。\n发生在现场作业时。`,
        fileIds: [],
        submitPerson: director.name,
        submitPersonId: director.userId,
        submitPhone: '139****0001',
        submitGroupPathName: director.organisation?.pathName,
        replyGroupId: String(dept),
        replyGroupName: deptName,
        replyGroupPathName: supervisor.organisation?.pathName,
        history: [],
      }
      // The remainder says how many steps an item has behind it: 0 unanswered, 1 answered, 2 rated
      // and waiting again, 3 answered a second time. The steps lie 1, 2 and 2.5 hours after
      // submission, which keeps the history in order of time.
      const steps = at % 4
      if (steps > 0) answer(item, supervisor, since + 3_600_000, { reply: '已处理，请重试。', replyType: 1 })
      if (steps > 1) rate(item, director, since + 7_200_000, { satisfaction: 3 })
      if (steps > 2) answer(item, supervisor, since + 9_000_000, { reply: '已更新版本。', replyType: 1 })
      return item
    })
  })

const deptOf = ({ world, person }: Call) =>
  person.organisation ? organisationRecord(world, person.organisation).dept : undefined
/**
 * Having been the last to handle an item is enough, even from another department; otherwise the
 * department must be the one asked to reply.
 */
const answers = (call: Call, item: Feedback) =>
  item.disposePersonId === call.person.userId || item.replyGroupId === deptOf(call)
const raised = ({ person }: Call, item: Feedback) => item.submitPersonId === person.userId
/** Nothing more is expected of the one who looks. */
const isDone = (call: Call, item: Feedback) =>
  raised(call, item) ? !!item.satisfaction : !waitsForAnswer(item)

route('GET', '/commons-feedback/queryFeedback', call => {
  const { agency, myPerson, submitGroupId, replyGroupId, category, subcategory } = call.query
  // The agency flag depends on who is looking, so it is set on copies and never reaches the stored
  // items. It must be there before the second filter, which compares it as text with 'true' or
  // 'false'. An absent or empty parameter switches its condition off.
  const rows = feedbackOf(call)
    .filter(item => raised(call, item) || answers(call, item))
    .map((item): Feedback => ({ ...item, agency: isDone(call, item) }))
    .filter(
      item =>
        fits(item, call.query, ['serial', 'title', 'disposePerson', 'submitPerson']) &&
        (!category || item.category === category) &&
        (!subcategory || item.subcategory === subcategory) &&
        (!call.query.replyType || String(item.replyType) === call.query.replyType) &&
        (!call.query.satisfaction || String(item.satisfaction) === call.query.satisfaction) &&
        (!agency || String(item.agency) === agency) &&
        (!myPerson || item.submitPersonId === myPerson) &&
        (!submitGroupId || raised(call, item)) &&
        (!replyGroupId || answers(call, item)),
    )
  // Pages are cut after all the filters, so total counts the matches and not the page. Long texts,
  // files and history are left out of the rows; the details route returns them.
  const { total, items } = pageOf(rows, call.query)
  return {
    total,
    items: items.map(
      ({ history: _, describe: __, reply: ___, fileIds: ____, replyFiles: _____, ...row }) => row,
    ),
  }
})

const found = (call: Call, id: string | undefined) =>
  feedbackOf(call).find(item => item.id === id) ?? refuse(404, '反馈不存在')
route('GET', '/commons-feedback/queryDetails/id', call => found(call, call.query.id))

route('POST', '/commons-feedback/add', call => {
  const { body, now } = call
  // Checked before anything is stored, so a refusal leaves the list as it was.
  checkFiles(call, body.fileId)
  const { fileId, ...told } = body
  const all = feedbackOf(call)
  // With the twelve sample items in place the first new one becomes FB12, and its serial ends in
  // 012.
  const number = String(all.length).padStart(3, '0')
  // The generated fields come after the spread so that the body cannot set its own id, serial,
  // time or history.
  all.unshift({
    ...told,
    id: `FB${all.length}`,
    serial: `YJ${timeAt(now).slice(0, 10).replaceAll('-', '')}${number}`,
    feedbackTime: timeAt(now),
    fileIds: ((fileId ?? []) as string[]).map(id => ({ id })),
    history: [],
  })
  return { success: true, message: '提交成功' }
})

route('POST', '/commons-feedback/assign/feedbackId/operationType', call => {
  const { body, person, now, query } = call
  const item = found(call, query.feedbackId)
  // Only the ids are handed over, because checkFiles ignores objects. Answers and ratings name
  // their files under different keys, and a plain assignment may have neither.
  checkFiles(
    call,
    filesIn(body.replyFiles ?? body.satisfactionFileIds).map(({ id }) => id),
  )
  // Operation 3 is the rating: it belongs to the submitter, and only while an answer stands
  // unrated. Operation 2 answers and anything else assigns; both need someone who may answer.
  const may = query.operationType === '3' ? raised(call, item) && waitsForStars(item) : answers(call, item)
  if (!may) refuse(400, '该反馈当前不能执行此操作')
  if (query.operationType === '2') answer(item, person, now, body)
  else if (query.operationType === '3') rate(item, person, now, body)
  else {
    // The new disposePersonId is what answers compares, so the item now shows up in that person's
    // list. Reply and rating stay untouched.
    const { disposePerson, disposePersonId } = body
    Object.assign(item, { disposePerson, disposePersonId })
    item.history.push({ history: `${timeAt(now)} ${person.name}指派给${String(disposePerson)}` })
  }
  return { success: true, message: '提交成功' }
})
