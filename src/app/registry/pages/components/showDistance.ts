import { pagesIn } from '../../entry'

export default pagesIn('components/showDistance', {
  distanceMap: { title: '地图展示' },
  distanceMapH5: {},
})
