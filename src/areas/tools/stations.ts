/*
 * Describes a store and how a card shows it: its name as the title, then lines that read a member
 * by key or compute their text.
 */
import type { Code } from '@/common/code'
import { codeText } from '@/common/code'
import type { CardHead, Field } from '@/components/card/fields'
import { stationProfessionalType, stationType } from './wmqDicts'

/** A store of safety tools. */
export interface Station {
  id: Code
  /** What people know it by. */
  code?: string
  name?: string
  type?: Code
  professional?: Code
  orgPath?: string
  principalName?: string
  inspectionTime?: string
  locationByName?: string
  locationTime?: string
}

export const stationHead: CardHead<Station> = { title: ({ name }) => name }
/**
 * Professional and type are codes: codeText makes them text before the lookup, which gives
 * undefined for a code its table lacks.
 */
export const stationFields: Field<Station>[] = [
  { label: '库房ID', key: 'code' },
  { label: '负责人', key: 'principalName' },
  { label: '库房专业', value: ({ professional }) => stationProfessionalType[codeText(professional)] },
  { label: '库房类型', value: ({ type }) => stationType[codeText(type)] },
  { label: '班组名称', key: 'orgPath' },
  { label: '上次巡视时间', key: 'inspectionTime' },
]
