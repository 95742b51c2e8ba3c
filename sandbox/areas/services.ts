import { Answer } from '../server/http'
import { openRoute, route } from '../server/routes'
import { strict } from '../server/strict'

// What stands for outside services: weather, text recognition, app stores.

openRoute('GET', '/sandbox/weather/api', ({ query, now }) => ({
  city: query.city,
  data: ['多云', '小雨转阴', '晴', '阵雨', '晴', '多云', '大风'].map((wea, day) => ({
    date: new Date(now + day * 86_400_000).toISOString().slice(0, 10),
    week: `星期${'日一二三四五六'[new Date(now + day * 86_400_000).getDay()]}`,
    wea,
    tem: String(8 + day),
    tem1: String(12 + day),
    tem2: String(3 + day),
    win: ['北风'],
    win_speed: '3-4级转4-5级',
    humidity: '62%',
    air_level: '良',
  })),
}))

openRoute('GET', '/sandbox/ocr/oauth/2.0/token', () => ({ access_token: 'ocr' }))
openRoute('POST', '/sandbox/ocr/rest/2.0/ocr/v1/accurate', () => ({
  words_result: [
    { words: '工作地点', location: { left: 40, top: 120, width: 120, height: 30 } },
    { words: '云溪镇河口村1号台区', location: { left: 190, top: 118, width: 320, height: 34 } },
    { words: '配电变压器', location: { left: 190, top: 180, width: 160, height: 34 } },
  ],
  words_result_num: 3,
}))
openRoute('POST', '/sandbox/idcard', ({ body, world }) => {
  // The picture's name can say whose card it shows, as in "retired.jpg"; else it is that of somebody new.
  const [owner = ''] = String(body.name ?? '').split('.')
  if (owner === 'blurred') return { image_status: 'blurred', words_result_num: 0 }
  const known = world.people.find(person => person.account === owner)
  const fields = {
    姓名: known?.name ?? '吴新',
    性别: '男',
    民族: '汉',
    出生: '19900101',
    住址: '示例省云溪市河口村1组',
    公民身份号码: known?.idNumber ?? '990101199001010074',
  }
  return {
    image_status: 'normal',
    idcard_number_type: 1,
    words_result_num: 6,
    words_result: Object.fromEntries(Object.entries(fields).map(([name, words]) => [name, { words }])),
  }
})

const page = (title: string, text: string) =>
  new Answer(
    'text/html;charset=UTF-8',
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title><body style="font:16px/1.7 sans-serif;margin:20px"><h1 style="font-size:20px">${title}</h1>${text}`,
  )
openRoute('GET', '/useragree/agreement.html', () =>
  page(
    '用户服务协议',
    '<p>本协议约定您使用本应用的权利和义务。请妥善保管账号和密码，如实填报作业信息。</p><p>现场照片和位置仅用于安全生产管理。</p>',
  ),
)
openRoute('GET', '/useragree/statement.html', () =>
  page(
    '隐私政策',
    '<p>我们收集您的姓名、电话、身份证号、位置和现场照片，用于核实作业人员身份和作业现场情况。</p><p>您可以随时在“我的”页面申请注销账号。</p>',
  ),
)
for (const app of ['dpq', 'lwt'])
  openRoute('GET', `/sandbox/install/${app}`, () => page('应用下载', '<p>沙盒中没有此应用的安装包。</p>'))

// --- versions, help, logs ------------------------------------------------------------------------------------------

/** Tests offer newer versions through the state's part "versions". */
openRoute('GET', '/app-version/app/*', ({ world, path, now }) => {
  const offered = world.part('versions', (): Record<string, object> => ({}))
  const name = path.split('/')[3] ?? ''
  return (
    offered[name] ?? {
      versionCode: name === 'QUV' ? '1.0.0' : 81,
      versionUrl: '/sandbox/install/dpq',
      versionRemark: '已是最新版本',
      createdTime: new Date(now - 864_000_000).toISOString().slice(0, 10),
      forceUpdate: 0,
    }
  )
})
openRoute('POST', '/sandbox/version', ({ world, body }) => {
  const { name, ...record } = body
  world.part('versions', (): Record<string, object> => ({}))[String(name)] = record
  return { success: true }
})
openRoute('POST', '/app-version/log/add', ({ world, body }) => {
  world.part('logs', () => [] as unknown[]).push(body)
  return { success: true }
})
route('GET', '/commons-feedback/prompt/get/category/key', ({ query }) =>
  strict
    ? null
    : `<p>这里是本页的使用说明（${query.key}）。按页面从上到下填写或点选；带 * 的项目必须填写。</p>`,
)
