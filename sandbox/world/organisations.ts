import { settings } from '../../src/settings'

export interface Organisation {
  id: string
  name: string
  parentId: string
  classification: 'UNIT' | 'DEPT' | 'TEAM'
  unitLevel: number
  deptCharacter?: string
  character: string
  /** Ids and names from the province down. */
  path: string
  pathName: string
}

type Plan = [
  name: string,
  classification: Organisation['classification'],
  more?: Partial<Organisation>,
  children?: Plan[],
]

const teams = (place: string): Plan[] => [
  ['安全监察部', 'DEPT', { deptCharacter: 'SAFETY_DEPT' }],
  [
    '配电运检部',
    'DEPT',
    { deptCharacter: 'PRODUCE_DEPT' },
    [
      ['配电一班', 'TEAM'],
      ['配电二班', 'TEAM'],
      ['带电作业班', 'TEAM'],
    ],
  ],
  ['输电运检部', 'DEPT', { deptCharacter: 'PRODUCE_DEPT' }, [[`${place}线路班`, 'TEAM']]],
]

const tree: Plan = [
  '示例省电力公司',
  'UNIT',
  { id: settings.provinceOrganizationId, unitLevel: 1 },
  [
    ['安全监察部', 'DEPT', { deptCharacter: 'SAFETY_DEPT' }],
    ...['云溪', '青岚', '临江', '南屏', '石门', '白沙', '金川', '安平', '东陵'].map((place, at): Plan => [
      `${place}供电公司`,
      'UNIT',
      { id: settings.cityOrganizationIds[at], unitLevel: 2 },
      teams(place),
    ]),
    [
      '示例电力实业公司',
      'UNIT',
      { unitLevel: 2, character: 'COLLECTIVE' },
      [['工程管理部', 'DEPT', { deptCharacter: 'PRODUCE_DEPT' }]],
    ],
  ],
]

export function makeOrganisations(): Organisation[] {
  const all: Organisation[] = []
  const add = ([name, classification, more = {}, children = []]: Plan, above?: Organisation) => {
    const id = more.id ?? `D${String(all.length).padStart(31, '0')}`
    const organisation: Organisation = {
      name,
      classification,
      parentId: above?.id ?? '',
      unitLevel: above?.unitLevel ?? 1,
      character: above?.character ?? 'MAIN',
      ...more,
      id,
      path: above ? `${above.path}/${id}` : id,
      pathName: above ? `${above.pathName}/${name}` : name,
    }
    all.push(organisation)
    for (const child of children) add(child, organisation)
  }
  add(tree)
  return all
}
