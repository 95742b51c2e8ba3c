import type { Code } from '@/common/code'
import type { PageHandle } from '@/platform/pages'

/** An outside person as the list for teams has them. */
export interface PersonSelectItem {
  id: string
  name: string
  sex?: Code
  userAccount?: string
  birthDate?: string
  credentialTypes?: string[]
  tctpTitles?: string[]
  groupName?: string
  currentDeducted?: number
  currentYearDeducted?: number
  pool?: string
  discriminator?: string
  groupsProject?: boolean
}

/** A member that a team has already. */
export interface Member {
  personId: string
  personName?: string
}

export interface MemberChanges {
  added: PersonSelectItem[]
  /** Ids of persons who were members before. */
  removed: string[]
}

/** Lets the user change who belongs to a team or a group; nothing when the page was left. */
export const pickMembers = (
  page: PageHandle,
  members: Member[],
  /** Ticked as well: they were chosen before, and could not be added. */
  begun: PersonSelectItem[] = [],
): Promise<MemberChanges | undefined> =>
  page.open<MemberChanges>('pages/comm/addPersonnel', {
    old: members.map(({ personId, personName }) => ({ personId, personName })),
    begun,
  })

export const changesOf = (members: Member[], chosen: PersonSelectItem[]): MemberChanges => ({
  added: chosen.filter(({ id }) => !members.some(member => member.personId === id)),
  removed: members
    .map(member => member.personId)
    .filter(personId => !chosen.some(({ id }) => id === personId)),
})
