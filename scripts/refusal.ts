import type { Response } from 'playwright-core'

/** What the sandbox has refused, and why. */
export const refusalOf = (reply: Response): string =>
  [
    reply.status(),
    new URL(reply.url()).pathname,
    decodeURIComponent(reply.headers()['x-sandbox-refusal'] ?? ''),
  ].join(' ')
