/*
 * Lists which buttons stand in the title bar of which page. Each row of `titleButtons` pairs a
 * list of buttons with strings of the form 'folder: name name', so one row serves pages from
 * several folders. The folder is needed to tell pages apart: `userInfo` in pages/comm has help and
 * more, while `userInfo` in pages/quorlin/twovotesall has help alone. A button is known by its
 * place in the row, so moving a page to another row can change the numbers its code must answer
 * to. `buttonsOf` in entry.ts works from a page entry's own `buttons` and does not read this
 * table.
 */
import { glyphs, type GlyphName } from '@/common/glyphs'

/**
 * One button as the table describes it. It carries no name or handler, so its number in the row is
 * all that tells it from its neighbours. The same action can have different numbers: filter is 0
 * where it stands first, 1 after help, and 2 on pages/comm/messages, where allRead comes between
 * them. Where a row has help, help is number 0, so adding it to a row that lacks it shifts the
 * other buttons by one.
 */
export interface TitleButton {
  /** A glyph of an icon font or a short label; an empty one hides the button until the page gives it a text. */
  text: string
  /**
   * Left out, the button keeps its usual place; in this table only '全选' on the photograph page
   * sets it. Floating a button does not change its number: '全选' is still 2, after help and
   * selectPhotos.
   */
  float?: 'left'
}

/**
 * Looks the character up once, when the module loads, and `GlyphName` lets the compiler reject a
 * name the font table lacks. The constants below are single objects shared by the rows that use
 * them, so writing a new text into `hidden` or `help` would change it for every page listed with
 * it; a page that alters a button needs its own copy. `hidden` still takes a number: on
 * contractorAdmittance it is 2, behind help and toTeams, and the page can fill it later without
 * moving the others.
 */
const glyph = (name: GlyphName): TitleButton => ({ text: glyphs[name] })
const label = (text: string): TitleButton => ({ text })
const hidden = label('')
const help = glyph('help')
const filter = glyph('filter')
const more = glyph('more')

