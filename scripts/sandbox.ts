import { spawn } from 'node:child_process'

/** A sandbox in a process of its own, on a free port. It ends with this process at the latest. */
export async function startSandbox(
  env: Record<string, string> = {},
): Promise<{ address: string; stop: () => void }> {
  const sandbox = spawn('node_modules/.bin/tsx', ['sandbox/main.ts'], {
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
