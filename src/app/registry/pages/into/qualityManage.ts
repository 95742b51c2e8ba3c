import { pagesIn } from '../../entry'

export default pagesIn('pages/into/qualityManage', {
  feedback: { buttons: ['新建'] },
})
