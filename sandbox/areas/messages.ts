import { formatDate } from '../../src/common/public/dates'
import { openRoute, route } from '../server/routes'
import type { World } from '../world'
import { pageOf } from './people'

interface Message {
  id: string
  target: string
  title: string
  noticeTime: string
  content: string
  readState: string
}

const texts: [title: string, content: (director: string) => string][] = [
  [
    '到岗到位提醒',
    id => `今日<a data-fl="1" data-id="${id}">周明远</a>负责的作业需要您到岗到位，请按时到达现场。`,
  ],
  ['违章通报', () => '昨日全省查处违章 3 起，请各班组对照检查安全措施是否落实。'],
  ['安全工器具到期提醒', () => '绝缘手套 2 副将于本周五到期，请及时送检。'],
  ['大风蓝色预警', () => '预计今天下午云溪、青岚阵风 6 至 7 级，高处作业注意防坠落。'],
]

const messagesOf = (world: World) =>
  world.part('messages', () =>
    world.people.flatMap((person, at) =>
      Array.from({ length: 24 }, (_, number): Message => {
        const [title, content] = texts[number % texts.length]!
        return {
          id: `M${at}-${number}`,
          target: person.userId,
          title,
          noticeTime: formatDate(new Date(world.since - number * 7_200_000), 'yyyy-MM-dd HH:mm:ss'),
          content: content(world.people[0]!.id),
          readState: number < 3 ? '0' : '1',
        }
      }),
    ),
  )

/** Newer messages stand first. */
export function sendMessage(world: World, target: string, title: string, content: string, now: number): void {
  const noticeTime = formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
  const all = messagesOf(world)
  all.unshift({ id: `M${all.length}`, target, title, noticeTime, content, readState: '0' })
}

route('GET', '/commons-notify/messages/getMessage', ({ world, query, person }) => {
  const { beforeDate = '', afterDate = '9' } = query
  const own = messagesOf(world).filter(
    each => each.target === person.userId && each.noticeTime >= beforeDate && each.noticeTime <= afterDate,
  )
  return pageOf(own, query)
})
route('POST', '/commons-notify/messages/message', ({ world, body, person }) => {
  const ids = body.messageId as string[]
  for (const each of messagesOf(world))
    if (each.target === person.userId && ids.includes(each.id)) each.readState = String(body.readState)
  return { success: true, message: '操作成功' }
})
route(
  'GET',
  '/commons-notify/messages/notifyTarget/count',
  ({ world, person }) =>
    messagesOf(world).filter(each => each.target === person.userId && each.readState === '0').length,
)

/** For journeys: no popup with unread messages comes after signing in. */
openRoute('POST', '/sandbox/messages/read', ({ world }) => {
  for (const message of messagesOf(world)) message.readState = '1'
  return { success: true }
})
