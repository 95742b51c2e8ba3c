/** Code tables: "code name" entries; a third word names the parent. */
export const entries = (table: string) =>
  table.split(';').map(row => {
    // Spaces separate the parts, so a name cannot contain one: whatever follows it would become
    // the parent's name. "01 变电" gives the value "01", the name "变电" and no parent.
    const [value = '', name = '', parentName = null] = row.trim().split(' ')
    return { value, name, parentName, parentValue: null as string | null, children: [] }
  })

/**
 * Parses each table anew, so two tables made from the same text, such as Pool and OutCompanyPool,
 * share no rows.
 */
const maps = (tables: Record<string, string>) =>
  Object.fromEntries(Object.entries(tables).map(([name, table]) => [name, entries(table)]))

const pools = 'INACTIVE 待用池;FREELY 自由池;WORKING 作业池;FORBIDDEN 禁入池;RETIRED 退出池'
export const personDictionaries = maps({
  Sex: '1 男;2 女',
  Speciality:
    '01 变电;02 输电;03 配电;04 营销;05 后勤;06 信通;07 调度;08 基建;15 发电;16 设计;17 制造;19 直流;20 试验',
  ProjectType: '01 技改;02 大修;03 基建;04 其他',
  Pool: pools,
  OutCompanyPool: pools,
  CompanyClassification:
    'POWER 电力;BUILDING 土建;COMMUNICATION 通信施工;OTHER 其他;SUPERVISION 监理;MANUFACTURER 厂家;DESIGN 设计',
  TeamCharacter:
    'CONTRACT 外包(承包商);INTERNAL 外包(产业/直属);SPECIALITY 专业分包;SUBCONTRACT 劳务分包;MAINTENANCE 维保服务',
})

export const planDictionaries = maps({
  RiskLevel: '1 一级;2 二级;3 三级;4 四级;5 五级',
  ProceduresRiskLevel: '01 高;02 中;03 低',
  DailyAllPlanState:
    'NOT_STARTED 未开工;WORKING 已开工;FINISHED 已作业;COMPLETED 已收工;PAUSED 间断中;SUSPEND 已暂停;REVOKED 已取消',
  WholePlanState:
    'NOT_STARTED 未开工;WORKING 已开工;FINISHED 已作业;COMPLETED 已收工;PAUSED 间断中;REVOKED 已取消',
  PlanDataSource: 'QUV 自建;NEWKRD 共享',
  InspectionType:
    'BY_SELF 到岗到位;BY_SAFETY 督查督纠;BY_PANGTSA 自查自纠;BY_STRAIGHT 直接督查;BY_VIDEO 视频督查;BY_FAR 远程督查;BY_PROFESSION 专业检查',
  InspectionState: 'NOT_STARTED 未开始;COMPLETED 已执行',
  ImplicatorRole: 'DIRECTOR 工作负责人;SIGNER 工作票签发人;LEADER 班组长;MANAGER 管理人员',
  ImplicatorType: 'RELATED 连带;SHARED 共担',
  Voltage: '07 380V;22 10kV;25 35kV;32 110kV;33 220kV;35 500kV;08 0.4kV',
  WorkCharacter: '01 检修施工;02 巡视运维;03 消缺;04 基建施工;05 低压抢修',
  WorkElectricMode:
    'POWER_CUT_WORKING 停电作业;NO_POWER_CUT_WORKING 不停电作业;NON_ELECTRICITY_RELATED 非涉电作业;LIVE_WORKING 带电作业',
  SRP_GRIDRISK_LEVEL: '05 五级;06 六级;07 七级;08 八级;09 无',
  ViolationSource: '1 现场检查;2 视频督查;3 档案抽查',
  InspectionLevel: '1 省公司;2 地市公司;3 县公司;4 施工;5 监理',
  GeneralResults: '1 人身触电;2 高处坠落;3 物体打击',
  TicketStatus: 'WAIT_SIGN 待签发;WAIT_PERMISSION 待许可;WAIT_END 待终结;ARCHIVED 归档;INVALID 作废',
  TicketType: '1 停电;2 不停电;3 低压;4 抢修',
  TicketCategory: '01 配电第一种工作票;02 配电第二种工作票;03 低压工作票;04 作业卡;05 抢修单',
  ViolationType:
    'GENERAL 一般违章;SERIOUS 严重违章;SERIOUS1 Ⅰ类严重违章;SERIOUS2 Ⅱ类严重违章;SERIOUS3 Ⅲ类严重违章',
  ViolationCharacter: '1 行为违章;2 装置违章;3 管理违章',
  ViolationCategory: '01 两票执行;02 作业组织;03 安全措施;04 高处作业;05 工器具',
  ViolationStage: '1 作业前;2 作业中;3 作业后',
  ViolationMajor: '01 变电;02 输电;03 配电;04 营销;08 基建',
  OutCompanyUndertakeLevel: '1 一级;2 二级;3 三级;4 四级;5 五级',
  SubProblemCategory: '01 变电;02 输电;03 配电;04 营销;08 基建',
  PlanState:
    'NOT_STARTED 未开工;WORKING 已开工;FINISHED 已作业;COMPLETED 已收工;PAUSED 间断中;SUSPEND 已暂停;REVOKED 已取消',
})

