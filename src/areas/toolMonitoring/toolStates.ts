import type { State, Tone } from '@/components/card/fields'

/** The states of the tool server come as words. */
const tones: Readonly<Record<string, Tone>> = {
  可使用: 'good',
  使用中: 'busy',
  巡视异常: 'bad',
  超期未检: 'bad',
  待试验: 'warn',
  试验中: 'busy',
  待配发: 'warn',
  已配发: 'busy',
  待报废: 'bad',
  报废出库: 'bad',
  新品待分拣: 'warn',
  即将到期: 'warn',
}
export const stateOf = (text: string): State => ({ text, tone: tones[text] })
