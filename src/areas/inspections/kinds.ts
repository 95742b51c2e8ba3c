import { dictionary, type DictionaryEntry } from '@/common/businessServiceZQ/dictionary'
import { same, type CodeLike } from '@/common/code'
import type { MediaItem } from '@/common/media'
import type { PersonInfo } from '@/common/session/personInfo'

const ownCheck = 'BY_PANGTSA'
type Role = Pick<PersonInfo, 'isSafetyRole' | 'isTeamPeople'>

/** A team's check of itself keeps its violations apart from those of all others. */
export const groupOfKind = (type: CodeLike): 'own' | 'others' => (same(type, ownCheck) ? 'own' : 'others')

const isOwnTeam = (person: Role) => !person.isSafetyRole && !!person.isTeamPeople

/** Kinds that need a live picture. */
export const remoteKinds = ['BY_VIDEO', 'BY_FAR']
export const remoteSource = 'APP_BY_FAR'

/** A photo from a live picture tells where the inspection comes from, else the way in which the page was opened. */
export const sourceOf = (photos: readonly MediaItem[], opened = ''): string =>
  photos.findLast(photo => photo.InspectionSource)?.InspectionSource || opened || 'APP'

export const inspectionLevels = () => dictionary('InspectionLevel').filter(entry => entry.name !== '监理')
export const levelNamed = (name: string): string | undefined =>
  inspectionLevels().find(entry => entry.name === name)?.value

/** The kinds of inspection that a person may record, with the one that was assigned. */
export function kindsFor(
  person: Role,
  dataSource: string,
  all: readonly DictionaryEntry[],
  assigned = '',
): DictionaryEntry[] {
  if (isOwnTeam(person)) return all.filter(({ value }) => [ownCheck, 'BY_SELF'].includes(value))
  const left = [
    ownCheck,
    ...(person.isSafetyRole ? ['BY_SELF'] : ['BY_SAFETY', 'BY_STRAIGHT']),
    ...(dataSource === 'APP' ? remoteKinds : []),
  ]
  return all.filter(({ value }) => value === assigned || !left.includes(value))
}

/** The kind to begin with, and what the page is called. */
export function roleOf(
  person: Role,
  { id, type }: { id: string; type: string },
): { type: string; title: string; inspectors: string } {
  if (isOwnTeam(person)) return { type: ownCheck, title: '自查自纠', inspectors: '检查人员' }
  if (person.isSafetyRole) {
    const present = id && type === 'BY_SELF'
    return {
      type: type || 'BY_SAFETY',
      title: present ? '执行到岗到位' : id ? '执行督查督纠' : '督查督纠',
      inspectors: present ? '到岗到位人员' : '检查人员',
    }
  }
  return { type: type || 'BY_SELF', title: id ? '执行到岗到位' : '到岗到位', inspectors: '到岗到位人员' }
}
