/*
 * Keeps each world's help questions and help files and answers the calls that list, add, change
 * and delete them. The first request builds both lists inside world.part, which also registers the
 * files' contents under the ids that the records point to. Saving and removing edit those arrays
 * in place, so they rely on world.part handing back the same object.
 */
import { formatDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { addFile, checkFiles, drawing, paper } from './files'
import { fits } from './library'
import { pageOf } from './people'

/**
 * Each line is type, modular, describe and reply, split at '|', so none of these texts may contain
 * that sign or a line break.
 */
const questions = `web端|计划管理|计划提交后还能修改吗？|审批前可以撤回修改，审批后请联系安全员。
app|班组管控|没有网络时怎么提交开工？|点“离线提交”，记录保存在手机，联网后自动上传。
app|随手拍|照片存在哪里？|照片保存在随手拍相册，14 天后自动清理，请及时使用。
app|个人档案|资质证书过期了怎么办？|在“我的”里补充新的证书，由安全员审核。
web端|统计分析|导出的表格打不开？|请使用浏览器下载，再用办公软件打开。`.split('\n')

/** A file with nothing in it, as a packer writes it. */
const emptyArchive = Buffer.concat([Buffer.from('PK\x05\x06', 'latin1'), Buffer.alloc(18)])
const files = [
  ['操作手册', '班组管控操作手册', 'application/pdf', 'pdf', Buffer.from(paper)],
  ['常见问题', '现场布置示意图', 'image/svg+xml', 'svg', Buffer.from(drawing('图'))],
  ['操作手册', '两票样张合集', 'application/zip', 'ZIP', emptyArchive],
] as const

const helpOf = ({ world }: Call) =>
  world.part('help', () => {
    const time = formatDate(new Date(world.since), 'yyyy-MM-dd HH:mm:ss')
    return {
      questions: Array.from({ length: 25 }, (_, at): Json => {
        // The five rows repeat: Q7 takes row 7 % 5 = 2, the one about 随手拍.
        const [type, modular, describe, reply] = questions[at % questions.length]!.split('|')
        const attachmentId = at % 5 ? '' : fileId(0)
        return { id: `Q${at}`, type, modular, describe, reply, attachmentId, createTIme: time }
      }),
      files: files.map(([fileType, fileTitle, kind, fileFormat, content], at): Json => {
        // Here fileType is the MIME type; in the record below it is the category that the page
        // shows.
        addFile(world, {
          fileId: fileId(at),
          fileType: kind,
          fileName: `${fileTitle}.${fileFormat}`,
          content,
        })
        // The contents are Buffers, so length counts bytes: the empty archive has 4 + 18 and reads
        // '22B'.
        return {
          id: `H${at}`,
          fileTitle,
          fileExplain: `${fileTitle}，供现场人员查阅。`,
          createTime: time,
          fileType,
          fileSize: `${content.length}B`,
          fileFormat,
          fileId: fileId(at),
        }
      }),
    }
  })
/**
 * Pads to 32 characters: fileId(1) is 'a1' and thirty 1s. helpOf can use it from above because it
 * runs on a request, after the module has loaded.
 */
const fileId = (at: number) => 'a1'.padEnd(32, String(at))

function save(call: Call, list: Json[], file: unknown, prefix: string) {
  checkFiles(call, file)
  const { id } = call.body
  const known = list.find(each => each.id === id)
  // An unknown id is refused, but a missing or empty one means a new record.
  if (id && !known) refuse(404, '记录不存在')
  // A known record keeps the fields that the body leaves out. For a new one the id comes after the
  // spread, so an empty id in the body cannot win.
  if (known) Object.assign(known, call.body)
  else list.unshift({ ...call.body, id: `${prefix}${call.now}${list.length}` })
  return { success: true, message: '操作成功' }
}
function remove(list: Json[], id: string | undefined) {
  const at = list.findIndex(each => each.id === id)
  // Without this stop, splice(-1, 1) would delete the last record.
  if (at < 0) refuse(404, '记录不存在')
  list.splice(at, 1)
  return { success: true, message: '删除成功' }
}

route('GET', '/commons-feedback/problem/queryList', call => {
  const { items } = pageOf(
    helpOf(call).questions.filter(each => fits(each, call.query, ['describe', 'type'])),
    call.query,
  )
  return { items }
})
route('POST', '/commons-feedback/problem/operation', call =>
  save(call, helpOf(call).questions, call.body.attachmentId, 'Q'),
)
route('POST', '/commons-feedback/problem/del/problemId', call =>
  remove(helpOf(call).questions, call.query.problemId),
)
route('POST', '/file-server/getFileStateList', call => {
  const { page, size } = call.body
  return { items: pageOf(helpOf(call).files, { page: String(page), size: String(size) }).items }
})
for (const action of ['addFileState', 'updateFileState'])
  route('POST', `/file-server/${action}`, call => {
    // Written into the body before save merges it, so the server's time replaces one that was
    // sent, on an update too.
    const createTime = formatDate(new Date(call.now), 'yyyy-MM-dd HH:mm:ss')
    Object.assign(call.body, { createTime })
    return save(call, helpOf(call).files, call.body.fileId, 'H')
  })
route('GET', '/file-server/deleteFileStateById/id', call => remove(helpOf(call).files, call.query.id))
route(
  'GET',
  '/commons-feedback/prompt/get/App/RichText',
  () => '<p>请先查看操作手册，仍有疑问时提交意见反馈。</p>',
)
