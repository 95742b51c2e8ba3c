import { generateKeyPairSync } from 'node:crypto'
import { beforeEach, expect, it, vi } from 'vitest'
import type { HttpAnswer, NoAnswer } from '@/platform/http'

const phone = vi.hoisted(() => ({
  key: { publicKey: '', privateKey: '' },
  network: 'wifi' as string | undefined,
  toasts: [] as string[],
  questions: [] as string[],
  asked: [] as string[],
  files: new Map<string, string>(),
  isFull: false,
  time: 1_700_000_000_000,
}))
phone.key = generateKeyPairSync('rsa', {
  modulusLength: 512,
  publicKeyEncoding: { type: 'spki', format: 'pem' },
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
})

type Reply = HttpAnswer | NoAnswer
const says = (body: unknown, status = 200): Reply => ({ answered: true, status, headers: {}, body })
const silence: Reply = { answered: false, timedOut: true }

/** The accounts of a small server, and what it answers for whom. */
const people: Record<string, { password: string; kind: string; team?: string }> = {
  anna: { password: 'Anna#2469', kind: 'MAIN_PERSON', team: 'T1' },
  bert: { password: 'Bert#2469', kind: 'MAIN_PERSON' },
  cora: { password: 'Cora#2469', kind: 'OUT_PERSON', team: 'T2' },
}
let trouble: Record<string, Reply> = {}

async function server({ url, body, headers }: { url: string; body?: string; headers?: object }) {
  await Promise.resolve()
  const path = url.split('?')[0]!
  phone.asked.push(path)
  if (trouble[path]) return trouble[path]
  if (path === '/commons-oauth/user/oauth/token') {
    const { username, password } = JSON.parse(body!) as Record<string, string>
    const typed = rsaDecryptWithKey(decodeURIComponent(password!), phone.key.privateKey)
    const person = people[username!]
    return person && typed === `T${phone.time}${person.password}`
      ? says({
          access_token: username,
          userFullInfo: { userId: `U-${username}`, discriminator: person.kind },
        })
      : says({ status: 400, message: 'Bad credentials' }, 400)
  }
  const account = (headers as Record<string, string>).Authorization!.replace('Bearer ', '')
  const { kind, team } = people[account]!
  const person = { id: `P-${account}`, name: account, discriminator: kind }
  const bodies: Record<string, unknown> = {
    '/quv-otp/retired/valid/login': { success: true },
    '/quv-app/2.0/appmenu': { data: { checkedCodes: [`of ${account}`] } },
    '/commons-upm/user/role/menu': { data: { checkedCodes: [] } },
    '/commons-upm/user/role/codes': { data: [] },
    '/quv-otp/persons/getLoginUser': {
      person,
      ...(team && { teamWorker: { team: { id: team, name: team, organizationId: 'O1' } } }),
    },
  }
  return says(bodies[path])
}

vi.mock('@/settings', () => ({
  settings: {
    server: '',
    client: {},
    letterShift: 3,
    randomAlphabet: 'ABCdef',
    cityOrganizationIds: [],
    get keys() {
      return { loginPublic: phone.key.publicKey }
    },
  },
}))
vi.mock('@/platform/clock', () => ({ now: () => phone.time, today: () => new Date(phone.time) }))
vi.mock('@/platform/http', () => ({ send: (request: Parameters<typeof server>[0]) => server(request) }))
vi.mock('@/platform/network', () => ({ networkType: async () => phone.network }))
vi.mock('@/platform/device', () => ({ deviceId: async () => undefined }))
vi.mock('@/platform/environment', () => ({ getEnvironment: () => 'APP' }))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => undefined, restartAt: () => undefined }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => phone.toasts.push(text),
  ask: async ({ content }: { content: string }) => void phone.questions.push(content),
  busy: (_: string, work: () => unknown) => work(),
}))
const save = async (path: string, text: string) => {
  if (phone.isFull) throw new Error('no room')
  phone.files.set(path, text)
}
vi.mock('@/platform/files', () => ({
  listTextFiles: async () => [],
  readTextFiles: async () => new Map([['zqUserId.json', undefined]]),
  readTextFile: async () => undefined,
  removeTextFile: async (path: string) => phone.files.delete(path),
  writeTextFile: (path: string, text: string) => save(path, text),
}))
vi.mock('@/platform/secrets', () => ({
  readSecret: async (name: string) => phone.files.get(name),
  removeSecret: async (name: string) => phone.files.delete(name),
  writeSecret: (name: string, text: string) => save(name, text),
}))
// The envelope has tests of its own.
vi.mock('@/common/httpServiceZQ/envelope', () => ({
  encryptAndAddHeader: (url: string, data: unknown) => ({ url, body: JSON.stringify(data), headers: {} }),
  isSealed: () => false,
}))

