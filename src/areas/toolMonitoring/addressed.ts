/** Members of a request from those of an address; what is missing travels as the empty text. */
export const addressed = (
  query: Record<string, string>,
  names: Record<string, string>,
): Record<string, string> =>
  Object.fromEntries(Object.entries(names).map(([member, name]) => [member, query[name] ?? '']))
