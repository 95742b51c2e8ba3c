import { openRoute, refuse, type Call } from '../server/routes'
import { addressAt, find, fromGcj02 } from '../world/city'
import { cityStyle } from '../world/cityMap'

// What stands for the map service: its map, its coordinates, addresses and places.

const granted = ({ query }: Call) => query.token === 'map' || refuse(401, '地图服务未登录')
const pointsIn = (text = '') =>
  text.split(';').map(pair => {
    const [longitude = NaN, latitude = NaN] = pair.split(',').map(Number)
    return Number.isNaN(longitude + latitude) ? refuse(400, '坐标错误') : ([longitude, latitude] as const)
  })
const addressOf = (text?: string) => {
  const addressComponent = addressAt(pointsIn(text)[0]!)
  const { city, district, address } = addressComponent
  return { formattedAddress: `示例省${city}${district}${address}`, addressComponent }
}

openRoute('GET', '/sandbox/map/style', () => cityStyle)
openRoute('GET', '/sandbox/map/token', () => ({ token: 'map' }))
openRoute('GET', '/sandbox/map/convert', call => {
  granted(call)
  return { points: pointsIn(call.query.points).map(fromGcj02) }
})
openRoute('GET', '/sandbox/map/address', call => {
  granted(call)
  return addressOf(call.query.location)
})
openRoute('GET', '/sandbox/map/location', call => {
  granted(call)
  const location = find(call.query.address ?? '')
  return location ? { location, addressComponent: addressAt(location) } : {}
})
openRoute('GET', '/sandbox/regeo', ({ query }) => ({
  regeocode: { formatted_address: addressOf(query.location).formattedAddress },
}))
