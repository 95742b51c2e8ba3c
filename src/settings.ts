type Point = [number, number]

// The sandbox reads the same settings outside of a build.
const env = (import.meta.env ?? process.env) as Record<string, string | undefined>
const text = (name: string, standard = '') => env[`VITE_${name}`] ?? standard

/** Addresses by their setting's name: a build for phones looks through them. */
export const addresses: Record<string, string> = {}
const address = (name: string, standard = '') => (addresses[name] = text(name, standard))
const list = (name: string, standard: string[]) =>
  env[`VITE_${name}`]?.split(',').map(value => value.trim()) ?? standard

/** What the build fixes. The defaults fit the sandbox; VITE_ variables override them, `.env.example` lists them. */
export const settings = {
  appName: 'Velmar安全',
  version: text('VERSION', '1.0.0'),
  buildNumber: 81,
  /** The phone's app was built with a push service's own files. */
  hasPush: text('PUSH') === '1',

  /** Set by the build when it takes the sandbox's own keys. */
  forSandbox: env.VITE_SANDBOX === '1',
  /** The main server's base address; empty means the address that serves the app. */
  server: address('SERVER').replace(/\/$/, ''),
  /** The second server of the safety tools, with its path prefix; empty means the same address. */
  toolServer: address('TOOL_SERVER').replace(/\/$/, ''),
  /** The tool server's ids of the three classes of tools. */
  toolClasses: {
    protecting: text('TOOL_CLASS_PROTECTING', 'V698U03VEZ371028A050R8O02V005OR8'),
    insulating: text('TOOL_CLASS_INSULATING', 'V698I03DOZ381028I050R8I02V005ID8'),
    climbing: text('TOOL_CLASS_CLIMBING', 'V698O03ROV391028O050Z8E02V005OD8'),
  },
  agreementHost: address('AGREEMENT_HOST'),
  /** Update packages come over HTTPS from these hosts only. */
  packageHosts: list('PACKAGE_HOSTS', []),
  mapService: {
    address: address('MAP_SERVICE', '/sandbox/map'),
    key: text('MAP_KEY'),
    sn: text('MAP_SN'),
    /** A MapLibre style: what the maps are drawn from. */
    style: address('MAP_STYLE', '/sandbox/map/style'),
    /** The service's own app inside the enterprise platform. */
    agentId: text('MAP_AGENT_ID'),
  },
  weather: {
    address: address('WEATHER', '/sandbox/weather'),
    id: text('WEATHER_ID'),
    key: text('WEATHER_KEY'),
  },
  ocr: { address: address('OCR', '/sandbox/ocr'), key: text('OCR_KEY'), secret: text('OCR_SECRET') },
  idCard: {
    address: address('ID_CARD_OCR', '/sandbox/idcard'),
    key: text('ID_CARD_KEY'),
    secret: text('ID_CARD_SECRET'),
  },
  /** A public map web service, which the education pages ask for districts. */
  districts: { address: address('DISTRICTS', '/sandbox/districts'), key: text('DISTRICTS_KEY') },
  reverseGeocoding: { address: address('GEOCODING', '/sandbox/regeo'), key: text('GEOCODING_KEY') },

  /** Message brokers for the phone's own video monitor; the other one goes with main servers of the other domain. */
  videoBroker: {
    host: text('VIDEO_BROKER'),
    otherHost: text('OTHER_VIDEO_BROKER'),
    otherDomain: text('OTHER_DOMAIN'),
  },

  client: { id: text('CLIENT_ID', '1002'), secret: text('CLIENT_SECRET') },
  keys: {
    /** RSA-1024: wraps the keys of requests. */
    serverPublic: text('SERVER_RSA_PUBLIC'),
    /** RSA-1024: opens the keys of replies. */
    appPrivate: text('APP_RSA_PRIVATE'),
    /** RSA-512: passwords. */
    loginPublic: text('LOGIN_RSA_PUBLIC'),
    /** RSA-512, encoded in base64 once more. */
    utilPublic: text('UTIL_RSA_PUBLIC'),
    utilPrivate: text('UTIL_RSA_PRIVATE'),
    /** RSA-512: opens phone numbers. */
    phonePrivate: text('PHONE_RSA_PRIVATE'),
  },
  /** What padlocks are spoken to with, by their category. Bytes are written in hex. */
  locks: {
    first: { key: text('LOCK_01_KEY'), password: text('LOCK_01_PASSWORD'), fixed: text('LOCK_01_FIXED') },
    third: {
      password: text('LOCK_03_PASSWORD'),
      checkEnd: text('LOCK_03_CHECK_END'),
      unlockEnd: text('LOCK_03_UNLOCK_END'),
    },
    fourth: {
      key: text('LOCK_04_KEY'),
      password: text('LOCK_04_PASSWORD'),
      associated: text('LOCK_04_ASSOCIATED'),
      filler: text('LOCK_04_FILLER'),
      /** Which 12 of 16 bytes make the nonce, in their order. */
      nonceOrder: list('LOCK_04_NONCE_ORDER', []).map(Number),
    },
  },
  signText: text('SIGN_TEXT'),
  fileSignText: text('FILE_SIGN_TEXT'),
  logToken: text('LOG_TOKEN'),
  handOverPassword: text('HANDOVER_PASSWORD'),
  letterShift: Number(text('LETTER_SHIFT', '7')),
  randomAlphabet: text('RANDOM_ALPHABET', 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'),

  /** These accounts can always sign out. */
  logOutAccounts: list('LOG_OUT_ACCOUNTS', []),
  /** This account, of those who test the app for its release, sees no sibling apps. */
  reviewAccount: text('REVIEW_ACCOUNT'),
  siblingApps: {
    dpq: {
      id: text('DPQ_APP', 'app.sibling.emergency'),
      link: text('DPQ_LINK', 'velmaremergency://'),
      download: address('DPQ_DOWNLOAD', '/sandbox/install/dpq'),
      storePage: '',
    },
    lwt: {
      id: text('LWT_APP', 'app.sibling.dispatch'),
      link: text('LWT_LINK', 'velmardispatch://'),
      download: address('LWT_DOWNLOAD', '/sandbox/install/lwt'),
      /** Where iPhones find it. */
      storePage: address('LWT_STORE_PAGE'),
    },
  },
  mapReferer: text('MAP_REFERER'),
  /** Where a map app is found that is missing on the phone, by its name. */
  mapDownloads: JSON.parse(text('MAP_DOWNLOADS', '{}')) as Record<string, string>,
  /** Where the enterprise platform's own app is downloaded. */
  platformDownload: address('PLATFORM_DOWNLOAD'),
  appStorePage: address('APP_STORE_PAGE'),
  /** A film about inspecting, on the file service. */
  inspectionFilm: text('INSPECTION_FILM'),
  miniProgram: text('MINI_PROGRAM'),
  /** This app's id inside the enterprise platform. */
  agentId: text('AGENT_ID'),

  provinceOrganizationId: text('PROVINCE_ORG', 'A0000000000000000000000000000001'),
  /** Its administrative code. */
  homeProvinceCode: text('PROVINCE_CODE', '000001'),
  cityOrganizationIds: list(
    'CITY_ORGS',
    Array.from({ length: 9 }, (_, at) => `B000000000000000000000000000000${at + 1}`),
  ),
  dovraneOrganizationId: text('DOVRANE_ORG', 'C0000000000000000000000000000001'),
  leaderOrganizationId: text('LEADER_ORG'),
  /** These persons can speak the work place of a repair instead of typing it. */
  voiceInputPersons: list('VOICE_INPUT_PERSONS', ['P0000000000000000000000000000001']),
  /** The host of photos that complain of a tool. */
  feedbackPhotos: address('FEEDBACK_PHOTOS', '/into/api/quality/feedback/uploadImg'),
  /** The tool server's category of grounding wires. */
  groundWireCategoryId: text('GROUND_WIRE_CATEGORY', '107'),
  /** Longitude and latitude in GCJ-02; the last point repeats the first. */
  provinceBoundary: JSON.parse(
    text(
      'PROVINCE_BOUNDARY',
      '[[110.2,26.1],[112.1,25.6],[113.9,26.2],[114.3,27.9],[113.8,29.6],[112.2,30.1],[110.6,29.4],[109.8,27.8],[110.2,26.1]]',
    ),
  ) as Point[],
}
