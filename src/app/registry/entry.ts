/*
 * Turns the short notation of the page files into full paths and ready buttons. `pagesIn` puts the
 * folder before each name, at run time and in the type, so paths stay checkable literals.
 */
import { glyphs, type GlyphName } from '@/common/glyphs'
import type { PageEntry, TitleButton } from '@/platform/pages'

/** The pages of a folder by name; a name can lead into a folder below it. */
export function pagesIn<const F extends string, const N extends string>(
  folder: F,
  pages: Record<N, PageEntry>,
): Record<`${F}/${N}`, PageEntry> {
  return Object.fromEntries(
    Object.entries(pages).map(([name, entry]) => [`${folder}/${name}`, entry]),
  ) as Record<`${F}/${N}`, PageEntry>
}

const adding = ['新增', '新建', '创建', '添加']
const isGlyph = (text: string): text is GlyphName => text in glyphs

export const buttonsOf = ({ buttons = [] }: PageEntry): TitleButton[] =>
  buttons.map(button => {
    const given = typeof button === 'string' ? { name: button } : button
    // The entry's own fields are spread last, so a given text or float overrides these defaults.
    if (given.name === 'add') return { text: '新增', float: 'thumb', ...given }
    if (adding.includes(given.name)) return { text: given.name, float: 'thumb', ...given }
    return { text: isGlyph(given.name) ? glyphs[given.name] : given.name, ...given }
  })
