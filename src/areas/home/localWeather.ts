/*
 * Goes from position to address to city to weather, each step only if the one before gave
 * something. A caller gets undefined whichever step fell short.
 */
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { addressOf } from '@/common/util/addresses'
import { cityOf, getPosition } from '@/common/util/positions'
import { getWeatherByCity, weatherText } from '@/common/util/weather'

export interface LocalWeather {
  city: string
  icon: string
  text: string
}

/** The weather where the user is; nothing when place or weather can't be found out. */
export async function localWeather(): Promise<LocalWeather | undefined> {
  if (getNetStateIsOffline_sync()) return undefined
  const fix = await getPosition()
  const place = fix.success ? await addressOf(fix.data) : undefined
  const city = place && cityOf(place.location)
  // Without a city no weather is asked for; the empty list then leaves now undefined.
  const [now] = (city && (await getWeatherByCity(city))) || []
  return city && now ? { city, icon: now.weather_icon, text: weatherText(now) } : undefined
}
