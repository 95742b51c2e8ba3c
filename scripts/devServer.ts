import { createServer } from 'vite'
import { startSandbox } from './sandbox'

/** The app straight from its sources, with a sandbox behind it. */
export async function startDevServer(port = 0, reloads = false): Promise<string> {
  process.env.SANDBOX = (await startSandbox({}, reloads)).address
  const server = await createServer({ server: { port }, logLevel: 'error' })
  await server.listen()
  return server.resolvedUrls!.local[0]!.replace(/\/$/, '')
}
