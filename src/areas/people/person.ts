import { getUserInfo } from '@/common/businessServiceZQ/account'
import { getZQGlobalDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { Code, CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { done, listOf, type Result } from '@/common/result'
import { today } from '@/platform/clock'

/** A record whose members only its table of fields knows. */
export type Row = Record<string, unknown>

export interface Person extends Row {
  id: string
  name?: string
  userAccount?: string
  sex?: Code
  birthDate?: string
  photoId?: string
  /** Codes joined by "|". */
  speciality?: string
  discriminator?: 'MAIN_PERSON' | 'OUT_PERSON' | 'SERVICE_PERSON' | 'DESIGN_PERSON'
  pool?: string
  qrCode?: string
  /** What still keeps the person from working: codes joined by ",". */
  checkItem?: string
}

export const getPerson = getUserInfo as (personId: string) => Promise<Result<Person>>

export const isMain = ({ discriminator }: Person): boolean => discriminator === 'MAIN_PERSON'

/** In years, as the calendar counts them. */
export const ageOf = (birthDate: string | undefined): number | '' =>
  birthDate ? today().getFullYear() - Number.parseInt(birthDate) : ''

/** Whoever builds belongs to a project. */
export const hasProject = ({ speciality = '' }: { speciality?: string }): boolean => speciality.includes('08')

/** Some records hold the word in place of the code. */
export const sexOf = ({ sex }: { sex?: CodeLike }): CodeLike => getZQGlobalDicTitle('Sex', sex) || sex

const ask = <T>(path: string, personId: string) => get<T | null | undefined>(withQuery(path, { personId }))

/** The records of one kind that belong to a person. */
export const getList =
  <R = Row>(path: string) =>
  async (personId: string): Promise<Result<R[]>> =>
    listOf(await ask<R[]>(path, personId))

/** Where a person has one such record at most. */
export const getOne =
  <R = Row>(path: string) =>
  async (personId: string): Promise<Result<R[]>> => {
    const reply = await ask<R>(path, personId)
    return reply.success ? done(reply.data ? [reply.data] : []) : reply
  }

export const partOf = (part: string): string => `/quv-otp/persons/personId/${part}`
