export { scanDeviceCode } from './bind'
