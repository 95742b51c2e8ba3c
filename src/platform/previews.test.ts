import { expect, it, vi } from 'vitest'

const readFile = vi.hoisted(() => vi.fn())
vi.mock('./files', () => ({ readFile, showFile: (path: string) => Promise.resolve(`blob:${path}`) }))
vi.mock('./camera', () => ({}))
const { showPreview } = await import('./previews')

it('makes none for a page that was left: the photos of the next one would wait for it', async () => {
  const shown = ['album', 'form'].map(path => showPreview(path, () => path === 'form'))
  expect(await Promise.all(shown)).toEqual([undefined, 'blob:form'])
  expect(readFile.mock.calls).toEqual([['form']])
})
