import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'

async function freePort(): Promise<string> {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  return String(port)
}

/**
 * A sandbox in a process of its own, on a free port. It ends with this process at the latest. One that `reloads` starts
 * anew at its address when its sources change.
 */
export async function startSandbox(
  env: Record<string, string> = {},
  reloads = false,
): Promise<{ address: string; stop: () => void }> {
  const watch = reloads ? ['watch', '--clear-screen=false', '--include', 'sandbox/**/*.ts'] : []
  if (reloads) env = { PORT: await freePort(), ...env }
  const sandbox = spawn('node_modules/.bin/tsx', [...watch, 'sandbox/main.ts'], {
    env: { ...process.env, PORT: '0', ...env },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const stop = () => void sandbox.kill()
  process.once('exit', stop)
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => process.exit(1))
  const address = await new Promise<string>((resolve, reject) => {
    sandbox.stdout.on('data', text => {
      const found = /http:\/\/localhost:\d+/.exec(String(text))
      if (found) resolve(found[0])
    })
    sandbox.once('exit', status => reject(new Error(`the sandbox ended with ${status}`)))
  })
  return { address, stop }
}

/** Everybody has read everything: no popup stands in the way. */
export const readMessages = (address: string): Promise<unknown> =>
  fetch(`${address}/sandbox/messages/read`, { method: 'POST', body: '{}' })
