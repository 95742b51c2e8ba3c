/*
 * Registers one page of workers with help and filter buttons.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/operators', {
  operators: { title: '作业人员', buttons: ['help', 'filter'] },
})
