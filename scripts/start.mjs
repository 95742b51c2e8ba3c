import { bin, buildApp, installPackages, run } from './setup.mjs'

installPackages()
buildApp()
run(bin('tsx'), ['sandbox/main.ts'])
