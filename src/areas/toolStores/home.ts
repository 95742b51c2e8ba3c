/*
 * Holds the table of tiles behind the tool home and answers two questions about it. tilesFor drops
 * the tiles whose condition the user's record does not meet, and keeps the groups in the order of
 * the table. countOf then asks the server for the number of one tile and turns the reply into a
 * short text, which is empty for zero and for a failure alike.
 */
import { toolServer } from '@/common/into/api'
import { asToolUser, type ToolServerUser } from '@/common/into/userInfo'
import type { PagePath } from '@/platform/pages'

interface Tile {
  text: string
  image: string
  opens: PagePath
  /** Where it is counted what waits there, and with which members. */
  counts?: (asked: { userId: string; isCentre: boolean }) => [path: string, query?: object]
  /**
   * Only its truthiness counts; a tile without it is shown to everybody.
   */
  when?: (user: ToolServerUser) => unknown
}
/**
 * Within tilesFor this name is hidden by the tiles of the group at hand.
 */
const all = { pageIndex: 0, pageSize: 1000 }
/**
 * One flag is enough. The result is the flag's own value, not necessarily a boolean.
 */
const hasUnit = (user: ToolServerUser) =>
  user.isProvince || user.isCompany || user.isCityUser || user.isDepartment || user.isGroup

/** What the tool home leads to. */
const tiles: Record<string, Tile[]> = {
  试验管理: [
    {
      text: '新品入库',
      image: 'cggl',
      opens: 'pages/into/newExperiment/new-experiment',
      // A centre asks with 3 here but with 2 for the two tiles below; anybody else asks with 1 in
      // all three.
      counts: ({ isCentre, userId }) => [
        `experiment/exp/newly/order/count/${isCentre ? 3 : 1}/${userId}`,
        all,
      ],
    },
    {
      text: '周期试验',
      image: 'shiyangl',
      opens: 'pages/into/periodicExperiment/backlogList',
      counts: ({ isCentre, userId }) => [`experiment/exp/period/count/${isCentre ? 2 : 1}/${userId}`, all],
    },
    {
      text: '临时试验',
      image: 'jcjh_bz',
      opens: 'pages/into/interimTrial/interim-trial',
      counts: ({ isCentre, userId }) => [`experiment/exp/temporary/count/${isCentre ? 2 : 1}/${userId}`, all],
    },
  ],
  使用管理: [
    { text: '领用单', image: 'zyjh_bz', opens: 'pages/into/appliances/appliancesList', when: hasUnit },
    { text: '作业器具', image: 'shiyonggl', opens: 'pages/into/workEquipment/workList', when: hasUnit },
    {
      text: '巡检管理',
      image: 'zygk',
      opens: 'pages/into/inspectionManage/inspectionManage',
      counts: ({ userId }) => ['inspect/manage/count', { pageIndex: 0, pageSize: 3, userId }],
      // A record without this flag passes, so the tile shows by default, unlike those that ask for
      // hasUnit.
      when: ({ isSyzx }) => !isSyzx,
    },
    {
      text: '质量管理',
      image: 'message',
      opens: 'pages/into/qualityManage/feedback',
      counts: () => ['quality/feedback/count'],
    },
  ],
  库房管理: [
    { text: '库房采集', image: 'place', opens: 'pages/into/collectLocation/collect-location' },
    { text: '智能库房', image: 'cbszr', opens: 'pages/into/wareInfo/intelligent-warehouse' },
  ],
}

/** The groups of tiles that a person sees; flags that the record lacks are not set. */
export const tilesFor = (user: ToolServerUser): { title: string; tiles: Tile[] }[] =>
  Object.entries(tiles).map(([title, all]) => ({
    title,
    tiles: all.filter(({ when }) => !when || when(user)),
  }))

/** How much waits behind a tile; nothing where nobody could tell. */
export async function countOf({ counts }: Tile, user: ToolServerUser): Promise<string> {
  if (!counts) return ''
  const reply = await asToolUser(userId => {
    const [path, query] = counts({ userId, isCentre: !!user.isSyzx })
    return toolServer.get<number | string | undefined>(`/into/api/${path}`, query)
  })
  // A failed reply becomes Number(false), which is 0; text that is no number becomes NaN, which
  // ends as 0 too.
  const count = Number(reply.success && reply.data) || 0
  // 99 stays "99", 100 becomes "99+", and 0 or less gives the empty text.
  return count > 99 ? '99+' : count > 0 ? String(count) : ''
}
