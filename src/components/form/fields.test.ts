import { expect, it } from 'vitest'
import { missing, type FormField } from './fields'

it('tells what is missing, in the order of the form and only of lines that show', () => {
  const form = { name: ' ', count: 0, kind: '', day: '', photos: [] as string[] }
  const fields: FormField<typeof form>[] = [
    { label: '名称', key: 'name', kind: 'text', must: true },
    { label: '数量', key: 'count', kind: 'number', must: true },
    { label: '日期', key: 'day', kind: 'date', must: ({ kind }) => kind === '1' },
    { label: '原因', key: 'day', kind: 'text', must: true, when: ({ kind }) => kind === '1' },
    { label: '类型', key: 'kind', kind: 'choice', must: true, choices: () => [] },
    { label: '照片', key: 'photos', kind: 'slot', slot: 'photos', must: true, lack: '请上传照片' },
  ]
  const told = () => missing(fields, form).flatMap(({ when, toast }) => (when ? [toast] : []))
  expect(told()).toEqual(['请输入名称', '请选择类型', '请上传照片'])
  Object.assign(form, { name: '梯子', kind: '1', photos: ['a'] })
  expect(told()).toEqual(['请选择日期', '请输入原因'])
})
