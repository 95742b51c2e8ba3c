/** Where the app for simulated phones is built. */
export const phoneFolder = '.sandbox/phone'

/** What is built into it: the phones lead each of these servers to the sandbox. */
export const phoneSettings = {
  VITE_PHONE: 'android',
  VITE_SERVER: 'https://work.example',
  VITE_TOOL_SERVER: 'https://tools.example',
  VITE_AGREEMENT_HOST: 'https://work.example',
  VITE_PACKAGE_HOSTS: 'updates.example',
  VITE_MAP_SERVICE: 'https://map.example/sandbox/map',
  VITE_MAP_STYLE: 'https://map.example/sandbox/map/style',
  VITE_WEATHER: 'https://weather.example/sandbox/weather',
  VITE_OCR: 'https://reading.example/sandbox/ocr',
  VITE_ID_CARD_OCR: 'https://reading.example/sandbox/idcard',
  VITE_DISTRICTS: 'https://map.example/sandbox/districts',
  VITE_GEOCODING: 'https://map.example/sandbox/regeo',
  VITE_FEEDBACK_PHOTOS: 'https://tools.example/into/api/quality/feedback/uploadImg',
  VITE_DPQ_DOWNLOAD: 'https://apps.example/sandbox/install/dpq',
  VITE_LWT_DOWNLOAD: 'https://apps.example/sandbox/install/lwt',
}
