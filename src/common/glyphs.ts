/** The signs of the title-bar buttons. The icon table draws them. */
export const glyphs = {
  help: '\uE534',
  filter: '\uE466',
  more: '\uE562',
  allRead: '\uE560',
  add: '\uE468',
  selectPhotos: '\uE472',
  edit: '\uE62A',
  scope: '\uE63A',
  scopeMine: '\uE752',
  scopeMiddle: '\uE6DE',
  toTeams: '\uE66A',
  toContractors: '\uE68C',
  day: '\uE637',
  risks: '\uE604',
  toTerminalWork: '\uE65D',
  toTerminalPreparation: '\uE63D',
  closed: '\uE600',
  opened: '\uE601',
  rows: '\uE618',
} as const

export type GlyphName = keyof typeof glyphs
