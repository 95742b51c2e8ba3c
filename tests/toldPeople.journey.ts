import { addCredential, describeCompany, insure, openForm } from './companySteps'
import { state, useSandbox, type Phone } from './harness'
import { countCommands, toldTruly } from './once'
import { card, describeTeam, equipTeam, inFooter, openRow, openWithoutMenu, pick, press, type } from './steps'

useSandbox()

const pickUnit = async (phone: Phone) => {
  await openRow(phone, '引入单位')
  const units = phone.page.getByRole('dialog')
  await units.getByRole('button', { name: '示例省电力公司', exact: true }).click()
  await phone.page.getByRole('button', { name: /引入单位.*示例省/ }).waitFor()
}
async function writeCompany(phone: Phone, name: string): Promise<void> {
  await describeCompany(phone, `${name}监理公司`, name)
  await pick(phone, '厂家类型', '监理')
  await addCredential(phone, '营业执照')
  await addCredential(phone, '法人代表资格证书')
  await insure(phone)
  await pickUnit(phone)
}
async function writeTeam(phone: Phone, leader: string, ...people: string[]): Promise<void> {
  await describeTeam(phone, leader, '宏远电力建设公司')
  await equipTeam(phone, ...people)
}
const saveTeam = (phone: Phone) => inFooter(phone).getByRole('button', { name: '保存' }).click()

async function bindDevice(phone: Phone, imei: string): Promise<void> {
  await card(phone, '云A10001').getByRole('button', { name: '绑定' }).click()
  await type(phone, '请扫描或输入IMEI', imei)
}

toldTruly([
  {
    name: 'the second company of one visit',
    as: 'outside',
    async alike(phone) {
      await openForm(phone)
      await writeCompany(phone, '正和')
      await phone.tap('保存')
      await phone.sees('保存成功')
      await phone.page.getByText('保存成功').waitFor({ state: 'hidden' })
    },
    open: phone => writeCompany(phone, '长青'),
    send: phone => phone.tap('保存'),
    path: 'uploadFile',
    says: '保存成功',
    count: countCommands('OUT_COMPANY_PERMIT'),
    keeps: '长青监理公司',
  },
  {
    name: 'the second team of one visit',
    as: 'leader',
    async alike(phone) {
      await openWithoutMenu(phone, 'pages/comm/ranksQuery')
      await writeTeam(phone, '罗强', '丁磊')
      await saveTeam(phone)
      await phone.sees('保存成功')
      await phone.page.getByText('保存成功').waitFor({ state: 'hidden' })
    },
    open: phone => writeTeam(phone, '姚刚', '丁磊'),
    send: saveTeam,
    path: 'uploadFile',
    says: '保存成功',
    count: countCommands('OUT_TEAM_PERMIT'),
    keeps: '姚刚',
  },
  {
    name: "a change of a company's papers while another waits",
    as: 'leader',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/comm/contractorDetail?id=K1')
      await phone.tap('变更资质')
      await phone.at('pages/comm/contractorQualifications')
      await pickUnit(phone)
    },
    async send(phone) {
      await phone.tap('保存')
      await phone.page.getByRole('alertdialog').locator('.yes').click()
    },
    path: 'companyId/materials',
    says: '保存成功',
    count: countCommands('COMPANY_ALTER'),
    keeps: '示例省电力公司',
  },
  {
    name: 'a company that applies again while its first application waits',
    as: 'leader',
    async open(phone) {
      await openWithoutMenu(phone, 'pages/comm/contractorRegistration?id=K6')
      await pickUnit(phone)
    },
    send: phone => phone.tap('保存'),
    path: 'reAccess',
    says: '提交成功,请等待审核',
    count: countCommands('OUT_COMPANY_PERMIT'),
    keeps: '示例省电力公司',
  },
  {
    name: 'a device whose number is part of the former one',
    as: 'director',
    async alike(phone) {
      await phone.tap('工作台')
      await phone.tap('车辆登记')
      await phone.tap('查询')
      await bindDevice(phone, '860000000000017')
      await phone.tap('确认')
      await phone.sees('绑定成功')
      await phone.page.getByText('绑定成功').waitFor({ state: 'hidden' })
    },
    open: phone => bindDevice(phone, '86000000000001'),
    send: phone => press(phone, '确认'),
    path: 'gps/_bind',
    says: '绑定成功',
    count: async () =>
      (await state<{ gpsImei?: string }[]>('cars')).filter(({ gpsImei }) => gpsImei === '86000000000001')
        .length,
    keeps: '86000000000001',
  },
])
