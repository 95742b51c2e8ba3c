/*
 * Holds uploaded files in the world's memory under random ids and gives them back. Single and
 * batch uploads are parsed as forms and stored by one function; the ids it returns are what other
 * areas put into their records and have checked before saving. Details and downloads also answer
 * for ids that were never uploaded, with a document or a drawn picture chosen from the id.
 * Downloads need a signature.
 */
import { randomBytes } from 'node:crypto'
import { md5Hex } from '../../src/common/cipher/digest'
import { settings } from '../../src/settings'
import { Answer } from '../server/http'
import { openRoute, refuse, route, type Call } from '../server/routes'
import type { World } from '../world'

interface StoredFile {
  fileId: string
  fileType: string
  fileName: string
  content: Buffer
  /** What it is for, and what the service writes onto a picture. */
  type?: string
  stamp?: Record<string, string>
}

const filesOf = (world: World) => world.part('files', () => new Map<string, StoredFile>())
/** A file that was there before anybody uploaded one. */
export const addFile = (world: World, file: StoredFile) => void filesOf(world).set(file.fileId, file)

/**
 * Flattens to any depth and skips what is neither array nor text: ['a', ['b', null]] gives a and
 * b. Objects are skipped too, so callers holding { id } must pass the ids themselves.
 */
export const idsIn = (value: unknown): string[] =>
  Array.isArray(value) ? value.flatMap(idsIn) : typeof value === 'string' ? [value] : []

/** A record whose photos never arrived is refused. */
export function checkFiles({ world }: Call, ...lists: unknown[]): void {
  const missing = idsIn(lists).find(fileId => !filesOf(world).has(fileId))
  if (missing) refuse(400, `附件不存在：${missing}`)
}

/**
 * The platform's own parser reads the multipart body. It finds the boundary in the content type,
 * so the header must be passed on as received.
 */
const formOf = (call: Call): Promise<FormData> =>
  new Response(new Uint8Array(call.raw ?? []), {
    headers: { 'content-type': call.headers['content-type'] ?? '' },
  }).formData()

async function keep(world: World, file: File, more: Partial<StoredFile>): Promise<{ fileId: string }> {
  // 16 random bytes make an id of 32 hex characters.
  const fileId = randomBytes(16).toString('hex')
  const content = Buffer.from(await file.arrayBuffer())
  // Refused before it is stored, so an empty upload never gets an id that checkFiles would accept.
  if (!content.length) refuse(400, '文件内容为空')
  filesOf(world).set(fileId, { fileId, fileType: file.type, fileName: file.name, content, ...more })
  return { fileId }
}

async function keepOne(call: Call) {
  const form = await formOf(call)
  const file = form.get('file')
  if (!(file instanceof File)) refuse(400, '缺少文件')
  // All text fields of the form become the stamp; the file entry itself is filtered out by its
  // type.
  const stamp = Object.fromEntries(
    [...form.entries()].filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  )
  return [await keep(call.world, file as File, { type: call.query.type, stamp })]
}

/** For journeys: the very bytes that have arrived. */
openRoute('GET', '/sandbox/file/*', ({ world, path }) => {
  const file = filesOf(world).get(path.split('/').at(-1)!)
  return file ? new Answer(file.fileType, file.content) : refuse(404, '文件不存在')
})

route('POST', '/file-server/uploadFile', keepOne)
route('POST', '/file-server/uploadFileMarkImage', keepOne)
// The same upload under two prefixes, with its result wrapped in an object and not sent as a bare
// list.
for (const server of ['file-server', 'business-file-server'])
  route('POST', `/${server}/check/file/head`, async call => ({ success: true, data: await keepOne(call) }))

route('POST', '/file-server/uploadBatchFile', async call => {
  const form = await formOf(call)
  // Each descriptor names the form field that holds its file; type is kept apart, and its
  // remaining fields become the stamp. The ids come back in the order of the descriptors,
  // whichever file is stored first. One missing or empty file fails the whole request.
  const descriptors = JSON.parse(String(form.get('dtos') ?? '[]')) as Record<string, string>[]
  return Promise.all(
    descriptors.map(({ fileName = '', type, ...stamp }) => {
      const file = form.get(fileName)
      if (!(file instanceof File)) refuse(400, `缺少文件 ${fileName}`)
      return keep(call.world, file as File, { type, stamp })
    }),
  )
})

/** The schemes of dangerous work are documents. */
const isPaper = (fileId = '') => fileId.startsWith('e1')
/** Two pages that say 示例文件, in a Chinese font that the document leaves to its reader, as many do. */
export const paper = [
  '%PDF-1.4',
  '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj',
  '2 0 obj<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 595 842]/Resources<</Font<</F 6 0 R>>>>>>endobj',
  '3 0 obj<</Type/Page/Parent 2 0 R/Contents 5 0 R>>endobj',
  '4 0 obj<</Type/Page/Parent 2 0 R/Contents 5 0 R>>endobj',
  '5 0 obj<</Length 51>>stream\nBT /F 48 Tf 200 700 Td <cabec0fdcec4bcfe> Tj ET    \nendstream endobj',
  '6 0 obj<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/GBK-EUC-H/DescendantFonts[7 0 R]>>endobj',
  '7 0 obj<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/FontDescriptor 8 0 R/DW 1000>>endobj',
  '8 0 obj<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>endobj',
  'trailer<</Root 1 0 R>>',
].join('\n')

route('GET', '/file-server/file/fileId', ({ world, query }) => {
  const file = filesOf(world).get(query.fileId ?? '')
  // Unknown ids are no error here. The type given must agree with what the download below sends
  // for the same id: PDF for papers, SVG for the rest.
  if (!file)
    return isPaper(query.fileId)
      ? {
          fileId: query.fileId,
          fileType: 'application/pdf',
          fileName: '施工方案.pdf',
          fileUrl: '施工方案.pdf',
        }
      : { fileId: query.fileId, fileType: 'image/svg+xml', fileName: '照片.svg', fileUrl: '照片.svg' }
  // The content is left out; it is fetched through the download route.
  const { fileId, fileType, fileName } = file
  return { fileId, fileType, fileName, fileUrl: fileName }
})

/** People and records of the invented world have pictures too. */
export const drawing = (text: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240"><rect width="240" height="240" fill="#6f9a72"/><rect width="240" height="110" fill="#9dc1dc"/><text x="120" y="150" font-size="84" text-anchor="middle" fill="#fff">${text}</text></svg>`

openRoute('GET', '/file-server/downloadFile/file', ({ world, query }) => {
  const { fileId = '', timestamp = '', sign } = query
  // The client must join the same three parts in the same order before hashing. A missing id or
  // timestamp enters as empty text.
  if (sign !== md5Hex(fileId + timestamp + settings.fileSignText)) refuse(403, '签名错误')
  const file = filesOf(world).get(fileId)
  // Stored files come first, so an upload wins over both substitutes. A file sent without a type
  // goes out as plain bytes.
  if (file) return new Answer(file.fileType || 'application/octet-stream', file.content)
  if (isPaper(fileId)) return new Answer('application/pdf', paper)
  // A person's photo is drawn with the first character of the name; an id that belongs to nobody
  // gives the same picture without text.
  const name = world.people.find(person => person.photoId === fileId)?.name
  return new Answer('image/svg+xml', drawing(name?.slice(0, 1) ?? ''))
})
