// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { openContent, shownAs } from './files'

it.each([
  ['a.pdf', 'application/pdf', 'pdf'],
  ['a.pdf', 'application/octet-stream', 'pdf'],
  ['a', 'image/png; a=b', 'picture'],
  ['a.html', 'text/html', undefined],
  ['a.html', 'text/html;pdf', undefined],
  ['a.svg', 'image/svg+xml', undefined],
  ['a.doc', 'application/msword', undefined],
])('the app shows %s of the kind %s as %s', (name, type, kind) =>
  expect(shownAs(new Blob([], { type }), name)).toBe(kind),
)

it('lets no browser open what could run: it would have the token and the password', async () => {
  let kind = ''
  URL.createObjectURL = content => ((kind = (content as Blob).type), 'blob:x')
  const opened = vi.spyOn(window, 'open')
  const saved: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(`${kind} ${this.download}`)
  })
  await openContent(new Blob(['<script>alert(1)</script>'], { type: 'text/html' }), 'a.html')
  expect(saved).toEqual(['application/octet-stream a.html'])
  expect(opened).not.toHaveBeenCalled()
})
