// The phone's capabilities inside the enterprise messaging platform, where no container of our own is there.
// Loaded there only.
export * from './apps'
export * from './bluetooth'
export * from './positions'
export * from './scan'
export * from './screen'
export * from './uncalled'
