import { personDictionary } from '@/common/businessServiceZQ/dictionary'
import type { FormField } from '@/components/form/fields'
import type { PlanData } from './record'
import { specialityList, ticketCategoryList, workCharacterList, workTypeList } from './rules'
import type { PlanEditor } from './usePlanForm'

/** What kind of work a plan is. Each choice decides what there is to choose from below it. */
export function kindFields({ plan, director, isFixedKind, choose }: PlanEditor): FormField<PlanData>[] {
  /** A repair offers only its own kind, whatever its director is qualified for. */
  const who = () => (isFixedKind.value ? { isFzr: true, specialities: [plan.speciality] } : director.value)
  const offered = <T extends { value: string }>(list: readonly T[], value: string) =>
    isFixedKind.value ? list.filter(entry => entry.value === value) : list
  return [
    {
      kind: 'list',
      label: '专业',
      key: 'speciality',
      must: true,
      options: () => offered(specialityList(who()), plan.speciality),
      dict: 'Speciality',
      changed: () => choose('speciality', plan.speciality),
    },
    {
      kind: 'list',
      label: '作业类型',
      key: 'workType',
      must: true,
      when: () => plan.speciality,
      options: () => offered(workTypeList(who(), plan.speciality), plan.workType),
      dict: 'WorkType',
      changed: () => choose('workType', plan.workType),
    },
    {
      kind: 'list',
      label: '工作性质',
      key: 'workCharacter',
      must: true,
      when: () => plan.speciality && plan.speciality !== '08',
      options: () =>
        isFixedKind.value
          ? personDictionary('WorkCharacter').filter(({ value }) => value === plan.workCharacter)
          : workCharacterList(director.value, plan),
      dict: 'WorkCharacter',
      changed: () => choose('workCharacter', plan.workCharacter),
    },
    {
      kind: 'list',
      label: '票种类型',
      key: 'ticketCategory',
      when: () => plan.speciality === '04',
      options: () => ticketCategoryList(director.value, plan),
      dict: 'TicketCategory',
    },
    {
      kind: 'list',
      label: '项目类型',
      key: 'projectType',
      when: () => plan.speciality,
      options: () => personDictionary('ProjectType'),
    },
  ]
}
