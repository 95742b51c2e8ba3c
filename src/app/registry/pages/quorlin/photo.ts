/*
 * Registers the picture editor and the photo album, whose select-all button is an object so that
 * it can ask for the left side.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/photo', {
  handwritingPage: { title: '图片编辑', buttons: ['清除', '保存'], example: 'itemStr=none' },
  photograph: {
    title: '随手拍相册',
    buttons: ['help', 'selectPhotos', { name: '全选', float: 'left' }],
    example: 'type=1',
  },
})
