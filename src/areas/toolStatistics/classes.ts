/** The classes of tools, and the member that counts each. */
export const toolClasses = [
  { key: 'oneCategory', name: '绝缘类', color: '#327dfc' },
  { key: 'twoCategory', name: '个体防护类', color: '#29d4b1' },
  { key: 'threeCategory', name: '登高类', color: '#ffb751' },
  { key: 'fourCategory', name: '智能终端类', color: '#ccc751' },
] as const
