export { default as PlanForm } from './PlanForm.vue'
export type { Mode } from './record'
