/*
 * Serves the announcements and remembers who has opened them. The list is built on first use and
 * kept as a part of the world, so both handlers work on the same objects. Opening one adds the
 * reader to readBy, from which the next listing works out its read mark.
 */
import { formatDate } from '../../src/common/public/dates'
import { route, type Call } from '../server/routes'
import { addFile, drawing, paper } from './files'
import { pageOf } from './people'

interface Announcement {
  id: string
  title: string
  publishTime: string
  content: string
  userName: string
  fileId: string[] | null
  /** Accounts of the people who have opened it. */
  readBy: string[]
}

const titles =
  '关于开展冬季安全生产大检查的通知;作业现场"三措一案"编制要求;新版两票填写说明;低温天气作业注意事项;安全工器具周期试验安排;近电作业风险提示;元旦期间保供电值班安排;高处作业防坠落专项整治;外包队伍准入复核通知;现场照片上传要求;接地线管理规定修订;有限空间作业培训报名;安全日活动学习材料'.split(
    ';',
  )
const files = [
  { fileId: 'a0'.padEnd(32, '1'), fileType: 'application/pdf', fileName: '检查要点.pdf', content: paper },
  {
    fileId: 'a0'.padEnd(32, '2'),
    fileType: 'image/svg+xml',
    fileName: '现场布置.svg',
    content: drawing('图'),
  },
]

const announcementsOf = ({ world }: Call) =>
  world.part('announcements', () => {
    for (const file of files) addFile(world, { ...file, content: Buffer.from(file.content) })
    // Each title is a day older than the one before it. Every third one, starting with N0, carries
    // both files; the others have null instead of a list.
    return titles.map((title, at): Announcement => ({
      id: `N${at}`,
      title,
      publishTime: formatDate(new Date(world.since - at * 86_400_000), 'yyyy-MM-dd HH:mm:ss'),
      content: `<b>${title}</b>\n一、请各单位认真学习，落实到每个作业现场。\n二、检查结果于月底前上报。`,
      userName: '沈安',
      fileId: at % 3 ? null : files.map(({ fileId }) => fileId),
      readBy: [],
    }))
  })

// readBy is taken out of the answer and replaced by read, which is the text true or false and not
// a boolean.
route('GET', '/commons-notify/announcement/user_get/all', call =>
  pageOf(
    announcementsOf(call).map(({ readBy, ...announcement }) => ({
      ...announcement,
      read: String(readBy.includes(call.query.ucUserId ?? '')),
    })),
    call.query,
  ),
)
route('GET', '/commons-notify/announcement/user_update', call => {
  const { announcementId, userId = '' } = call.query
  // An unknown id changes nothing and still reports success. A second opening adds the reader
  // again, which does not alter the read mark.
  announcementsOf(call)
    .find(({ id }) => id === announcementId)
    ?.readBy.push(userId)
  return { success: true }
})
