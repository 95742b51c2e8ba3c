/** Positions of people, as the statistics of logins tell them apart, and whose people they are. */
export const personCategories = [
  { name: '全部', value: '', kind: '' },
  { name: '领导', value: 'LEADER', kind: 'MAIN_PERSON' },
  { name: '中层', value: 'MIDDLE', kind: 'MAIN_PERSON' },
  { name: '管理', value: 'MANAGER', kind: 'MAIN_PERSON' },
  { name: '班组', value: 'BASIC', kind: 'MAIN_PERSON' },
  { name: '外协', value: 'OUT_PERSON', kind: 'OUT_PERSON' },
]