/** Work types stand under their speciality; some have their own characters and kinds of tickets. */
const workTypes: Record<string, string> = {
  '01': '0101 主变检修;0102 开关检修;0103 二次检修',
  '02': '0201 线路检修;0202 线路带电作业',
  '03': '0301 配电检修;0302 配电抢修;0303 配电带电作业;0305 配网工程',
  '04': '0401 装表接电;0402 用电检查',
  '08': '0801 土建施工;0802 组塔架线',
}
/**
 * The spread copies each entry, but children is the TicketCategory array itself. A change to that
 * table's rows therefore shows under every character, and these characters are in turn shared by
 * all work types that have them.
 */
const characters = entries('01 检修施工;02 巡视运维;03 消缺').map(entry => ({
  ...entry,
  children: planDictionaries.TicketCategory,
}))
// Hangs the work types into the existing speciality rows, so it must run before WorkType is
// gathered from their children below. A speciality without a list gets a single type: "05" gets
// "0501 其他". Characters go to all types of "04" and to "0305"; the other types have no children.
for (const speciality of personDictionaries.Speciality!)
  Object.assign(speciality, {
    children: entries(workTypes[speciality.value] ?? `${speciality.value}01 其他`).map(type => ({
      ...type,
      parentName: speciality.name,
      parentValue: speciality.value,
      children: speciality.value === '04' || type.value === '0305' ? characters : [],
    })),
  })

/** The same types in one table. The plan service keeps them apart from its specialities. */
planDictionaries.WorkType = personDictionaries
  .Speciality!.filter(({ value }) => workTypes[value])
  .flatMap(({ children }) => children)
// Copies the rows before emptying their children. Assigning the person tables directly and
// clearing them would also take the work types away from the person service.
for (const name of ['Speciality', 'ProjectType'])
  planDictionaries[name] = personDictionaries[name]!.map(entry => ({ ...entry, children: [] }))

/** An area brings the tables that only its pages need: 'person' for what /quv-otp/ serves, 'plan' for /quv-pla/. */
export function addDictionaries(service: 'person' | 'plan', tables: Record<string, string>): void {
  // The services have separate sets of names, so a name taken in one is still open in the other.
  const all = service === 'person' ? personDictionaries : planDictionaries
  for (const [name, rows] of Object.entries(maps(tables))) {
    // Refuses to replace a table, since two areas using one name would otherwise silently change
    // each other's codes. Importing modules call this as they load, so a clash shows at start.
    if (all[name]) throw new Error(`the dictionary ${name} is there already`)
    all[name] = rows
  }
}

/** The words of a table by their codes, from either service. */
export function wordsOf(table: string): Record<string, string> {
  // The plan service goes first when both have the table, as with Speciality. Here entries is the
  // found table and hides the parsing function of that name.
  const entries = planDictionaries[table] ?? personDictionaries[table]
  if (!entries) throw new Error(`there is no dictionary ${table}`)
  // Takes the top level only: for Speciality that is "01" to "变电", without the work types below
  // it. Were a code listed twice, the later name would win.
  return Object.fromEntries(entries.map(({ value, name }) => [value, name]))
}