const { rsaDecryptWithKey } = await import('@/common/cipher/rsa')
const { openStorage, read, remove, write } = await import('@/common/storage')
const { havePower } = await import('@/common/businessServiceZQ/permissions')
const { reqTokenByXKPData } = await import('@/common/businessServiceZQ/uncalled')
const { get } = await import('@/common/httpServiceZQ')
const {
  beginLogin,
  getLoginMessage,
  isRefused,
  isReadingDue,
  personInfo,
  readPersonAgain,
  restorePlace,
  resumeSession,
  setLoginMessage,
  signedInAccount,
  signOut,
  switchPlace,
} = await import('.')
const { on } = await import('@/common/events')

const signIn = (account: string, password = people[account]!.password) => beginLogin({ account, password })

beforeEach(async () => {
  trouble = {}
  phone.network = 'wifi'
  phone.isFull = false
  await signOut()
  for (const name of ['user_info', 'personInfo', 'quv_power', 'quv_powerPC', 'zqUserId', 'nameCode'] as const)
    await remove(name)
  phone.toasts.length = 0
  phone.asked.length = 0
})

const token = '/commons-oauth/user/oauth/token'
const outsideCheck = '/quv-otp/retired/valid/login'
it.each([
  ['home', 'anna', {}],
  ['me', 'bert', {}],
  ['home', 'cora', {}],
  ['home', 'cora', { '/commons-upm/user/role/menu': says({ message: 'x' }, 403) }],
  ['home', 'anna', { '/quv-app/2.0/appmenu': says({ data: { checkedCodes: [] } }) }],
  ['me', 'anna', { '/quv-app/2.0/appmenu': says({ data: {} }) }],
  ['loginCheckOutPerson', 'cora', { [outsideCheck]: says({ success: false }) }],
  ['loginCheckOutPerson', 'cora', { [outsideCheck]: says({ message: 'x' }, 500) }],
  ['login', 'anna', { [token]: says({ status: '400', message: 'x' }, 500) }],
  ['login', 'anna', { [token]: says({ code: 'SYS/INTERNAL_SERVER_ERROR' }, 500) }],
  ['login', 'anna', { [token]: silence }],
  ['login', 'anna', { '/quv-otp/persons/getLoginUser': says({ message: 'x' }, 500) }],
  ['login', 'anna', { '/quv-otp/persons/getLoginUser': says({}) }],
])('answers "%s" when %s signs in for the first time and %o', async (word, account, troubles) => {
  trouble = troubles
  expect(await signIn(account)).toBe(word)
})

it('signs in on a phone without any room left', async () => {
  phone.isFull = true
  expect(await signIn('anna')).toBe('home')
  expect(personInfo()?.id).toBe('P-anna')
})

it('asks to bind a platform account that waits for it', async () => {
  await write('nameCode', 'code')
  expect(await signIn('anna')).toBe('loginBind')
})

it.each([
  ['b7f2c09e', 'b7f2c09e'],
  ['nameCodeException', ''],
  ['系统繁忙，请稍后再试', ''],
  ['Internal Server Error', ''],
])('a platform account that is refused with "%s" leaves the binding code "%s"', async (message, code) => {
  trouble = { '/commons-oauth/xkp/data/_convert/_jov': says({ message }, 500) }
  await reqTokenByXKPData({})
  expect(read('nameCode')).toBe(code)
})

it('lets only the remembered account and password work without the servers', async () => {
  await signIn('anna')
  const troubles = {
    network: {},
    server: { [token]: silence },
    proxy: { [token]: says('<html>') },
    person: { '/quv-otp/persons/getLoginUser': silence },
    'proxy of persons': { '/quv-otp/persons/getLoginUser': says('<html>Forbidden</html>', 403) },
  }
  for (const [gone, answers] of Object.entries(troubles)) {
    phone.network = gone === 'network' ? 'none' : 'wifi'
    trouble = answers
    expect(await signIn('anna'), gone).toBe('offLine_myBusiness_zq')
  }
  phone.network = 'none'
  phone.asked.length = phone.toasts.length = 0
  expect(await signIn('anna', 'guessed')).toBe('login')
  expect(await signIn('bert')).toBe('login')
  expect(phone.asked).toEqual([])
  expect(phone.toasts).toEqual(Array(2).fill('首次登录或更换账号需要连接网络'))
  await signOut()
  expect(await signIn('anna')).toBe('login')
})

