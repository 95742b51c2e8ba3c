import { randomBytes } from 'node:crypto'

const lifetime = 2 * 3600_000
const tokens = new Map<string, { account: string; until: number }>()

export function grant(account: string, now: number): string {
  const token = randomBytes(24).toString('hex')
  tokens.set(token, { account, until: now + lifetime })
  return token
}

export function accountOf(token: string, now: number): string | undefined {
  const granted = tokens.get(token)
  return granted && granted.until > now ? granted.account : undefined
}

export const revoke = (token: string): void => void tokens.delete(token)
export const expireTokens = (): void => tokens.clear()
