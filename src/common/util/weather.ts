import { send } from '@/platform/http'
import { settings } from '@/settings'
import { withQuery } from '@/common/httpServiceZQ/query'

interface DayWeather {
  wea: string
  tem: string
  /** The highest and the lowest of the day. */
  tem1?: string
  tem2?: string
  win?: string[]
  win_speed?: string
  date?: string
  week?: string
  weather_icon: string
  wind_direction: string
  wind_level: string
  [member: string]: unknown
}

const kinds: [string, RegExp][] = [
  ['storm', /^(雷阵雨|雷阵雨并伴有冰雹|强雷阵雨)$/],
  ['snow', /雪|^冻雨$/],
  ['drizzle', /^(小雨|毛毛雨\/细雨|雨|小雨-中雨)$/],
  ['rain', /雨/],
  ['fog', /霾|雾/],
  ['wind', /风|沙尘暴/],
  ['overcast', /^阴$/],
  ['cloud', /^(多云|晴间多云)$/],
]
/** The icon of a weather text; clear weather and unknown texts show the sun. */
export const getWeatherIcon = (text: string): string =>
  kinds.find(([, pattern]) => pattern.test(text))?.[0] ?? 'sun'

const first = (text = '') => text.split('转')[0]!

/** The forecast of a city; nothing when the service does not answer. */
export async function getWeatherByCity(city: string): Promise<DayWeather[] | undefined> {
  const { address, key, id } = settings.weather
  const query = { unescape: 1, version: 'v9', appid: id, appsecret: key, city: city.replace('市', '') }
  const answer = await send({ method: 'GET', url: withQuery(`${address}/api`, query) })
  if (!answer.answered || answer.status !== 200) return undefined
  const days = (answer.body as { data?: DayWeather[] } | undefined)?.data
  return days?.map(day => ({
    ...day,
    weather_icon: getWeatherIcon(first(day.wea)),
    wind_direction: day.win?.[0] ?? '',
    wind_level: first(day.win_speed),
  }))
}

export const weatherText = ({ wea, tem }: DayWeather): string => `${wea} ${Math.round(Number(tem))}°C`
