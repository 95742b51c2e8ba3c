import { addDays, formatDate } from '../../src/common/public/dates'
import { route, type Call, type Json } from '../server/routes'
import { fieldworkOf, type Day } from '../world/fieldwork'
import { rowsBelow, teamSize, wordOf } from '../world/statistics'

// --- shortcuts -----------------------------------------------------------------------------------------------------

const menusOf = ({ world, path }: Call) =>
  (world.part('menus', () => ({}) as Record<string, Json>)[path.split('/').pop()!] ??= {
    leader: ['zyjhbz', 'jcjhcx'],
    group: ['bzgk', 'zyjhbz'],
  })
route('GET', '/quv-app/2.0/menu/custom/*', menusOf)
route('PUT', '/quv-app/2.0/menu/custom/*', call => {
  Object.assign(menusOf(call), call.body)
  return { success: true, message: '保存成功' }
})

// --- figures of the statistics service -------------------------------------------------------------------------------

const keysOf: Record<string, (day: Day) => unknown> = {
  STATE: day => day.state,
  RISK_LEVEL: day => day.riskLevel,
  ELECTRIC_MODE: day => day.electricMode,
  SPECIALITY: day => day.speciality,
  VOLTAGE: day => day.voltage,
  WORKER_COUNT_TYPE: teamSize,
}

function counted(days: Day[], groups: string) {
  const workers = days.reduce((sum, day) => sum + day.workers.length + 1, 0)
  const filmed = Math.ceil(days.length / 2)
  return {
    summaryRow: {
      COUNT: days.length,
      WORKER_COUNT: workers,
      COUNT_OF_CAMERA: filmed,
      RATE_OF_CAMERA: days.length ? `${Math.round((filmed / days.length) * 100)}%` : '0%',
      COUNT_OF_FC: 0,
      COUNT_OF_HELMET: filmed,
      COUNT_OF_BALL: Math.floor(filmed / 2),
      COUNT_OF_DT: 0,
    },
    eachTables: groups
      .split(',')
      .filter(Boolean)
      .map(name => {
        const keys = [...new Set(days.map(day => String(keysOf[name]?.(day) ?? '')))]
        return {
          name,
          rows: keys.map(key => ({
            '@key': key,
            COUNT: days.filter(day => String(keysOf[name]?.(day) ?? '') === key).length,
          })),
        }
      }),
  }
}

const inspectionKinds: Record<string, string> = {
  BY_SELF: '到岗到位安全检查',
  BY_SAFETY: '现场安全督察(三级安全督察)',
}

const words: Record<string, number> = { '@yesterday': -1, '@today': 0, '@tomorrow': 1 }

/** Rows that say the same become one with their count. */
function grouped(rows: Json[]) {
  const texts = rows.map(row => JSON.stringify(row))
  return [...new Set(texts)].map(text => ({
    ...(JSON.parse(text) as Json),
    COUNT: texts.filter(other => other === text).length,
  }))
}

route('GET', '/quv-sl/sl/name/group_model/data', ({ world, query, now }) => {
  const { days, inspections } = fieldworkOf(world)
  const asked = query.PERIOD ?? query.DATE_ ?? query.TIME ?? ''
  const shift = words[asked]
  const period =
    shift === undefined
      ? asked.replaceAll('-', '').slice(0, 8)
      : formatDate(addDays(new Date(now), shift), 'yyyyMMdd')
  const root = query.ROOT_GROUP_ID
  const inside = days.filter(
    day => (!period || day.period === period) && (!root || String(day.groupPath ?? '').includes(root)),
  )
  const visits = inspections.flatMap((each): Json[] => {
    const day = inside.find(({ id }) => id === each.planId)
    const kind = inspectionKinds[String(each.type ?? 'BY_SELF')]
    return day ? [{ ...each, kind, RISK_LEVEL: wordOf('RiskLevel', day.riskLevel) }] : []
  })
  if (query.name === 'PLA_INSPECTION') {
    const planned = visits.filter(visit => visit.planned)
    const stateOf = (state: unknown) => (state === 'COMPLETED' ? '已执行' : '未开始')
    return {
      rows: grouped(
        planned.map(({ kind, state, RISK_LEVEL }) => ({ TYPE: kind, STATE: stateOf(state), RISK_LEVEL })),
      ),
    }
  }
  if (query.name === 'PLA_VIOLATION')
    return {
      rows: grouped(
        visits.flatMap(({ kind, violations, RISK_LEVEL }) =>
          ((violations ?? []) as Json[]).map(() => ({ INSPECTION_TYPE: kind, RISK_LEVEL })),
        ),
      ),
    }
  const states = query.STATE?.split('~')
  const groups = query['@groups'] ?? ''
  const found = inside.filter(day => !states || states.includes(day.state))
  const above = query.$ROOT_GROUP_ID || root
  return {
    ...counted(found, groups),
    ...(groups.includes('ROOT_GROUP_ID') && { rows: rowsBelow(world, found, above ?? '', groups) }),
  }
})

// --- violations that everybody sees ----------------------------------------------------------------------------------

const exposed = [
  ['何平', '未正确佩戴安全帽进入作业现场'],
  ['孙宁', '接地线装设顺序错误'],
  ['周明', '高处作业未使用后备保护绳'],
]
route('GET', '/quv-pla/extra/violators/_exposure', ({ world }) =>
  exposed.map(([name, remark], at) => {
    const person = world.people.find(each => each.name === name)
    return {
      violation: { id: `V${at}`, remark, attachmentIds: [person?.photoId] },
      violator: {
        personId: person?.id,
        personName: name,
        commitTime: formatDate(new Date(world.since - at * 86_400_000), 'yyyy-MM-dd HH:mm:ss'),
      },
    }
  }),
)
route('GET', '/quv-pla/leader/violators/_exposure', ({ world }) => ({
  total: exposed.length,
  items: exposed.map(([name, text], at) => ({
    violationfileId: `H${at}`,
    violationStaff: name,
    violationDate: formatDate(new Date(world.since - at * 86_400_000)),
    violationContent: text,
    violationPhoto: world.people.find(each => each.name === name)?.photoId,
  })),
}))

route('POST', '/quv-pla/plan/gis/create', ({ world, body }) => {
  world.part('track', () => [] as Json[]).push(body)
  return { success: true }
})
