import { beforeEach, expect, it, vi } from 'vitest'
import { clearToast, holdToasts, lastRefusal, overlays, toast } from './ui'

beforeEach(() => {
  vi.useFakeTimers()
  clearToast()
})

it.each([
  ['提交成功', 'success'],
  ['绑定成功！请及时保存', 'success'],
  ['离线保存的记录未提交成功', undefined],
  ['请求失败，请稍后再试', 'fail'],
  ['请选择人员', undefined],
])('%s looks like %s', (text, icon) => {
  toast(text)
  expect(overlays.toast?.icon).toBe(icon)
})

it('leaves time to read what was refused, and remembers it until something else is tried', () => {
  toast('负责人当天已有作业  当前版本:1.0', { icon: 'fail' })
  vi.advanceTimersByTime(4900)
  expect(overlays.toast?.text).toBe('负责人当天已有作业')
  vi.advanceTimersByTime(200)
  expect([overlays.toast, lastRefusal()]).toEqual([undefined, '负责人当天已有作业'])
  clearToast()
  expect(lastRefusal()).toBe('')
})

it('lets what worked be read before it tells that a list could not be read anew', () => {
  const text = () => overlays.toast?.text
  const fail = () => toast('请求失败，请稍后再试', { icon: 'fail', isAside: true })
  toast('提交成功')
  fail()
  expect(text()).toBe('提交成功')
  vi.advanceTimersByTime(2000)
  expect(text()).toBe('请求失败，请稍后再试')

  toast('提交成功')
  for (const notice of ['已离开', '已返回']) toast(notice, { isAside: true })
  vi.advanceTimersByTime(2000)
  expect(text()).toBe('已返回')

  toast('提交成功')
  fail()
  // Something else is tried: nobody has to hear of it any more.
  clearToast()
  vi.advanceTimersByTime(2000)
  expect(text()).toBeUndefined()
})

it('keeps a notice from taking the place of a message', () => {
  toast('负责人当天已有作业', { icon: 'fail' })
  toast('程序已经返回前台运行', { isAside: true })
  vi.advanceTimersByTime(4900)
  expect(overlays.toast?.text).toBe('负责人当天已有作业')
  vi.advanceTimersByTime(2000)
  expect(overlays.toast?.text).toBe('程序已经返回前台运行')
})

it.each([
  ['林小川正在“10kV103线更换绝缘子”作业中，不能同时开工', undefined],
  ['请断开10kV 3号柜  当前版本:1.0.0 81', '当前版本:1.0.0 81'],
  ['当前版本1.0.0过低，请升级', undefined],
  ['作业已取消 当前版本：1.0.0', '当前版本：1.0.0'],
  ['请求超时，请稍后再试V 1.0.0', 'V 1.0.0'],
])('tells the reason of "%s" whole, and the version below', (text, note) => {
  toast(text)
  expect(overlays.toast).toMatchObject({ text: text.replace(note ?? '', '').trim(), note })
})

it('holds back only what is beside the work, and tells it when asked', async () => {
  const { tell } = await holdToasts(async () => {
    toast('请求超时，请稍后再试', { isAside: true })
    expect(overlays.toast).toBeUndefined()
    toast('请选择人员')
    expect(overlays.toast?.text).toBe('请选择人员')
  }, true)
  tell()
  expect(overlays.toast?.text).toBe('请求超时，请稍后再试')
})
