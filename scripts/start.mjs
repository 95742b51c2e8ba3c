import { buildApp, installPackages } from './setup.mjs'

installPackages()
buildApp()
const { register } = await import('tsx/esm/api')
register()
await import('../sandbox/main.ts')
