import { poolState } from '@/areas/people/pool'
import { type Code, type CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { foundOf, listOf, type Result } from '@/common/result'
import type { State } from '@/components/card/fields'
import type { Row } from './materials'

/** An outside company, or one that supervises work. */
export interface Company {
  id: string
  name: string
  shortName?: string
  classification?: Code
  pool?: Code
  legalPerson?: string
  legalPersonIdNumber?: string
  legalPersonPhone?: string
  postalCode?: string
  registeredRegion?: string
  registeredAddress?: string
  registeredCapital?: CodeLike
  creditCode?: string
  establishDate?: string
  ownerOrganizationId?: string
  ownerOrganizationName?: string
  remark?: string
  /** What keeps it from working: codes joined by ",". */
  checkItem?: string
  permitInvalidTime?: string
}

/** The line of a form for the unit that brings the company in. */
export const ownerField = {
  kind: 'organisation',
  label: '引入单位',
  key: 'ownerOrganizationId',
  nameKey: 'ownerOrganizationName',
  // Who comes from outside has no unit to begin with.
  ask: { root: true },
  must: true,
} as const

/** Whether the company may work. */
export const poolOf = ({ pool }: Company): State => poolState({ pool }, { dict: 'OutCompanyPool' })

const pathOf = (part: string, companyId: string) => withQuery(`/quv-otp/companies/${part}`, { companyId })

export const getCompany = async (companyId: string): Promise<Result<Company>> =>
  foundOf(await get<Company | undefined>(pathOf('companyId', companyId)))

/** The server masks these in the record itself. */
export const getUnmasked = async (companyId: string): Promise<Result<Company>> =>
  foundOf(await get<Company | undefined>(pathOf('NotEncrypt/data', companyId)))

/** The papers of one kind that a company has. */
export const getPapers =
  (kind: 'credentials' | 'insurances' | 'training') =>
  async (companyId: string): Promise<Result<Row[]>> =>
    listOf(await get<Row[] | undefined>(pathOf(`companyId/${kind}`, companyId)))
