/*
 * Registers two map pages fed by one JSON `data` parameter; the examples give coordinates as
 * numbers for one, strings for the other.
 */
import { pagesIn } from '../../entry'

export default pagesIn('components/showDistance', {
  distanceMap: {
    title: '地图展示',
    example: 'data={"lng1":112.1635,"lat1":28.1674,"lng2":112.1156,"lat2":28.2062,"distance":6398}',
  },
  distanceMapH5: {
    title: '地图展示',
    example:
      'data={"lng1":"112.1635","lat1":"28.1674","lng2":"112.1156","lat2":"28.2062","distance":6398.2,"signCoordinateSource":"负责人打卡位置"}',
  },
})
