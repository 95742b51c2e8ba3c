import { expect, it, vi } from 'vitest'
import { personDictionaries, planDictionaries } from '../../../../sandbox/world/dictionaries'
import { getKeyWorld, readByMessage } from './place'
import { planOf, type PlanData } from './record'

vi.mock('@/common/businessServiceZQ/dictionary', () => ({
  dictionary: (name: string) => planDictionaries[name] ?? personDictionaries[name] ?? [],
  personDictionary: (name: string) => personDictionaries[name] ?? planDictionaries[name] ?? [],
}))
const {
  choices,
  nameOf,
  keepKind,
  renamed,
  showsName,
  specialityList,
  ticketCategoryList,
  voltageIn,
  workCharacterList,
  workTypeList,
} = await import('./rules')

const values = (list: readonly { value: string }[]) => list.map(entry => entry.value)
const qualified = { isFzr: true, specialities: ['03', '99', '02'] }
const simple = { isFzr: false, specialities: ['02', '08'] }

it('offers what the director may direct', () => {
  expect(values(specialityList(qualified))).toEqual(['03', '02'])
  expect(values(specialityList(simple))).toEqual(['01', '02', '03', '04', '15'])
  expect(values(workTypeList(qualified, '03'))).toContain('0305')
  expect(values(workTypeList(simple, '03'))).toEqual(['0301', '0302', '0303'])
  expect(workTypeList(simple, '08')).toEqual([])
})

it('offers work characters and tickets by work type, director and origin', () => {
  const plan = planOf({ speciality: '03', workType: '0301', dataSource: 'QUV' })
  expect(values(workCharacterList(qualified, plan))).toContain('01')
  expect(values(workCharacterList(simple, plan))).not.toContain('01')
  expect(values(workCharacterList(simple, { ...plan, dataSource: 'NEWKRD' }))).toContain('01')
  const marketing = planOf({ speciality: '04', workType: '0401', workCharacter: '02' })
  expect(values(workCharacterList(simple, marketing))).toEqual(['01', '02', '03'])
  expect(ticketCategoryList(simple, marketing).length).toBeGreaterThan(0)
  expect(ticketCategoryList(simple, { ...marketing, workCharacter: '' })).toEqual([])
})

it('begins the lists below anew when one above changes', () => {
  const plan = planOf({ speciality: '04', workType: '0401', workCharacter: '02', ticketCategory: '01' })
  choices.speciality(plan, '03', qualified)
  expect([plan.workType, plan.workCharacter, plan.ticketCategory]).toEqual(['0301', '', ''])
})

it('keeps the kind of work that another director may direct too', () => {
  const kindFor = (director: typeof simple) => {
    const plan = planOf({ speciality: '03', workType: '0305', workCharacter: '01' })
    keepKind(plan, director)
    return [plan.speciality, plan.workType, plan.workCharacter]
  }
  expect(kindFor({ isFzr: true, specialities: ['02', '03'] })).toEqual(['03', '0305', '01'])
  expect(kindFor(simple)).toEqual(['03', '0301', ''])
  expect(kindFor({ isFzr: true, specialities: ['02'] })).toEqual(['02', '0201', ''])
})

const described = {
  location: '东线',
  content: '消缺',
  speciality: '03',
  workType: '0301',
  workCharacter: '01',
}
it.each<[string, Partial<PlanData>, string, boolean]>([
  ['by place and content', {}, '东线消缺', true],
  ['hidden for patrols', { workCharacter: '02', workType: '0305' }, '东线消缺', false],
  ['left to the user for a relocation', { relocation: true }, '', true],
  ['left to the user for other types', { workType: '0305' }, '', true],
  ['not asked for before the kind is known', { workCharacter: '' }, '东线消缺', false],
])('names the work: %s', (_, change, name, shown) => {
  const plan = { ...planOf(described), ...change }
  expect([nameOf(plan), showsName(plan)]).toEqual([name, shown])
})

it('keeps a name that the user typed, unless another one follows from the fields', () => {
  const plan = planOf({ ...described, workType: '0305', plaAbstract: '配网改造一期' })
  expect(renamed(plan, '').name).toBe('配网改造一期')
  expect(renamed({ ...plan, workType: '0301' }, '').name).toBe('东线消缺')
  expect(renamed({ ...plan, workType: '0301', workCharacter: '04' }, '东线消缺').name).toBe('配网改造一期')
  expect(renamed({ ...plan, workType: '0301', workCharacter: '02' }, '东线消缺').name, 'unseen').toBe(
    '东线消缺',
  )
  expect(renamed({ ...plan, plaAbstract: '东线消缺', relocation: true }, '东线消缺').name).toBe('')
  const long = renamed({ ...plan, workType: '0301', content: '长'.repeat(600) }, '')
  expect([long.name.length, long.isTooLong]).toEqual([500, true])
})

it('finds the voltage that stands last in the list', () => {
  expect(voltageIn('云溪变 110kV 东线')).toBe('32')
  expect(voltageIn('东线')).toBeUndefined()
})

it('reads the work place from a paper form, a message or another system', () => {
  const at = (words: string, left: number, top: number) => ({
    words,
    location: { left, top, width: 80, height: 20 },
  })
  const paper = [
    at('工作票', 0, 0),
    at('工作地点：', 0, 50),
    at('云溪镇', 100, 48),
    at('1号台区', 200, 52),
    at('别处', 100, 90),
  ]
  expect(getKeyWorld(paper)).toBe('云溪镇1号台区')
  expect(readByMessage('故障地址：河口村3号，联系人：李')).toBe('河口村3号')
  expect(getKeyWorld([{ words: '报修地址：河口村' }, { words: '5号接单时间 08:00' }])).toBe('河口村5号')
  expect(getKeyWorld([{ words: '无关' }])).toBe('')
})