it.each([{}, null])('says so where an account has no person: %o', async answer => {
  await signIn('anna')
  trouble = { '/quv-otp/persons/getLoginUser': says(answer) }
  expect(await signIn('anna')).toBe('login')
  expect(phone.toasts).toEqual(['用户信息获取失败，请重新登录'])
})

it.each([silence, says('<html>Bad Gateway</html>', 502)])(
  'asks nobody from outside to prove who he is because his check got no answer: %o',
  async answer => {
    await signIn('cora')
    trouble = { [outsideCheck]: answer }
    expect(await signIn('cora')).toBe('offLine_myBusiness_zq')
  },
)

it('keeps person, permissions and remembered pair when somebody else is refused', async () => {
  await signIn('anna')
  phone.toasts.length = 0
  expect(await signIn('bert', 'wrong')).toBe('login')
  expect(phone.toasts).toEqual(['账号或者密码错误'])
  expect(getLoginMessage()).toEqual({ account: 'anna', password: 'Anna#2469' })
  expect(personInfo()?.id).toBe('P-anna')
  expect(havePower('of anna')).toBe(true)
})

it('never leaves the permissions of the former person in force', async () => {
  await signIn('anna')
  trouble = { '/quv-app/2.0/appmenu': silence }
  expect(await signIn('anna')).toBe('home')
  expect(havePower('of anna')).toBe(true)
  expect(await signIn('bert')).toBe('login')
  expect(phone.toasts.at(-1)).toBe('用户权限获取失败，请重新登录')
  expect(havePower('of anna')).toBe(false)
  expect(personInfo()).toBeUndefined()
})

it.each([26, 39])('signs in again with a remembered password of %i characters', async length => {
  people.dora = { password: '长'.padEnd(length - 2, 'x'), kind: 'MAIN_PERSON', team: 'T1' }
  expect(await signIn('dora')).toBe('home')
  expect([...phone.files.values()].join()).not.toContain(people.dora.password)
  await openStorage()
  expect(await beginLogin(getLoginMessage() as { account: string; password: string })).toBe('home')
})

it('renews the token of a hand-over with the hand-over, and remembers nothing of it', async () => {
  resumeSession()
  await signIn('anna')
  await signOut()
  await setLoginMessage({ isOtherJump: true, otherAccount: 'bert' })
  await beginLogin({ account: 'bert', password: people.bert!.password, handedOver: true })
  expect(getLoginMessage()).toMatchObject({ account: 'anna' })
  expect(getLoginMessage().password).toBeUndefined()
  expect(signedInAccount()).toBe('bert')
  trouble = { '/work': says({ status_code: 2001 }, 401) }
  phone.asked.length = 0
  await get('/work')
  expect(phone.asked).toEqual(['/work', token, '/work'])
  expect(read('lgmessage')).toBe('bert')
  await signOut()
  expect(getLoginMessage()).toEqual({ account: 'anna' })
})

it('lets whom a sibling app has signed in here work without the servers, until they sign out', async () => {
  const start = (account: string) =>
    beginLogin({ account, password: people[account]!.password, handedOver: true })
  await signIn('anna')
  await signOut()
  await setLoginMessage({ isOtherJump: true, otherAccount: 'bert' })
  await start('bert')
  phone.network = 'none'
  expect(await start('bert')).toBe('offLine_myBusiness_zq')
  expect(await start('anna')).toBe('login')
  await signOut()
  expect(await start('bert')).toBe('login')
})

it.each([
  says({ status: 400, message: 'Bad credentials' }, 400),
  says({ code: 'SYS/INTERNAL_SERVER_ERROR', message: 'Bad credentials' }, 500),
])('tries a password that was changed elsewhere once, and then asks for the new one: %o', async refusal => {
  resumeSession()
  phone.questions.length = 0
  phone.time += 3_600_000
  await signIn('anna')
  trouble = { '/work': says({ status_code: 2001 }, 401), [token]: refusal }
  phone.asked.length = 0
  for (let request = 0; request < 3; request++) await get('/work')
  expect(phone.asked.filter(path => path === token)).toHaveLength(1)
  expect(phone.questions).toHaveLength(1)
})