/** Buttons in the title bar, numbered from 0, and the pages that have them: folder and names. */
export const titleButtons: [TitleButton[], string[]][] = [
  [
    [help],
    [
      'pages/comm: bindUserInfo forget forget2 changePassword about trajectory trajectoryUser addVehicleLedger staffing personnelBasicsInfo illegalDetails headquartersIllegal organizationDetails addUserDataZQ',
      'pages/quorlin: offLine_myBusiness_zq lookCheckRecord',
      'pages/quorlin/ticket: jobCard infrastructure roadGate distributionQuv distribution lowPressure ticketCardSheet',
      'pages/quorlin/illegal: illegalPersonnel leaderViolations',
      'pages/quorlin/control: addPerson entrust',
      'pages/quorlin/notices: notice helper noticesList',
      'pages/quorlin/onDuty: leaderRecordAdd findProblem',
      'pages/quorlin/weather: forecasts',
      'pages/quorlin/daily: dailyAddNew dailyCheckResultList',
      'pages/quorlin/twovotesall: examine userInfo',
      'pages/quorlin/leaderSupervision: leaderInfo editSupervisionPlan',
      'pages/quorlin/outsourcing: personnel personnelExamine',
      'pages/quorlin/count/loginCount: loginAccounting loginAccountingDetail',
      'pages/quorlin/nameList: numsList enterpriseNegativeDetail',
    ],
  ],
  [
    [help, filter],
    [
      'pages/comm: socialVehicleLedger joinTeam reportList',
      'pages/quorlin: riskQueryTable',
      'pages/quorlin/illegal: illegalQueryTable illegalCountry',
      'pages/quorlin/control: inspectionDayControl majorControl',
      'pages/quorlin/daily: dailyPlanning infoIdentify dailySearch',
      'pages/quorlin/operators: operators',
      'pages/quorlin/twovotesall: twovotesall',
      'pages/into/wmq/applianceStatistics: report1-1 report1-2',
      'pages/into/wmq/ledger: ledger',
      'pages/quorlin/count/dailyCount: dailyQuery jobAccounting wholeDailyCount',
      'pages/quorlin/count/contractorCount: contractorCount',
      'pages/quorlin/count/homeCount: homeTotalCount siteControl siteControl-illegal',
      'pages/quorlin/count/perception: sceneCount groudCount videoLzCount',
      'pages/quorlin/count/illegal: illegalCount',
      'pages/quorlin/count/inspectCount: inspectCount',
      'pages/quorlin/count/ticket: ticketCountQuery tickQueryList',
      'pages/quorlin/count/planCount: planCountQuery',
      'pages/quorlin/count/dailyScene: dailySceneCount',
      'pages/quorlin/count/car: carCount',
      'pages/quorlin/count/rankCount: rankCount',
      'pages/quorlin/leaderSupervision: leaderSupervision supervisionPlansManage',
      'pages/quorlin/nameList: personBlackList enterpriseBlacklist personNegative enterpriseNegative',
      'pages/quorlin/smartLock: gmList',
      'pages/quorlin/onDuty: leaderRecordManager',
    ],
  ],
  [
    [filter],
    [
      'pages/quorlin/control: inspectionDayControlAdd inspection',
      'pages/into/wmq/experimentManage/views: selectApp',
      'pages/quorlin/leaderSupervision: leaderManageList',
      'pages/quorlin/count/contractorCount: contractorCountList',
      'pages/quorlin/count/illegal: illegalQueryList',
      'pages/quorlin/count/planCount: planQueryListNew',
    ],
  ],
  [
    [help, more],
    [
      'pages/comm: ranksDetail contractorDetail userInfo',
      'pages/quorlin/onDuty: dealDutyPlan',
      'pages/quorlin/daily: dailyDetails',
    ],
  ],
  [
    [help, label('保存')],
    [
      'pages/comm: groupsDetail contractorQualifications contract ranksEstablish cutRanks',
      'pages/quorlin/onDuty: addDutyQuestion',
    ],
  ],
  [
    [help, filter, label('确定')],
    [
      'pages/comm: selectContractor selectSupervisor ranksLeadingCadre',
      'pages/quorlin: illegalClauseNew',
      'pages/quorlin/daily: ticketRelation',
    ],
  ],
  [[help, filter, label('保存')], ['pages/comm: addPersonnel']],
  [[help, label('确定')], ['pages/comm: teamName']],
  [
    [filter, label('确定')],
    [
      'pages/quorlin/daily: dailySearchRelationNew dailyAddSelRiskProcess',
      'pages/quorlin/leaderSupervision: addSupervisionPlan',
    ],
  ],
  [[filter, label('保存')], ['pages/quorlin/daily: dailyAddNewSelProjectNum']],
  [[help, glyph('allRead'), filter], ['pages/comm: messages']],
  [[glyph('edit')], ['pages/comm: tempOrganize']],
  [[help, glyph('toTeams'), hidden], ['pages/comm: contractorAdmittance']],
  [[help, glyph('toContractors'), hidden], ['pages/comm: ranksQuery']],
  [[help, filter, glyph('scope')], ['pages/quorlin: checkRecord']],
  [[filter, glyph('scope')], ['pages/quorlin: checkRecordList']],
  [[help, hidden], ['pages/quorlin/notices: helperList']],
  [[filter, hidden], ['pages/quorlin/notices: commonProblem']],
  [[help, label('编辑')], ['pages/quorlin: allMenu_tab_zq']],
  [[help, label('已发起')], ['pages/quorlin: myBusiness_zq_tab']],
  [[help, glyph('day'), glyph('risks')], ['pages/quorlin/daily: workFlow_zq']],
  [[help, glyph('toTerminalWork')], ['pages/quorlin/daily: digitalTerminal']],
  [[help, glyph('toTerminalPreparation')], ['pages/quorlin/daily: digitalwork']],
  [[help, glyph('selectPhotos'), { text: '全选', float: 'left' }], ['pages/quorlin/photo: photograph']],
  [[filter, glyph('add')], ['pages/quorlin/feedback: feedbackList']],
  [[hidden], ['pages/quorlin/feedback: detail']],
  [[label('清除'), label('保存')], ['pages/quorlin/photo: handwritingPage']],
  [[label('删除'), label('确定')], ['pages/quorlin/daily: planTemplate']],
  [[label('添加'), label('确定')], ['pages/quorlin/daily: dailyAddShowRiskProcess']],
  [
    [label('提交')],
    ['pages/quorlin/notices: commonProblemAdd helpAdd', 'pages/quorlin/feedback: feedbackAdd'],
  ],
  [[label('保存')], ['pages/quorlin/illegal: illegalRegister']],
  [[label('已审核')], ['pages/quorlin/daily: dailyCheckList']],
  [
    [label('添加')],
    ['pages/quorlin/smartDevice: superviseVideo', 'pages/into/wmq/qualityFeedback: qualityFeedback'],
  ],
  [[label('学习记录')], ['other/warningEducation/pages/safety: safety']],
  [
    [label('新建')],
    [
      'pages/into/periodicExperiment: backlogList',
      'pages/into/interimTrial: interim-trial',
      'pages/into/appliances: appliancesList',
      'pages/into/qualityManage: feedback',
    ],
  ],
  [
    [label('创建')],
    [
      'pages/into/wmq/collectNumber: collectNumber',
      'pages/into/wmq/experimentManage: experimentManage',
      'pages/into/wmq/inspection: inspection',
    ],
  ],
  [[label('扫票')], ['pages/into/wmq/workManage: workManage']],
  [[label('新增')], ['pages/into/wmq/spareRequirements: spareRequirements']],
  [[label('确定')], ['pages/into/wmq/collectNumber/views: selectStation']],
]
