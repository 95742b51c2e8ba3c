import { today } from '@/platform/clock'

/** In years, as the calendar counts them. */
export const ageOf = (birthDate: string | undefined): number | '' =>
  birthDate ? today().getFullYear() - Number.parseInt(birthDate) : ''
