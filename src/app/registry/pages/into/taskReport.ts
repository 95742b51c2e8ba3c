/*
 * Registers the trial report pages for different kinds of safety tool. Their examples share one
 * shape, an fcId followed by a reportId, so none of them needs a click path from another page.
 */
import { pagesIn } from '../../entry'

/**
 * Keys mix upper and lower case first letters, and they are the last part of the page path. viewOf
 * looks for '/src/' + path + '.vue' by exact spelling, so writing electroscopeReport for
 * ElectroscopeReport would ask for another file and end at UnbuiltPage if there is none.
 */
export default pagesIn('pages/into/taskReport', {
  Dischargerodtestreport: { title: '放电棒试验报告', example: 'fcId=013000000000301&reportId=R1' },
  ElectroscopeReport: { title: '验电器试验报告', example: 'fcId=013000000000006&reportId=R1' },
  Footfastenerliftingplate: { title: '脚扣升降试验报告', example: 'fcId=013000000000011&reportId=R1' },
  Groundwireoperatingrod: { title: '接地线操作棒试验报告', example: 'fcId=013000000000008&reportId=R1' },
  groundWireTestReport: { title: '接地线试验报告', example: 'fcId=013000000000007&reportId=R1' },
  helmetTestReport: { title: '安全帽试验报告', example: 'fcId=013000000000307&reportId=R1' },
  insulatingBootsGlovesShoes: {
    title: '绝缘靴绝缘手套绝缘鞋试验报告',
    example: 'fcId=013000000000004&reportId=R1',
  },
  insulatingRodTestReport: { title: '绝缘棒试验报告', example: 'fcId=013000000000009&reportId=R1' },
  InsulatingRope: { title: '绝缘绳试验报告', example: 'fcId=013000000000304&reportId=R1' },
  insulatingRubberPadInsulatingCover: {
    title: '绝缘胶垫绝缘罩试验报告',
    example: 'fcId=013000000000010&reportId=R1',
  },
  insulationPartitionTestReport: { title: '绝缘隔板试验报告', example: 'fcId=013000000000305&reportId=R1' },
  newApplianceTestReport: { title: '新器具试验报告', example: 'fcId=013000000000005&reportId=R1' },
  nuclearPhasorTestReport: { title: '核相器试验报告', example: 'fcId=013000000000303&reportId=R1' },
  safetyBeltTestReport: { title: '放电棒试验报告', example: 'fcId=013000000000301&reportId=R1' },
  seatbeltTemplate: { title: '安全带试验报告', example: 'fcId=013000000000003&reportId=R1' },
  securityLineTestReport: { title: '保安线试验报告', example: 'fcId=013000000000302&reportId=R1' },
  tightenerInsulationTakeUpTemplate: {
    title: '紧线器绝缘收线器葫芦试验报告模板',
    example: 'fcId=013000000000306&reportId=R1',
  },
})
