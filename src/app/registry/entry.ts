import { glyphs, type GlyphName } from '@/common/glyphs'

export interface TitleButton {
  /** What the page calls it: a sign's name, or the word that stands on it. */
  name: string
  /** The sign or word that is shown; an empty one hides the button until the page gives it a text. */
  text: string
  /** At the thumb stands what adds a record. */
  float?: 'left' | 'thumb'
}

/** A sign by its name ('help', 'filter'), or a word as it stands ('保存'). */
type ButtonText = GlyphName | (string & {})

/** What the container draws around a page. */
export interface PageEntry {
  /** Without one the page shows the app's name until it sets its own. */
  title?: string
  titleColor?: 'black'
  /** The page draws its own header. */
  bar?: false
  barColor?: string
  background?: string
  pullDown?: true
  /** The back key leaves the app here. */
  root?: true
  tab?: number
  buttons?: (ButtonText | (Pick<TitleButton, 'name'> & Partial<TitleButton>))[]
  /**
   * How the tour opens the page on the sandbox: its query, such as "planId=A2", or for a page that is handed more than
   * that, the way there over another page and its buttons: "pages/comm/home > 开工".
   */
  example?: string
  /** Who opens it: `director`, when nothing stands here, or `nobody`. */
  as?: string
}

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
    if (given.name === 'add') return { text: '新增', float: 'thumb', ...given }
    if (adding.includes(given.name)) return { text: given.name, float: 'thumb', ...given }
    return { text: isGlyph(given.name) ? glyphs[given.name] : given.name, ...given }
  })
