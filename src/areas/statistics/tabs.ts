import type { CountTabs } from '@/components/card/CountPage.vue'
import type { ModelColumn, WordTabs } from './ModelCounts.vue'
import { countedDay } from './planStatistics'

// The tabs above figures, each with the codes that lists of what is counted take.

const tab = (name: string, value: string, words = [name]) => ({ name, value, words })
const ofOthers = '07,15,16,17,19,20'

/** `all` stands for every speciality, where a list has to be told. */
export const specialityTabs = (all = ''): WordTabs => ({
  key: 'specialities',
  field: 'SPECIALITY',
  local: true,
  choices: [
    { name: '全部', value: all },
    tab('输电', '02'),
    tab('变电', '01'),
    tab('配电', '03'),
    tab('营销', '04'),
    tab('基建', '08'),
    tab('通信', '18'),
    tab('信息', '06'),
    tab('后勤', '05'),
    tab('其他', ofOthers, ['调度', '发电', '设计', '制造', '直流', '其他']),
  ],
})
export const specialityColumns = specialityTabs()
  .choices.slice(1)
  .map(({ name, value }): ModelColumn => [name, value])

const risks = ['一级', '二级', '三级', '四级', '五级'].map((name, at) => tab(name, String(at + 1)))
export const riskColumns = risks.map(({ name, value }): ModelColumn => [name, value])
export const riskTabs = (all = ''): WordTabs => ({
  key: 'RISK_LEVEL',
  field: 'RISK_LEVEL',
  local: true,
  choices: [{ name: '全部', value: all }, ...risks],
})

/** Each stands for a day as `countedDay` knows it, which is another date tomorrow. */
export const dayTabs = (...indexes: string[]): CountTabs => ({
  key: 'day',
  choices: indexes.map(value => ({ name: countedDay(value).word, value })),
})
