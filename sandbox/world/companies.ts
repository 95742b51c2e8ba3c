import type { World } from '.'
import type { Row } from './workflow'

const outside: [name: string, classification: string, pool: string][] = [
  ['恒立电力工程公司', 'CONSTRUCTION', 'WORKING'],
  ['宏远电力建设公司', 'CONSTRUCTION', 'FREELY'],
  ['诚达劳务公司', 'LABOUR', 'WORKING'],
  ['中云电气设备公司', 'MANUFACTURER', 'WORKING'],
  ['华安开关制造公司', 'MANUFACTURER', 'FREELY'],
  ['正信工程监理公司', 'SUPERVISION', 'WORKING'],
]
/** Companies that work for the grid company; K1 employs the outside people. */
export const outsideCompaniesOf = (world: World): Row[] =>
  world.part('outsideCompanies', () =>
    outside.map(([name, classification, pool], at) => ({
      id: `K${at + 1}`,
      name,
      shortName: name.slice(0, 2),
      classification,
      pool,
    })),
  )

const supervising = ['正信工程监理公司', '方圆电力监理公司', '明鉴工程咨询公司']
export const supervisionCompaniesOf = (world: World): Row[] =>
  world.part('supervisionCompanies', () => supervising.map((name, at) => ({ id: `J${at + 1}`, name })))

const projects: [name: string, type: string][] = [
  ['110kV 变电站综合自动化改造', '01'],
  ['10kV 线路绝缘化改造', '01'],
  ['配电台区增容', '01'],
  ['主变压器大修', '02'],
  ['输电线路杆塔大修', '02'],
  ['新建 35kV 输变电工程', '03'],
]
/** More than one page of them. */
export const projectsOf = (world: World): Row[] =>
  world.part('projects', () =>
    ['云溪', '青岚', '临江', '南屏'].flatMap((place, city) =>
      projects.map(([name, type], at) => ({
        id: `E${city}${at}`,
        primaryUnit: `${place}供电公司`,
        minorUnit: '配电运检部',
        projectName: `${place}${name}`,
        projectCode: `18${city + 1}0${type}24${String(at + 1).padStart(4, '0')}`,
        completionTime: String(2026 + (at % 3)),
        type,
        plaAbstract: `${place}${name}工程施工`,
      })),
    ),
  )
