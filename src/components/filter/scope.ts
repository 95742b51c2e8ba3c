import { personInfo } from '@/common/session'
import type { FilterField, FilterValues } from './fields'

// Conditions on organisation and person. They change one another.

const me = () => {
  const { id = '', name = '', ...person } = personInfo() ?? {}
  return { id, name, ...person }
}
const group = (groupId = '', groupName = ''): FilterValues => ({ groupId, groupName })

/** Most lists begin with the organisation that the person looks after. */
export const ownUnit = (): FilterValues => group(me().unitId, me().unitName)

const scopes: { name: string; of: () => FilterValues }[] = [
  { name: '本人', of: () => ({ ...group(), personId: me().id }) },
  { name: '本班组', of: () => ({ ...group(me().teamId, me().teamName), personId: '' }) },
  { name: '本部门', of: () => ({ ...group(me().deptId, me().deptName), personId: '' }) },
  { name: '本单位', of: () => ({ ...ownUnit(), personId: '' }) },
  { name: '外单位', of: () => ({ ...group(me().unitId, '外单位'), personId: '' }) },
]

const numbered = (...names: string[]) => names.map((name, index) => ({ name, value: String(index) }))

export const scopeFields = {
  organisation: {
    kind: 'organisation',
    label: '组织机构',
    key: 'groupId',
    nameKey: 'groupName',
    linked: { keys: [], change: () => ({ orangizeMode: '', isOrgTeam: '' }) },
  },
  scope: {
    kind: 'choice',
    label: '',
    key: 'orangizeMode',
    choices: () => numbered(...scopes.map(scope => scope.name)),
    linked: {
      keys: ['groupId', 'groupName', 'personId'],
      change: ({ orangizeMode }) => (orangizeMode ? (scopes[Number(orangizeMode)]?.of() ?? {}) : {}),
    },
  },
  unit: {
    kind: 'choice',
    label: '单位范围',
    key: 'groupModeApp',
    always: true,
    choices: () => numbered('全部', '本单位', '外单位'),
  },
  /** Ticked, the organisation is the own team; unticked, it is what it was before. */
  ownTeam: {
    kind: 'check',
    label: '本班组',
    key: 'isOrgTeam',
    linked: {
      keys: ['groupId', 'groupName'],
      change: ({ isOrgTeam, groupId, groupName }, notes) => {
        if (isOrgTeam) {
          Object.assign(notes, group(groupId, groupName))
          return group(me().teamId, me().teamName)
        }
        return notes.groupId ? group(notes.groupId, notes.groupName) : ownUnit()
      },
    },
  },
  mine: {
    kind: 'choice',
    label: '我的作业',
    key: 'directorQueryIndex',
    always: true,
    choices: () => numbered('全部', '我负责的', '我参与的'),
    linked: {
      keys: ['directorId', 'directorName', 'personIdApp'],
      change: ({ directorQueryIndex }) => ({
        directorId: directorQueryIndex === '1' ? me().id : '',
        directorName: directorQueryIndex === '1' ? me().name : '',
        personIdApp: directorQueryIndex === '2' ? me().id : '',
      }),
    },
  },
  director: {
    kind: 'person',
    label: '负责人',
    key: 'directorId',
    nameKey: 'directorName',
    code: 'CODE_PLAN_LEADER_PERSON',
    linked: {
      keys: [],
      // "我负责的" is the same condition as oneself being the director.
      change: ({ directorId, directorQueryIndex }): FilterValues => {
        if (directorQueryIndex === undefined) return {}
        if (directorId && directorId === me().id) return { directorQueryIndex: '1', personIdApp: '' }
        return directorQueryIndex === '1' ? { directorQueryIndex: '0' } : {}
      },
    },
  },
  leader: {
    kind: 'person',
    label: '领导姓名',
    key: 'leaderId',
    nameKey: 'leaderName',
    code: 'CODE_PLAN_LEADER_PERSON',
  },
} satisfies Record<string, FilterField>
