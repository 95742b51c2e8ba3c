/*
 * Expands a short table of findings into full violation records, with people, clause and work plan
 * looked up in the same world. The list is made once through world.part and kept, so later changes
 * to a record stay. Dates count back from world.since, and many other values follow from the
 * position in the table, so inserting a row in the middle changes the ids, dates and levels of
 * those after it. A row without accounts stands for another province and takes fixed names instead
 * of people.
 */
import { addDays, formatDate } from '../../src/common/public/dates'
import { settings } from '../../src/settings'
import type { World } from '.'
import { fieldworkOf } from './fieldwork'
import { clausesOf } from './library'
import { byAccount, type Row } from './workflow'

/** A violation that a check of a higher level has found, in this province or in another one. */
export interface LeaderViolation extends Row {
  violationfileId: string
  businessStatus: string
  violationStatus: string
  /**
   * Starts out empty except for records with the status "04".
   */
  appealStatus: string
  appealTime: string
  /**
   * Starts with one entry for the status "09" and as an empty list for the others.
   */
  corrections: Row[]
}

/**
 * The clause is an index into clausesOf, counted from 0, and must exist there, because the record
 * reads its description without a check. A row without a unit belongs to 云溪供电公司.
 */
const found: [status: string, people: string[], clause: number, unit?: string][] = [
  ['06', ['worker3', 'worker4'], 7],
  ['01', ['member'], 18],
  ['04', ['worker1'], 10],
  ['03', ['worker2'], 20],
  ['10', ['worker4'], 15],
  ['06', ['worker5'], 5, '青岚供电公司'],
  ['06', [], 13, '邻省电力公司滨海供电公司'],
  ['10', [], 2, '邻省电力公司湖东供电公司'],
  ['09', ['worker2'], 22],
]

export const leaderViolationsOf = (world: World): LeaderViolation[] =>
  world.part('leaderViolations', () =>
    found.map(([businessStatus, accounts, clause, unit = '云溪供电公司'], at) => {
      const people = accounts.map(account => byAccount(world, account))
      // Findings lie three days apart, the newest two days before the world was made: the first
      // row is 2 days back, the fourth 11.
      const day = formatDate(addDays(new Date(world.since), -2 - at * 3))
      const isOurs = accounts.length > 0
      const { description, accordingTerm } = clausesOf(world)[clause]!
      // Takes the first day directed by one of these people. Someone who was merely a worker finds
      // none, and rows without people never do; workPlanId is then undefined.
      const plan = fieldworkOf(world).days.find(each => people.some(({ id }) => each.directorId === id))
      // Order matters in this object: the part for "04" is spread last so that its appealTime
      // replaces the empty one, and for other statuses it spreads nothing. Photo ids advance by
      // two for each record, so the first has 1 and 2 and the second 3 and 4. Only records of
      // another province carry originalMessage, as JSON text that a reader has to parse.
      return {
        violationfileId: `H${String(at + 1).padStart(31, '0')}`,
        checkLevel: at % 2 ? '02' : '01',
        checkStaff: '总部督查三组',
        punishDate: day,
        violationDate: day,
        violationStaff: isOurs ? people.map(({ name }) => name).join(';') : '王海;李涛',
        violationStaffId: people.map(({ id }) => id).join(';'),
        provinceName: isOurs ? '示例省电力公司' : '邻省电力公司',
        provinceCode: isOurs ? settings.homeProvinceCode : '000002',
        violationNature: ['01', '02', '03'][at % 3],
        violationfileFrom: at % 2 ? '02' : '01',
        violationLevel: ['01', '02'][at % 2],
        businessStatus,
        violationStatus: businessStatus,
        appealStatus: businessStatus === '04' ? '04' : '',
        violationOrg: unit,
        violationOrgId: world.organisations.find(({ name }) => name === unit)?.id,
        violationContent: description,
        violationClause: accordingTerm,
        violationPhoto: [1, 2].map(number => `a9${String(at * 2 + number).padStart(30, '0')}`).join(';'),
        workPlanId: plan?.id,
        originalMessage: isOurs
          ? undefined
          : JSON.stringify({
              data: {
                dataList: [
                  {
                    workPlanInfo: {
                      workriskLevel: '3',
                      gridriskLevel: '07',
                      voltageLevel: '32',
                      liveWorkFlag: '02',
                      workManager: '王海',
                      workPlace: '滨海市临港变电站',
                      workOrg: '滨海供电公司变电运检中心',
                      buildManageOrg: '滨海供电公司',
                      workcontents: '110kV 断路器更换',
                      beginTime: `${day} 08:00:00`,
                      endTime: `${day} 18:00:00`,
                    },
                  },
                ],
              },
            }),
        appealTime: '',
        corrections:
          businessStatus === '09'
            ? [
                {
                  correctHandler: '沈安',
                  correctHandlerId: byAccount(world, 'supervisor').id,
                  violationCorrectReason: '已重新交底',
                  correctTime: `${day} 16:30:00`,
                  refuseCorrectComments: '没有交底记录',
                  correctExamineTime: `${day} 17:20:00`,
                },
              ]
            : [],
        ...(businessStatus === '04' && {
          appealTime: `${day} 15:20:00`,
          appealHandler: '沈安',
          appealHandlerId: byAccount(world, 'supervisor').id,
          appealHandlerOrg: '安全监察部',
          appealHandlerTel: byAccount(world, 'supervisor').phone,
          appealRejectP: '总部督查三组',
          appealExamineTime: `${day} 17:05:00`,
          refuseReviewComments: '现场视频清楚，申诉理由不成立',
        }),
      }
    }),
  )
