import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/photo', {
  handwritingPage: { buttons: ['清除', '保存'] },
  photograph: { buttons: ['help', 'selectPhotos', { name: '全选', float: 'left' }] },
})
