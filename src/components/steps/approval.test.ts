/*
 * Checks how the activities and tasks of a process become steps, and which refusal is told, once
 * for a process that goes on and once for one that has ended.
 */
import { expect, it } from 'vitest'
import { refusalOf, stepsOf } from './approval'

/**
 * The ids are numbers here while activities may hold them as text: "1" has to find 1.
 */
const task = (id: number, operation?: string, msg?: string) => ({ id, variableMap: { operation, msg } })

it('tells who decided what, and where the process stands', () => {
  const open = {
    activityInfos: [
      { activityName: '提交', taskId: '1', users: [{ name: '甲', photoId: 'f' }], endTime: 't' },
      { activityName: '初审', taskId: 2, users: [{ name: '乙' }, { name: '丙' }] },
      { activityName: '终审', taskId: '9' },
    ],
    taskInfos: [task(1, '同意', '符合要求'), task(2)],
  }
  // The second step has a task without a decision, the third has no task and so no operation.
  expect(stepsOf(open).map(step => [step.name, step.operation, step.remark, step.mark])).toEqual([
    ['甲', '审核通过', '符合要求', 'passed'],
    ['乙/丙', '审核中', '', 'passed'],
    ['无', '', '', 'current'],
  ])
  const ended = {
    activityInfos: [{ taskId: 1 }, { activityType: 'endEvent' }],
    taskInfos: [task(1, '拒绝', '缺少记录')],
  }
  expect([refusalOf(open), refusalOf(ended)]).toEqual(['', '驳回：缺少记录'])
  // The end event has no decision of its own and takes over the refusal before it.
  expect(stepsOf(ended).map(step => step.mark)).toEqual(['refused', 'refused'])
})
