import { ref } from 'vue'
import { same } from '@/common/code'
import { inspectorsOf, isQueued, openAssignments, type Assignment } from './assignments'
import { inspectorOf, unitOf, type InspectionForm, type Inspector } from './record'

/** The planned inspection that is carried out, and those that could be. */
export function useAssignments(
  form: InspectionForm,
  person: Parameters<typeof inspectorOf>[0],
  settleKind: (assigned?: string) => void,
  isUnanswered: () => boolean,
) {
  const assignments = ref<Assignment[]>([])

  /** They inspect for their own unit until another is chosen. */
  function setInspectors(inspectors: Inspector[]) {
    const isOwn = same(form.personGroupId, form.inspectors[0]?.personGroupId)
    form.inspectors = inspectors
    if (isOwn) Object.assign(form, unitOf(inspectors[0]!))
  }

  /** False when the server did not tell who was assigned. */
  async function loadAssignment(date?: string): Promise<boolean> {
    if (!form.id) return true
    const found = await inspectorsOf(form.id, date)
    if (!found) return false
    setInspectors(found.inspectors)
    form.planId ||= found.own?.planId ?? ''
    settleKind(found.own?.inspectionType)
    return true
  }

  async function findAssignments(date?: string): Promise<void> {
    const open = await openAssignments(form.planId, date)
    if (!open) return
    assignments.value = open.told.filter(each => !isQueued(each.id))
    // The chosen one may have been carried out meanwhile.
    if (form.id && !isUnanswered() && !open.ids.some(id => same(id, form.id))) choose()
  }

  function choose(assignment?: Assignment) {
    form.id = assignment?.id ?? ''
    form.type = ''
    setInspectors(assignment?.inspectors ?? [inspectorOf(person)])
    settleKind(assignment?.type ?? '')
  }
  return { assignments, setInspectors, loadAssignment, findAssignments, choose }
}
