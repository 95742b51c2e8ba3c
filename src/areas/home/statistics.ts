/*
 * Builds the queries for the statistics service. Each exported query names a model and its filters
 * and passes them to groupModel, which puts them all into the address of one quiet GET. The caller
 * gets the reply as it comes, so failures are for the caller to handle.
 */
import { get } from '@/common/httpServiceZQ'
import { dealZqTime } from '@/common/public/dates'

/** Rows of the statistics service, and their totals. */
export interface GroupModel {
  summaryRow?: Record<string, number | string>
  eachTables?: { name?: string; rows?: Record<string, unknown>[] }[]
  rows?: Record<string, unknown>[]
}

/**
 * One day as a range with equal ends: 2026-12-22 becomes 20261222~20261222.
 */
export const dayRange = (date: string) => `${dealZqTime(date)}~${dealZqTime(date)}`
/** Empty members travel too: without any groups the service answers with the totals alone. */
export const groupModel = (name: string, more: Record<string, string>) =>
  get<GroupModel>(
    `/quv-sl/sl/name/group_model/data?${new URLSearchParams({ name, ...more }).toString()}`,
    {},
    { quiet: true },
  )

/**
 * Empty `groups` makes the aggregations empty as well, which asks for the totals alone.
 */
export const getHomeGroupModelData = (root: string, date: string, groups: string, state: string) =>
  groupModel('PLA_PLAN', {
    ROOT_GROUP_ID: root,
    PERIOD: dayRange(date),
    '@groups': groups,
    STATE: state,
    '@aggregations': groups && 'COUNT,WORKER_COUNT',
  })
/**
 * `time` travels as given, not through dayRange, so the caller brings it in the form the model
 * expects.
 */
export const getHomeWholeWorkData = (root: string, time: string, state: string) =>
  groupModel('PLA_PLAN_WHOLE', { ROOT_GROUP_ID: root, TIME: time, STATE: state, '@groups': 'ROOT_GROUP_ID' })
export const getNewHomePlaInspection = (org: string, date: string) =>
  groupModel('PLA_INSPECTION', {
    ROOT_GROUP_ID: org,
    DATE_: dayRange(date),
    '@groups': 'TYPE,STATE,RISK_LEVEL',
    '@aggregations': 'COUNT,VIOLATION_COUNT',
    PLANNED: 'true',
  })
export const getNewHomePlaInspectionIllegal = (org: string, date: string) =>
  groupModel('PLA_VIOLATION', {
    ROOT_GROUP_ID: org,
    DATE_: dayRange(date),
    '@groups': 'RISK_LEVEL,INSPECTION_TYPE',
    '@aggregations': 'COUNT',
    INSPECTION_TYPE: 'BY_SELF~BY_SAFETY',
  })