it.each([403, 401, 400])(
  'lets work go on where a proxy answers a sign-in with a page of its own, %i',
  async status => {
    resumeSession()
    phone.questions.length = 0
    phone.time += 3_600_000
    await signIn('anna')
    trouble = { '/work': says({ status_code: 2001 }, 401), [token]: says('<html>Forbidden</html>', status) }
    await get('/work')
    expect(await signIn('anna')).toBe('offLine_myBusiness_zq')
    expect(phone.questions).toEqual([])
    trouble = {}
    expect(isRefused({ account: 'anna', password: people.anna!.password })).toBe(false)
  },
)

const codes = '/commons-upm/user/role/codes'
const own = '/quv-otp/persons/getLoginUser'
const menu = '/quv-app/2.0/appmenu'
it.each<[string, Record<string, Reply>, boolean, string]>([
  ['with the new role', {}, true, 'T2'],
  ['as before while his roles are unknown', { [codes]: says({ message: 'x' }, 500) }, true, 'T1'],
  ['as before while his rights are unknown', { [menu]: says({ message: 'x' }, 500) }, true, 'T1'],
  ['as before when they are refused inside a yes', { [codes]: says({ success: false }) }, true, 'T1'],
  ['as before without an organisation', { [own]: says({ person: { id: 'P-eric' } }) }, true, 'T1'],
  ['as before under a form that was opened meanwhile', {}, false, 'T1'],
])('somebody who moved to another team goes on %s', async (_, troubles, isWanted, team) => {
  people.eric = { password: 'Eric#2469', kind: 'MAIN_PERSON', team: 'T1' }
  await signIn('eric')
  let told = 0
  const stop = on('roleChanged', () => told++)
  people.eric.team = 'T2'
  trouble = { [menu]: says({ data: { checkedCodes: ['new'] } }), ...troubles }
  const looks = [true]
  await readPersonAgain(() => looks.pop() ?? isWanted)
  expect(personInfo()?.teamId).toBe(team)
  expect([havePower('new'), told]).toEqual(team === 'T2' ? [true, 1] : [false, 0])
  // What was given up for a form is made up for at once, what failed after a while.
  expect(isReadingDue()).toBe(!isWanted)
  phone.time += 360_000
  expect(isReadingDue()).toBe(team === 'T1')
  // Nothing new, nothing to tell. Under a form nothing is even asked.
  phone.asked.length = 0
  await readPersonAgain(() => isWanted)
  expect(phone.asked.includes(own)).toBe(isWanted)
  expect(told).toBeLessThan(2)
  expect(phone.toasts).toEqual([])
  stop()
})

it('keeps the roles of somebody who signs in while they cannot be read', async () => {
  trouble = { [codes]: says({ data: ['SAFETY_DEPT'] }) }
  await signIn('anna')
  trouble = { [codes]: says({ message: 'x' }, 500) }
  await signIn('anna')
  expect([personInfo()?.isSafetyDept, isReadingDue()]).toEqual([true, true])
  await signIn('cora')
  expect(personInfo()?.isSafetyDept).toBe(false)
})

it('leaves another organisation that is looked at alone, and reads the own one after the way back', async () => {
  people.eric = { password: 'Eric#2469', kind: 'MAIN_PERSON', team: 'T1' }
  await signIn('eric')
  people.eric.team = 'T2'
  const asking = readPersonAgain(() => true)
  await switchPlace({ unitId: 'other', teamId: 'other' })
  await asking
  expect([personInfo()?.teamId, isReadingDue()]).toEqual(['other', false])
  await restorePlace()
  expect([personInfo()?.teamId, isReadingDue()]).toEqual(['T1', true])
  await readPersonAgain(() => true)
  expect([personInfo()?.teamId, isReadingDue()]).toEqual(['T2', false])
  phone.time += 3_700_000
  expect(isReadingDue()).toBe(true)
})

it('tries a password again after a fault of the service, and a hand-over after signing out', async () => {
  const anna = { account: 'anna', password: people.anna!.password }
  await signIn('anna')
  trouble = { [token]: says({ code: 'SYS/INTERNAL_SERVER_ERROR', message: '系统繁忙' }, 500) }
  await signIn('anna')
  expect(isRefused(anna)).toBe(false)
  trouble = { [token]: says({ status: 400, message: 'Bad credentials' }, 400) }
  await signIn('anna')
  expect(isRefused(anna)).toBe(true)
  await signOut()
  expect(isRefused(anna)).toBe(false)
})
