import type { PlanCamera } from '@/common/businessServiceZQ/equipment'
import { codeText, same, type CodeLike } from '@/common/code'
import type { MediaItem } from '@/common/media'

/** 0 new plan, 1 edit, 2 audit of a new plan, 3 audit of a change, 4 low-voltage repair */
export type Mode = '0' | '1' | '2' | '3' | '4'
export const isAudit = (mode: Mode): boolean => mode === '2' || mode === '3'

export interface DailyRisk {
  /** "yyyy-MM-dd" */
  effectiveTime: string
  effectiveTimes?: string
  effectiveTimeStr?: string
  riskLevel: number
  proceduresIds: string[]
  isHighRisk: boolean
}

/** Somebody who must be present on a day. */
export interface Inspector {
  personId: string
  name: string
  /** "yyyy-MM-dd" */
  inspectDate: string
}

export interface Named {
  id: string
  name: string
}

const texts = [
  'id',
  'beginTime',
  'endTime',
  'location',
  'content',
  'plaAbstract',
  'directorId',
  'directorName',
  'declareGroupId',
  'declareGroupName',
  'speciality',
  'workType',
  'workCharacter',
  'ticketCategory',
  'projectType',
  'projectCode',
  'projectName',
  'gridRiskLevel',
  'environmentRisk',
  'voltage',
  'electricMode',
  'signerId',
  'signerTxt',
  'equipmentOwnerId',
  'equipmentOwnerPathName',
  'managementUnitId',
  'managementUnitName',
  'constructionUnitId',
  'constructionUnitName',
  'subOrganizationId',
  'subOrganizationName',
  'supervisionUnitId',
  'supervisionUnitName',
  'remark',
  'dataSource',
  'creatorId',
] as const
export type TextMember = (typeof texts)[number]

export const flags = ['rushRepair', 'relocation', 'otherExternalPlan'] as const
export type Flag = (typeof flags)[number]

/** What the plan form works on. The plan's own level is not kept: it follows from its days. */
export interface PlanData extends Record<TextMember, string>, Record<Flag, boolean> {
  personNameList: Named[]
  /** Ids of the risks that came with the plan; they go back unchanged. */
  riskIds: string[]
  cameras: PlanCamera[]
  dailyRisks: DailyRisk[]
  inspectors: Inspector[]
  tmopId: MediaItem[]
  surveyRecordId: MediaItem[]
}

/** The members of a stored record that the form knows, in the form's own shapes. */
export const planOf = (record: Record<string, unknown> = {}): PlanData => ({
  ...(Object.fromEntries(texts.map(name => [name, codeText(record[name] as CodeLike)])) as Record<
    TextMember,
    string
  >),
  ...(Object.fromEntries(flags.map(name => [name, same(record[name] as CodeLike, true)])) as Record<
    Flag,
    boolean
  >),
  gridRiskLevel: codeText(record.gridRiskLevel as CodeLike) || '09',
  personNameList: [],
  riskIds: [],
  cameras: [...((record.cameras as PlanCamera[] | undefined) ?? [])],
  dailyRisks: [],
  inspectors: [],
  tmopId: [],
  surveyRecordId: [],
})

/** File ids come as one text or as a list. */
export const fileIdsOf = (value: unknown): string[] =>
  [value].flat().filter((id): id is string => typeof id === 'string' && id !== '')
