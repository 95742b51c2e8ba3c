import { buildPhoneApp } from './setup.mjs'

buildPhoneApp()
