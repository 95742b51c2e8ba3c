/** Makers are known by their names without what every company is called; each word goes once. */
export const shortMaker = (name?: string | number): string =>
  ['有限', '股份', '公司'].reduce((left, word) => left.replace(word, ''), String(name ?? ''))
