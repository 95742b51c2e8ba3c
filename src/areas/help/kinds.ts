/*
 * Describes two kinds of help record, questions with their answers and explaining files, as data:
 * requests, card, filter and form for each. helpKind hands one of them out under the common type
 * HelpKind. findHelp walks the list through a kind's load, and getHelp, saving and dropping build
 * on that walk: the first to fetch a record, the others to see in the list whether a change has
 * arrived.
 */
import { same } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { formatDate } from '@/common/public/dates'
import { reached, valued, type Operation } from '@/common/operation'
import { done, foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { fixed, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import type { FormField } from '@/components/form/fields'
import { holds } from '@/composables/changes'
import type { Next, Rows } from '@/composables/usePagedList'
import { today } from '@/platform/clock'
import type { PagePath } from '@/platform/pages'

/** A question with its answer, or a file that explains something. Both carry one stored file. */
export interface HelpRecord {
  id?: string
  [member: string]: string | undefined
}
/**
 * The form keeps its picture under files, while a record names its stored file under the member
 * that the kind's file tells.
 */
export interface HelpForm {
  id?: string
  files: MediaItem[]
  [member: string]: unknown
}

interface HelpKind {
  /** Which member names the stored file. */
  file: string
  /** What the file service files it under. */
  upload: string
  editor: PagePath
  conditions: FilterField[]
  /**
   * Must report last on its final page: findHelp has no other limit and would go on asking.
   */
  load: (next: Next, values: FilterValues) => Promise<Result<Rows<HelpRecord>>>
  head: CardHead<HelpRecord>
  fields: Field<HelpRecord>[]
  form: FormField<HelpForm>[]
  save: (record: HelpRecord) => Promise<Result<unknown>>
  remove: (id: string) => Promise<Result<unknown>>
}

/** The service tells no total, and may hold its pages shorter than they were asked for. */
async function rowsOf(asked: Promise<Result<{ items?: HelpRecord[] } | null>>) {
  const reply = await asked
  if (!reply.success) return reply
  // A null answer or one without items is an empty page, and so the last one.
  const rows = reply.data?.items ?? []
  // The limit is 10 whatever size was asked for. findHelp asks for 20, yet a page of 10 still
  // leads to the next, while 9 rows end the list. A list of exactly 20 records served by tens
  // costs a third, empty page.
  return done({ rows, last: rows.length < 10 })
}

/**
 * The text shown is also the value stored, so rewording a choice changes what is saved and
 * compared.
 */
const names = (...texts: string[]) => texts.map(name => ({ name, value: name }))
const ends = names('web端', 'app')
const photo: FormField<HelpForm> = {
  kind: 'photos',
  label: '附件',
  key: 'files',
  count: 1,
  sources: ['拍照'],
  must: true,
  lack: '请上传文件',
}

/**
 * satisfies checks each entry but keeps the exact keys, from which helpKind takes the names it
 * accepts.
 */
export const helpKinds = {
  question: {
    file: 'attachmentId',
    upload: 'REGULAR_ATTACHMENT',
    editor: 'pages/quorlin/notices/commonProblemAdd',
    conditions: [{ kind: 'text', label: '搜索', key: 'searchword' }, fixed('应用端', 'type', ends)],
    load: ({ page, size }, values) =>
      rowsOf(
        get('/commons-feedback/problem/queryList', {
          page,
          size,
          ...toQuery(values, { searchword: 'describe' }),
        }),
      ),
    head: {
      title: ({ describe }) => describe,
      where: ({ modular }) => [modular],
      state: ({ type }) => (type ? { text: type, tone: type === 'app' ? 'busy' : undefined } : undefined),
    },
    fields: [{ label: '解决方案', key: 'reply' }],
    form: [
      {
        kind: 'choice',
        label: '应用端',
        key: 'type',
        choices: () => ends,
        columns: 2,
        must: true,
        lack: '类型不能为空',
      },
      { kind: 'text', label: '功能模块', key: 'modular', must: true, lack: '功能模块不能为空' },
      { kind: 'long', length: 0, label: '问题描述', key: 'describe', must: true, lack: '问题描述不能为空' },
      { kind: 'long', length: 0, label: '解决方案', key: 'reply', must: true, lack: '解决方案不能为空' },
      photo,
    ],
    // Members are picked one by one, so whatever else a record from the list carries isn't sent
    // back. New and changed questions go to the same address.
    save: ({ id, attachmentId, modular, describe, reply, type }) =>
      post('/commons-feedback/problem/operation', {
        id,
        attachmentId,
        modular,
        describe,
        reply,
        type,
        // The service spells it so.
        createTIme: formatDate(today(), 'yyyy-MM-dd HH:mm:ss'),
      }),
    remove: problemId => post(withQuery('/commons-feedback/problem/del/problemId', { problemId })),
  },
  file: {
    file: 'fileId',
    upload: 'SUPPORT_ATTACHMENT',
    editor: 'pages/quorlin/notices/helpAdd',
    conditions: [],
    // There are no conditions for this kind, so the filter values are left aside.
    load: ({ page, size }) => rowsOf(post('/file-server/getFileStateList', { page, size })),
    head: {
      title: ({ fileTitle }) => fileTitle,
      where: ({ createTime }) => [createTime],
      state: ({ fileType }) => (fileType ? { text: fileType } : undefined),
    },
    fields: [
      { label: '说明', key: 'fileExplain' },
      { label: '大小', key: 'fileSize' },
      { label: '文件格式', key: 'fileFormat' },
    ],
    form: [
      { kind: 'text', label: '标题', key: 'fileTitle', must: true, lack: '标题不能为空' },
      {
        kind: 'choice',
        label: '类型',
        key: 'fileType',
        choices: () => names('操作手册', '常见问题'),
        columns: 2,
        must: true,
        lack: '类型不能为空',
      },
      { kind: 'long', length: 0, label: '说明', key: 'fileExplain', must: true, lack: '描述内容不能为空' },
      photo,
    ],
    // The id chooses the address: a changed record that has lost its id would be added as a new
    // one.
    save: ({ id, fileId, fileTitle, fileExplain, fileType }) =>
      post(`/file-server/${id ? 'updateFileState' : 'addFileState'}`, {
        id,
        fileId,
        fileTitle,
        fileExplain,
        fileType,
      }),
    remove: id => get(withQuery('/file-server/deleteFileStateById/id', { id })),
  },
} satisfies Record<string, HelpKind>

export const helpKind = (name: keyof typeof helpKinds): HelpKind => helpKinds[name]

/** The service can't be asked for one record. */
export async function findHelp(
  { load }: Pick<HelpKind, 'load'>,
  isMeant: (record: HelpRecord) => unknown,
): Promise<Result<HelpRecord | undefined>> {
  const size = 20
  for (let page = 1; ; page++) {
    const reply = await load({ page, size, offset: (page - 1) * size }, {})
    // A failed page ends the search as a failure, so that "not found" is never said while pages
    // are unread.
    if (!reply.success) return reply
    const { rows, last } = reply.data
    const found = rows.find(isMeant)
    // On the last page found may be undefined, which is still a success.
    if (found || last) return done(found)
  }
}
/**
 * Walks from page 1, so a record far down costs a request for each page before it.
 */
export const getHelp = async (kind: HelpKind, id: string): Promise<Result<HelpRecord>> =>
  foundOf(await findHelp(kind, row => same(row.id, id)))

/** A new record has a file of its own, which was just uploaded. */
export const saving = (kind: HelpKind, isNew: boolean): Operation<HelpRecord> => ({
  send: kind.save,
  before: () => [],
  traces: async record => {
    // Compares the stored file and what the form asks for; members outside the form, such as
    // createTime or fileSize, don't count.
    const names = [kind.file, ...kind.form.map(({ key }) => key)]
    const shown = Object.fromEntries(names.map(name => [name, record[name]]))
    // A new record's id isn't known yet, so its contents alone decide. For a changed one the id
    // must match as well, or another record with equal contents would pass for it.
    const isMeant = (row: HelpRecord) => (isNew || same(row.id, record.id)) && holds(row, shown)
    return valued(await findHelp(kind, isMeant), found => found && 'saved')
  },
  makes: isNew,
})
/**
 * A removal is proved by the record standing on none of the pages, which takes a walk to the last
 * one.
 */
export const dropping = (kind: HelpKind, { id }: HelpRecord): Operation<undefined> => ({
  // Without an id nothing is sent, and the removal counts as done.
  send: () => (id ? kind.remove(id) : Promise.resolve(done())),
  ...reached(
    () => findHelp(kind, row => same(row.id, id)),
    found => !found,
  ),
})
