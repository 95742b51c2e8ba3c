import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { VitePWA } from 'vite-plugin-pwa'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { loadSettings } from './sandbox/keys.ts'
import { serverPaths } from './sandbox/server/paths.ts'
import { forPhone } from './scripts/phone.ts'

const sandbox = process.env.SANDBOX ?? 'http://localhost:8080'

loadSettings()
/** "android" or "ios" where the app is built for phones. */
const system = process.env.VITE_PHONE

/** Only the tour reads how pages are opened by it: phones needn't load that at their first start. */
const withoutExamples: Plugin = {
  name: 'without-examples',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /app\/registry\/pages\/.*\.ts$/ },
    handler: code => code.replace(/\b(example|as):\s*'[^']*',?/g, ''),
  },
}

/**
 * While a release is put on a server, a file may be missing there, and many servers answer with the app's page then. A phone
 * takes none of that into its copy: it keeps the former copy, and tries again at its next start. With its checksum as revision
 * a file is fetched past all caches, and in place of a wrong one that a phone holds already.
 */
const withChecksum =
  (folder: string) =>
  <E extends { url: string }>(entry: E) => {
    const content = readFileSync(join(folder, entry.url))
    const integrity = `sha256-${createHash('sha256').update(content).digest('base64')}`
    return { ...entry, integrity, revision: integrity }
  }
/** Companies' gateways write into pages that they pass on: these have none, and `src/sw.ts` looks at them. */
const isPage = ({ url }: { url: string }) => url.endsWith('.html')

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    vue(),
    withoutExamples,
    system ? forPhone(system) : undefined,
    VitePWA({
      // A phone has the whole app already.
      disable: !!system,
      registerType: 'prompt',
      injectRegister: false,
      manifest: false,
      integration: {
        configureOptions({ build }, { injectManifest }) {
          injectManifest!.manifestTransforms = [
            entries => {
              const files = entries.filter(entry => !isPage(entry)).map(withChecksum(build.outDir))
              // Fetched last: while files are missing, the page may still be the former one.
              return { manifest: [...files, ...entries.filter(isPage)] }
            },
          ]
        },
      },
      strategies: 'injectManifest',
      srcDir: 'src',
      filename: 'sw.ts',
      injectManifest: {
        rollupFormat: 'iife',
        globPatterns: ['**/*.{js,css,html,wasm,svg,png,json,woff2,bcmap}'],
        maximumFileSizeToCacheInBytes: 8_000_000,
      },
    }),
  ],
  server: { proxy: { [serverPaths]: sandbox } },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1500,
    // What each page needs would be listed in the first script; once installed, all of it lies on the phone.
    modulePreload: { resolveDependencies: (_, needed, { hostType }) => (hostType === 'html' ? needed : []) },
    // Files cost more than what is in them: one for all that runs before the first page, one for
    // the home tab, one for what most pages share.
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            { name: 'home', test: /\/pages\/comm\/home\.vue$/, priority: 0.5 },
            { name: 'common', minShareCount: 80 },
          ],
        },
      },
    },
  },
  test: {
    include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts'],
    environment: 'node',
    // Each file has its modules to itself, for a third of what processes cost.
    pool: 'vmThreads',
    // Loaded from outside, its parts are sometimes asked for before they are there.
    server: { deps: { inline: [/@noble/, /micro-rsa/] } },
    // They run beside the build and the type check.
    testTimeout: 30_000,
    hookTimeout: 60_000,
  },
})
