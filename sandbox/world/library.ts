import type { World } from '.'
import type { Row } from './workflow'

const behaviours: [text: string, type: string, category: string, major: string][] = [
  ['未经工作许可即开始工作', 'SERIOUS1', '01', '01|02|03'],
  ['无票（包括作业票、工作票及分票、操作票、动火票等）工作', 'SERIOUS1', '01', '01|02|03|08'],
  ['作业人员不清楚工作任务、危险点', 'SERIOUS1', '02', '01|02|03|04'],
  ['超出作业范围未经审批', 'SERIOUS1', '01', '01|02|03'],
  ['作业点未在接地保护范围', 'SERIOUS1', '03', '02|03'],
  ['漏挂接地线或漏合接地刀闸', 'SERIOUS1', '03', '01|02|03'],
  ['组立杆塔时，拉线未安装即登杆作业', 'SERIOUS1', '04', '02|08'],
  ['高处作业、攀登或转移作业位置时失去保护', 'SERIOUS1', '04', '01|02|03|08'],
  ['在带电设备附近作业前未计算校核安全距离', 'SERIOUS2', '03', '01|02|03'],
  ['两个及以上专业、单位参与的作业未成立现场指挥机构', 'SERIOUS2', '02', '02|08'],
  ['约时停、送电', 'SERIOUS2', '01', '02|03'],
  ['擅自变更现场安全措施', 'SERIOUS2', '03', '01|02|03'],
  ['三级及以上风险作业管理人员未到岗到位', 'SERIOUS2', '02', '01|02|03|08'],
  ['使用达到报废标准的或超出检验期的安全工器具', 'SERIOUS3', '05', '01|02|03|04|08'],
  ['工作负责人、工作许可人不按规定办理终结手续', 'SERIOUS3', '01', '01|02|03'],
  ['未按规定开展现场勘察或未留存勘察记录', 'SERIOUS3', '02', '02|03|08'],
  ['脚手架、跨越架未经验收合格即投入使用', 'SERIOUS3', '04', '08'],
  ['现场作业人员未经安全准入考试并合格', 'SERIOUS3', '02', '01|02|03|04|08'],
  ['进入作业现场未正确佩戴安全帽', 'GENERAL', '05', '01|02|03|04|08'],
  ['作业现场未按要求设置围栏和标示牌', 'GENERAL', '03', '01|02|03|04|08'],
  ['工作班成员未在工作票上签名确认', 'GENERAL', '01', '01|02|03|04'],
  ['梯子使用时无人扶持', 'GENERAL', '04', '03|04'],
  ['绝缘手套使用前未做充气检查', 'GENERAL', '05', '03|04'],
  ['工具、材料高空抛掷', 'GENERAL', '04', '02|03|08'],
  ['接地线装设时人体触碰未接地的导线', 'GENERAL', '03', '02|03'],
  ['有限空间作业未执行“先通风、再检测、后作业”', 'SERIOUS1', '02', '01|02|03|08'],
  ['杆塔上有人时调整或拆除拉线', 'SERIOUS1', '04', '02|03|08'],
  ['未经批准擅自解除闭锁装置进行倒闸操作', 'SERIOUS1', '01', '01|03'],
  ['放线区段有跨越、平行带电线路时未采取接地措施', 'SERIOUS2', '03', '02|08'],
  ['起吊作业时吊臂下方有人停留或通过', 'SERIOUS2', '04', '01|02|03|08'],
  ['作业现场视频监控终端无存储卡或不满足存储要求', 'SERIOUS3', '05', '01|02|03|04|08'],
  ['动火作业未按规定办理动火工作票', 'SERIOUS3', '01', '01|02|03|08'],
  ['在易燃易爆场所吸烟或使用明火', 'SERIOUS3', '03', '01|02|03|04|08'],
  ['工作票所列安全措施与现场实际不符', 'SERIOUS3', '01', '01|02|03|04'],
  ['工作负责人未佩戴明显标识', 'GENERAL', '02', '01|02|03|04|08'],
  ['班前会未交代危险点或无交底记录', 'GENERAL', '02', '01|02|03|04|08'],
  ['电动工具外壳未接地或未使用漏电保护器', 'GENERAL', '05', '01|02|03|04|08'],
  ['氧气瓶与乙炔瓶安全距离不足', 'GENERAL', '05', '01|02|08'],
  ['更换表计时未验明无电压', 'GENERAL', '03', '04'],
  ['施工机械未按规定支垫或支腿未伸出', 'GENERAL', '04', '02|03|08'],
]
const points: Record<string, number> = { SERIOUS1: 12, SERIOUS2: 6, SERIOUS3: 4, GENERAL: 2 }

/** What a violation can be called by. */
export const clausesOf = (world: World): Row[] =>
  world.part('clauses', () =>
    behaviours.map(([description, type, category, major], at) => ({
      id: `W${String(at + 1).padStart(31, '0')}`,
      description,
      accordingTerm: `《电力安全工作规程》第 ${3 + (at % 9)}.${1 + (at % 7)} 条`,
      type,
      category,
      major,
      score: points[type],
      character: ['1', '2', '3'][at % 3],
      stage: ['1', '2', '3'][at % 3],
    })),
  )

const dangers: [factor: string, level: number, step: string][] = [
  ['误登带电杆塔', 2, '登杆'],
  ['高处坠落', 3, '登杆'],
  ['反送电', 2, '装设接地线'],
  ['物体打击', 4, '传递材料'],
  ['倒杆断线', 2, '紧线'],
  ['交通意外', 5, '运输'],
]
/** Risks that the steps of a job bring. */
export const risksOf = (world: World): Row[] =>
  world.part('risks', () =>
    dangers.map(([factor, level, step], at) => ({
      id: `R${String(at + 1).padStart(31, '0')}`,
      factor,
      level: String(level),
      speciality: '03',
      workType: '0301',
      firstProcedureName: '架空线路检修',
      secondProcedureName: step,
    })),
  )

const steps: [speciality: string, device: string, context: string, level: string][] = [
  ['03', '跌落式熔断器', '登杆更换，拉开上下引线', '01'],
  ['03', '接地线', '验电后装设接地线', '02'],
  ['03', '配电变压器', '停电吊装', '01'],
  ['03', '低压电缆', '敷设与接头制作', '03'],
  ['03', '柱上开关', '吊装就位，连接引线', '02'],
  ['03', '低压电缆', '开挖电缆沟', '03'],
  ['01', '主变压器', '吊罩检查', '01'],
  ['01', '断路器', '机构检修', '02'],
  ['01', '保护屏', '二次回路拆接线', '03'],
  ['02', '杆塔', '带电登塔检查', '01'],
  ['02', '绝缘子', '更换整串绝缘子', '02'],
  ['19', '换流阀', '阀厅登高作业', '01'],
]
/** Steps of a job that are dangerous in themselves; plans name those of each day. */
export const proceduresOf = (world: World): Row[] =>
  world.part('procedures', () =>
    steps.map(([specialityCode, deviceName, context, riskLevel], at) => ({
      id: `G${at + 1}`,
      code: `GX-${specialityCode}-${String(at + 1).padStart(3, '0')}`,
      deviceName,
      context,
      riskLevel,
      generalResult: '1;2',
      otherResult: '引起线路跳闸',
      specialityCode,
      preventionMeasures: '作业前核对双重名称，验明确无电压后装设接地线；专人监护。',
      controlMeasures: '按作业指导书逐项执行，完成一项确认一项。',
    })),
  )
