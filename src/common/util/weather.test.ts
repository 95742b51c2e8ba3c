import { expect, it } from 'vitest'
import { getWeatherIcon } from './weather'

it('has a picture of its own for each of the nine kinds of weather', () => {
  const kinds = [
    ['晴'],
    ['阴'],
    ['多云', '晴间多云'],
    ['强风/劲风', '热带风暴', '强沙尘暴'],
    ['霾', '特强浓雾'],
    ['小雨', '毛毛雨/细雨', '雨', '小雨-中雨'],
    ['阵雨', '中雨', '极端降雨', '中雨-大雨'],
    ['雷阵雨', '雷阵雨并伴有冰雹'],
    ['雨夹雪', '阵雨夹雪', '冻雨', '小雪-中雪'],
  ]
  const icons = kinds.map(texts => new Set(texts.map(getWeatherIcon)))
  expect(icons.map(icon => icon.size)).toEqual(kinds.map(() => 1))
  expect(new Set(icons.flatMap(icon => [...icon])).size).toBe(9)
})
