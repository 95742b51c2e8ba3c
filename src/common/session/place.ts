import { emit } from '@/common/events'
import { read, write } from '@/common/storage'
import type { PersonInfo, Place } from './personInfo'
import { readSoon } from './readings'

const members = [
  'organizationId',
  'organizationPath',
  'organizationPathName',
  'unitId',
  'unitName',
  'deptId',
  'deptName',
  'groupId',
  'groupName',
  'teamId',
  'teamName',
] as const satisfies (keyof Place)[]

const initial = (member: keyof Place) =>
  `init${member[0]!.toUpperCase()}${member.slice(1)}` as `init${Capitalize<keyof Place>}`

/** Where the person belongs, whichever organisation he looks at. */
export function ownPlace(): Place {
  const person = read('personInfo')
  const from = (member: keyof Place) => (person?.changeOrg ? initial(member) : member)
  return Object.fromEntries(members.map(member => [member, person?.[from(member)]]))
}

async function moveTo(person: PersonInfo, place: Place, changeOrg: boolean): Promise<void> {
  const moved = Object.fromEntries(members.map(member => [member, place[member]]))
  await write('personInfo', {
    ...person,
    ...moved,
    changeOrg,
    currentOrgId: place.unitId,
    currentOrgName: place.unitName,
  })
  emit('updateHomeRole', { msg: '首页角色切换' })
}

/** Works with another organisation's eyes. The person's own place is kept, however often it changes. */
export async function switchPlace(place: Place): Promise<void> {
  const person = read('personInfo')
  if (!person) return
  const own = person.changeOrg
    ? {}
    : Object.fromEntries(members.map(member => [initial(member), person[member]]))
  await moveTo({ ...person, ...own }, place, true)
}

/** Back to the person's own organisation. */
export async function restorePlace(): Promise<void> {
  const person = read('personInfo')
  if (!person) return
  readSoon()
  await moveTo(person, ownPlace(), false)
}
