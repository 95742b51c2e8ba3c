/*
 * Registers one trial monitoring page, marked as province, with a menu button.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/taskPaln', {
  taskPaln: { title: '试验监控', buttons: ['菜单'], as: 'province', example: '' },
})
