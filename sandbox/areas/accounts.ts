/*
 * Logs people in and out of the sandbox and tells the app who they are and what they may do.
 * Importing the module registers its handlers. The token request uses openRoute and has to find
 * the person in the world itself, while the handlers behind route are given the person. A login
 * trades an account and a sealed password for a token from grant, and logout passes that token to
 * revoke.
 */
import { rsaDecryptWithKey } from '../../src/common/cipher/rsa'
import { settings } from '../../src/settings'
import { openRoute, refuse, Refusal, route, type Call } from '../server/routes'
import { grant, revoke } from '../server/tokens'
import { personDictionaries, planDictionaries } from '../world/dictionaries'
import type { Person } from '../world/people'

/** The password behind the time stamp that it travels with. */
export function openPassword(sealed: unknown): string {
  const text = rsaDecryptWithKey(
    decodeURIComponent(String(sealed ?? '')),
    process.env.SANDBOX_LOGIN_RSA_PRIVATE!,
  )
  // The plain text is a T, thirteen digits and then the password, so T1234567890123abc yields abc.
  // When decryption gives nothing, the result is an empty string.
  return text ? text.replace(/^T\d{13}/, '') : ''
}

openRoute('POST', '/commons-oauth/user/oauth/token', ({ body, world, now }: Call) => {
  if (body.client_id !== settings.client.id || body.client_secret !== settings.client.secret)
    refuse(401, 'Bad client credentials')
  const wanted = String(body.username ?? '')
  // The same field may hold an account or a phone number.
  const person = world.people.find(each => each.account === wanted || each.phone === wanted)
  // An unknown person and a wrong password get the same answer.
  if (!person || person.password !== openPassword(body.password))
    throw new Refusal(400, 'Bad credentials', { status: 400 })
  return {
    access_token: grant(person.account, now),
    token_type: 'bearer',
    userFullInfo: { userId: person.userId, discriminator: person.discriminator },
  }
})

route('POST', '/commons-oauth/logout', ({ headers }) => {
  revoke(headers.authorization?.replace('Bearer ', '') ?? '')
  return { success: true }
})
route('GET', '/quv-otp/retired/valid/login', ({ person }) => ({ success: person.pool !== 'RETIRED' }))
route('GET', '/quv-app/2.0/appmenu', ({ person }) => ({ data: { checkedCodes: person.power } }))
route('GET', '/commons-upm/user/role/menu', ({ person }) => ({ data: { checkedCodes: person.powerPC } }))
route('GET', '/commons-upm/user/role/codes', ({ person }) => ({ data: person.roleCodes }))
route('GET', '/quv-otp/commons/notencrypt/dictionaries', () => personDictionaries)
route('GET', '/quv-pla/commons/notencrypt/dictionaries', () => planDictionaries)

/**
 * The fields are copied one by one, so the password and the roles stay out of the answer. The
 * phone is sent under the name contactPhone.
 */
const ownRecord = (person: Person) => ({
  id: person.id,
  name: person.name,
  photoId: person.photoId,
  sex: person.sex,
  pool: person.pool,
  politicalStatus: person.politicalStatus,
  discriminator: person.discriminator,
  speciality: person.speciality,
  contactPhone: person.phone,
  positionCategory: person.positionCategory,
  checkItems: person.checkItems,
  oauthCheckItems: person.oauthCheckItems,
})

route('GET', '/quv-otp/persons/getLoginUser', ({ person, world }) => {
  const { organisation, team } = person
  // The path runs from the root down, so reversing it puts the person's own organisation first:
  // a/b/c becomes c, b, a. Each id in it must exist in the world, as the lookup is asserted.
  // Someone without an organisation gets an empty chain.
  const chain = organisation
    ? organisation.path
        .split('/')
        .reverse()
        .map(id => world.organisations.find(each => each.id === id)!)
    : []
  // Since the chain starts at the person, this finds the nearest UNIT above them, or their own
  // organisation if it is one.
  const unit = chain.find(each => each.classification === 'UNIT')
  return {
    person: ownRecord(person),
    organizationWorker: organisation && {
      roles: person.roles,
      organizationId: organisation.id,
      organizationPath: organisation.path,
      organizationPathName: organisation.pathName,
    },
    teamWorker: team && {
      team: {
        ...team,
        organizationId: organisation?.id ?? team.id,
        path: organisation?.path ?? team.id,
        pathName: organisation?.pathName ?? `${team.companyName}/${team.name}`,
      },
    },
    organizationViewList: chain.map(each => ({
      id: each.id,
      name: each.name,
      classification: each.classification,
      unitLevel: each.unitLevel,
      root: each.parentId === '',
      character: each.character,
      deptCharacter: each.deptCharacter,
    })),
    organizationView: unit && { id: unit.id },
  }
})
