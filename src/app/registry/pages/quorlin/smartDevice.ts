import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/smartDevice', {
  superviseVideo: { pullDown: true, buttons: ['添加'] },
})
