export { scanDeviceCode } from './bind'
export { default as CameraPicker } from './CameraPicker.vue'
export { cameraOfPlan, type VideoDeviceRecord } from './cameras'
