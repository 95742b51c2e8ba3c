import { computed, ref, watch } from 'vue'
import type { PersonInfo } from '@/common/session/personInfo'
import { remoteKinds, remoteSource, roleOf, sourceOf } from './kinds'
import type { InspectionForm } from './record'

/** What kind of inspection it is, from who inspects, what was assigned and how it is seen. */
export function useKind(form: InspectionForm, person: PersonInfo | undefined, opened?: string) {
  const role = computed(() => roleOf(person ?? {}, form))
  const assignedType = ref('')
  /** The kind to begin with. What was chosen already stays. */
  function settleKind(assigned = assignedType.value) {
    assignedType.value = assigned
    form.type ||=
      form.dataSource === remoteSource ? 'BY_FAR' : roleOf(person ?? {}, { id: form.id, type: assigned }).type
  }
  watch(
    () => sourceOf(form.imageList, opened),
    source => {
      // What was chosen for it stays, also after the app ended.
      if (source === form.dataSource) return
      form.dataSource = source
      // A live picture makes the inspection a remote one, until it is taken out.
      const isRemote = remoteKinds.includes(form.type)
      if (source === remoteSource || (source === 'APP' && isRemote)) {
        form.type = ''
        settleKind()
      }
    },
    { immediate: true },
  )
  return { role, assignedType, settleKind }
}
