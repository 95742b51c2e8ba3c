import { expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => {
  const read: string[] = []
  let finish = () => {}
  const first = new Promise<void>(resolve => (finish = resolve))
  return { read, first, finish: () => finish() }
})
vi.mock('./files', () => ({
  readFile: (path: string) => (phone.read.push(path) === 1 ? phone.first : Promise.resolve()),
  showFile: (path: string) => Promise.resolve(`blob:${path}`),
}))
vi.mock('./camera', () => ({}))
const { showPreview } = await import('./previews')

it('shows the photos of a form before the rest of the album, and none that nobody looks for any more', async () => {
  const album = ['1', '2', '3'].map(path => showPreview(path, () => path !== '3'))
  await Promise.resolve()
  const form = showPreview('form')
  await Promise.resolve()
  phone.finish()
  expect(await Promise.all([...album, form])).toEqual(['blob:1', 'blob:2', undefined, 'blob:form'])
  expect(phone.read).toEqual(['1', 'form', '2'])
})
