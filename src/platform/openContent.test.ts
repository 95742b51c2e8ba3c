// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { openContent } from './files'

it.each([
  ['a.pdf', 'application/pdf', 'shown as application/pdf'],
  ['a.pdf', 'application/octet-stream', 'shown as application/pdf'],
  ['a', 'image/png; a=b', 'shown as image/png'],
  // What could run would have the rights of the app: its token and its password.
  ['a.html', 'text/html', 'saved'],
  ['a.html', 'text/html;pdf', 'saved'],
  ['a.xml', 'text/xml', 'saved'],
  ['a', 'text/html', 'shown as application/pdf'],
  ['a.svg', 'image/svg+xml', 'saved'],
  ['a.doc', 'application/msword', 'saved'],
])('a paper called %s of the kind %s is %s', async (name, type, becomes) => {
  let kind = ''
  URL.createObjectURL = content => ((kind = (content as Blob).type), 'blob:x')
  const done: string[] = []
  vi.spyOn(window, 'open').mockImplementation(() => (done.push(`shown as ${kind}`), null))
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => void done.push('saved'))
  await openContent(new Blob(['<script>alert(1)</script>'], { type }), name)
  expect(done).toEqual([becomes])
  if (becomes === 'saved') expect(kind).toBe('application/octet-stream')
})
