/*
 * Registers one device monitoring page that takes an id.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/monitor', {
  monitor: { title: '设备监控', example: 'id=X1' },
})
