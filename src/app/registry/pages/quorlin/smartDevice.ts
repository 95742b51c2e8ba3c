/*
 * Registers one supervision video page, marked as leader, with an add button.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/smartDevice', {
  superviseVideo: { title: '监督视频', pullDown: true, buttons: ['添加'], as: 'leader' },
})
