/*
 * More queries on groupModel, each limited to one root group and one day through dayRange. They
 * differ in the model and in what they group by.
 */
import { dayRange, groupModel } from './statistics'

// Functions that wait for their page.

export const getHomePlaInspection = (root: string, date: string) =>
  groupModel('PLA_INSPECTION', {
    ROOT_GROUP_ID: root,
    PERIOD: dayRange(date),
    '@groups': 'RISK_LEVEL',
    '@aggregations': 'COUNT,C1,C2,P1,P2,V1,V2',
  })
/**
 * Names three states in one filter, joined by `~`, and asks for no aggregations.
 */
export const getHomePLA_PLAN_CAMERA = (root: string, date: string) =>
  groupModel('PLA_PLAN_CAMERA', {
    ROOT_GROUP_ID: root,
    PERIOD: dayRange(date),
    '@groups': 'CAMERA_TYPE',
    STATE: 'WORKING~FINISHED~NOT_STARTED',
  })
export const getHomePLA_JDX_HASGROUNDWIRE = (root: string, date: string) =>
  groupModel('PLA_JDX_HASGROUNDWIRE', {
    '@groups': 'ROOT_GROUP_ID',
    ROOT_GROUP_ID: root,
    PERIOD: dayRange(date),
  })
