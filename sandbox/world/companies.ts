/*
 * Supplies the outside companies, the supervision companies and the projects of the invented
 * world, and registers the code tables that company pages use. Each list is built through
 * world.part on first request and is the same array afterwards, so changes to its rows last as
 * long as the world does. Ids come from positions in the tables here, so new entries belong at the
 * end. Every outside company gets its own deep copy of the shared papers; without it an edit to
 * one would show in all.
 */
import type { World } from '.'
import { addDictionaries } from './dictionaries'
import type { Row } from './workflow'

// Runs on import and throws if the person service already has a table of one of these names.
addDictionaries('person', {
  CompanyCredentialType:
    'BUSINESS_LICENSE 营业执照;LEGAL_REPRESENTATIVE_LICENSE 法人代表资格证书;SAFETY_PRODUCTION_LICENSE 安全生产许可证;DECORATION_QUALIFICATION 承装修试资质;CONSTRUCTION_BUSINESS_LICENSE 建筑企业资质;LABOR_SUBCONTRACT_LICENSE 劳务分包资质;OTHER_QUALIFICATIONS 其他资质',
  CompanyTrainingRole: 'ENTERPRISE 企业负责人;ENGINEERING 项目负责人;SECURITY 安全管理人员',
  CompanyCheckItem: 'CREDENTIAL_EXPIRED 资质已过期;INSURANCE_EXPIRED 保险已过期',
})

/**
 * Gives ids of 32 characters. Credentials count from 0, insurances from 10 and trainings from 20,
 * so the three groups stay apart while each has at most ten papers.
 */
const file = (number: number) => `a7${String(number).padStart(30, '0')}`
/** What a company hands in with its application. */
export const companyPapers = {
  credentials: ['BUSINESS_LICENSE', 'LEGAL_REPRESENTATIVE_LICENSE', 'SAFETY_PRODUCTION_LICENSE'].map(
    (type, at) => ({
      type,
      qualificationCertificateNo: `9943010${at}`,
      validityDate: '2031-06-30',
      attachmentId: file(at),
    }),
  ),
  insurances: ['2025-11-30', '2027-11-30'].map((validityDate, at) => ({
    name: '安澜财险',
    code: `AZ2026000${at}`,
    amount: '500',
    validityDate,
    attachmentIds: [file(10 + at)],
  })),
  trainings: ['ENTERPRISE', 'ENGINEERING', 'SECURITY'].map((role, at) => ({
    role,
    name: ['马建国', '罗志', '方敏'][at],
    idNumber: `99010119800101001${at}`,
    contactPhone: `1380000000${at}`,
    code: `PX20260${at}`,
    validityDate: '2028-03-15',
    attachmentId: file(20 + at),
  })),
}

/**
 * The pool also decides the check: FREELY companies get CREDENTIAL_EXPIRED as their checkItem, the
 * others an empty one.
 */
const outside: [name: string, classification: string, pool: string][] = [
  ['恒立电力工程公司', 'POWER', 'WORKING'],
  ['宏远电力建设公司', 'POWER', 'FREELY'],
  ['诚达劳务公司', 'OTHER', 'WORKING'],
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
      legalPerson: '马建国',
      legalPersonIdNumber: '990101197003040011',
      legalPersonPhone: '13800000001',
      postalCode: '430000',
      registeredRegion: '云溪市',
      registeredAddress: '云溪市滨江路 18 号',
      registeredCapital: '5000',
      creditCode: `9143010000000000${at + 10}`,
      establishDate: '2012-05-18',
      ownerOrganizationId: world.organisations[1]?.id,
      ownerOrganizationName: world.organisations[1]?.name,
      permitInvalidTime: '2027-06-30',
      checkItem: pool === 'FREELY' ? 'CREDENTIAL_EXPIRED' : '',
      ...structuredClone(companyPapers),
    })),
  )

/**
 * These ids start with J and the outside ones with K, so 正信工程监理公司 is K6 in one list and J1 in the
 * other.
 */
const supervising = ['正信工程监理公司', '方圆电力监理公司', '明鉴工程咨询公司']
export const supervisionCompaniesOf = (world: World): Row[] =>
  world.part('supervisionCompanies', () => supervising.map((name, at) => ({ id: `J${at + 1}`, name })))

/**
 * Repeated for four places, which makes 24 rows. The fourth project of the second place has the id
 * E13, the code 182002240004 and the completion time 2026, since 3 % 3 is 0.
 */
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
