import { codeText, type CodeLike } from '@/common/code'

/** A person as the servers name them in records: one pair of members or the other. */
export interface Person {
  id?: CodeLike
  personId?: CodeLike
  name?: string
  personName?: string
}

/** Whose archives can be opened. A record may know the person without the name. */
export const linksOf = (people: readonly Person[]): { id: string; name: string }[] =>
  people
    .map(person => ({
      id: codeText(person.id || person.personId),
      name: person.name || person.personName || '',
    }))
    .filter(({ id, name }) => id || name)
    .map(({ id, name }) => ({ id, name: name || '无姓名' }))
