import { formatDate } from '../../src/common/public/dates'
import { companyOf, stockOf, toolUserId, unitId, type Tool } from '../world/toolStock'
import { Refusal, route, type Call } from './routes'

// The tool-management service. It refuses inside a reply of status 200.

class Refused extends Error {}
export function no(message: string): never {
  throw new Refused(message)
}

/** Whoever calls names the person by six headers, which have to fit the token. */
export function wmq(method: string, path: string, answer: (call: Call) => unknown): void {
  route(method, `/wmq/api/${path}`, call => {
    try {
      const isMeant = call.headers.currentuserid === toolUserId(call.person)
      if (!isMeant && path !== 'login/getUserInfo') no('用户身份已失效，请刷新')
      return { success: true, message: '操作成功', result: answer(call) }
    } catch (error) {
      if (error instanceof Refusal || !(error instanceof Refused)) throw error
      return { success: false, message: error.message }
    }
  })
}

export const paged = <T>(rows: T[], { page = '1', pageSize = '10' }: Record<string, string>) => {
  const [at, size] = [Number(page), Number(pageSize)]
  return {
    records: rows.slice((at - 1) * size, at * size),
    total: rows.length,
    pages: Math.ceil(rows.length / size),
  }
}
export const moment = (now: number) => formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
export const numbered = (now: number, sign: string, count: number) =>
  `${sign}${formatDate(new Date(now), 'yyyyMMdd')}${String(count + 1).padStart(3, '0')}`

/** Who names no unit means his own company. */
export const ownUnit = ({ world, person }: Call, query: Record<string, string>): Record<string, string> =>
  query.orgId || query.orgPath ? query : { ...query, orgId: unitId(companyOf(world, person)) }

/** The tool of this id, or a refusal. */
export const toolOf = ({ world }: Call, id: unknown): Tool =>
  stockOf(world).tools.find(tool => tool.id === id) ?? no('器具不存在')
