import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { getInspectors } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { waiting } from '@/common/locationSaveHelper/queue'
import { formatDate } from '@/common/public/dates'
import { listOf } from '@/common/result'
import { personInfo } from '@/common/session'
import { today } from '@/platform/clock'
import { inspectorOf, type Inspector } from './record'

// Inspections that were planned: who carries them out, and which of them wait today.

export interface ServerInspector extends Omit<Inspector, 'id' | 'name'> {
  personId: string
  personName: string
  inspectionType?: string
  planId?: string
}
export interface Assignment {
  id: string
  name: string
  type: string
  inspectors: Inspector[]
}

/** The signed-in person stands first, also when the assignment does not name them. */
export function sortInspectors(listed: ServerInspector[]) {
  const person = personInfo()
  const own = listed.find(each => same(each.personId, person?.id))
  const shown = ({ personId, personName, ...unit }: ServerInspector): Inspector => ({
    ...unit,
    id: personId,
    name: personName,
  })
  return {
    own,
    inspectors: [
      own?.personGroupId ? shown(own) : inspectorOf(person),
      ...listed.filter(each => each !== own).map(shown),
    ],
  }
}

export async function inspectorsOf(inspectionId: string, date = formatDate(today())) {
  const reply = await getInspectors(inspectionId, date)
  return reply.success ? sortInspectors(reply.data as unknown as ServerInspector[]) : undefined
}

/** It was carried out, and waits on the phone to be sent. */
export const queuedFor = (id: string) => waiting('inspection').find(each => each.inspectionDataId === id)
export const isQueued = (id: string): boolean => !!queuedFor(id)

/** Assignments of its day that a visit to this day's work could carry out; `ids` names also those of whom nobody told more. */
export async function openAssignments(
  planId: string,
  date = formatDate(today()),
): Promise<{ ids: string[]; told: Assignment[] } | undefined> {
  const path = withQuery('/quv-pla/persons/personId/inspections', { personId: personInfo()?.id })
  const asked = { date, state: 'NOT_STARTED' }
  const reply = listOf(await get<{ id: string; planId?: string; type?: string }[]>(path, asked))
  if (!reply.success) return undefined
  const open = reply.data.filter(each => same(each.planId, planId))
  const found = await Promise.all(open.map(each => inspectorsOf(each.id, date)))
  const told = open.flatMap((each, at) => {
    const answer = found[at]
    if (!answer) return []
    const type = answer.own?.inspectionType ?? each.type ?? ''
    const name = getZQGloPlaDicTitle('InspectionType', type) || '检查计划'
    return { id: each.id, name, type, inspectors: answer.inspectors }
  })
  return { ids: open.map(({ id }) => id), told }
}
