/*
 * Brings a violator, his violation and the visit that found it together in one flat record, and
 * describes how a card shows that record. `matterOf` does the joining; the head and the fields
 * then read only the flat record.
 */
import { getDictText, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { Code } from '@/common/code'
import type { CardHead, Field } from '@/components/card/fields'
import type { Violation, Violator, Visit } from './record'

/** A violator in a list, with his violation and the visit that found it. */
export interface ViolatorItem {
  violator: Violator
  violation: Violation
  /** A leader's visit is none. */
  inspection?: Visit
}

/** What somebody has to know who acts on it. */
export interface Matter {
  personId?: string
  personName?: string
  deducted?: Code
  fines?: Code
  description?: string
  violationType?: string
  coverGroupName?: string
  inspectionTime?: string
  inspectionType?: string
  [member: string]: unknown
}
/**
 * The violator's members come first, so `id` is his and not the violation's. Without a visit, its
 * three members are undefined.
 */
export const matterOf = ({ violator, violation, inspection = {} }: ViolatorItem): Matter => ({
  ...violator,
  description: violation.description,
  violationType: violation.type,
  coverGroupName: inspection.coverGroupName,
  inspectionTime: inspection.completeTime,
  inspectionType: inspection.type,
})

/**
 * The state is left out of the type, so whoever uses this head has to add one.
 */
export const matterHead: Omit<CardHead<Matter>, 'state'> = {
  kind: ({ inspectionType }) => ({ text: getZQGloPlaDicTitle('InspectionType', inspectionType) }),
  title: ({ description, violationType }) => description || getDictText('ViolationType', violationType),
  // Only the last part of the unit's path is shown: "A/B/C" gives C.
  where: ({ coverGroupName, inspectionTime }) => [coverGroupName?.split('/').at(-1), inspectionTime],
}
export const matterFields: Field<Matter>[] = [
  { label: '违章人', people: ({ personId, personName }) => [{ personId, personName }] },
  { label: '违章程度', key: 'violationType', dict: 'ViolationType' },
  { label: '违章扣分', key: 'deducted' },
  { label: '处罚金额', key: 'fines' },
]
