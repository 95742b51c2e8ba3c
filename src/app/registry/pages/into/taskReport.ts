import { pagesIn } from '../../entry'

export default pagesIn('pages/into/taskReport', {
  Dischargerodtestreport: {},
  ElectroscopeReport: {},
  Footfastenerliftingplate: {},
  Groundwireoperatingrod: {},
  groundWireTestReport: {},
  helmetTestReport: {},
  insulatingBootsGlovesShoes: {},
  insulatingRodTestReport: {},
  InsulatingRope: {},
  insulatingRubberPadInsulatingCover: {},
  insulationPartitionTestReport: {},
  newApplianceTestReport: {},
  nuclearPhasorTestReport: {},
  safetyBeltTestReport: {},
  seatbeltTemplate: {},
  securityLineTestReport: {},
  tightenerInsulationTakeUpTemplate: {},
})
