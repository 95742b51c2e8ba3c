export interface FoundResource {
  title: string
  content?: string
  tags: string
  resourcesType: string
}

/** A copy in which each occurrence of the word is marked, in any case and as it was written. */
export function highlighted(result: FoundResource, word: string): FoundResource {
  const sought = new RegExp(word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'gi')
  const mark = (text: string) =>
    word ? text.replace(sought, found => `<font color="#FF9519">${found}</font>`) : text
  const { title, content, tags } = result
  return {
    ...result,
    title: mark(title),
    tags: mark(tags),
    ...(content !== undefined && { content: mark(content.replace(/<[^<>]+>/g, '')) }),
  }
}
