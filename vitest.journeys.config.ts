import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    include: [process.env.DAYS ? 'tests/days.soak.ts' : 'tests/**/*.journey.ts'],
    // On a busy machine a healthy journey can take minutes. What hangs is found by the limit of its step.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    // Each keeps most of a core busy: its browser, its sandbox and itself.
    maxWorkers: Math.max(4, Math.floor(availableParallelism() * 0.75)),
    expect: { poll: { timeout: 15_000 } },
  },
})
