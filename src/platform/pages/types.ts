export interface TitleButton {
  /** What the page calls it: a sign's name, or the word that stands on it. */
  name: string
  /** The sign or word that is shown; an empty one hides the button until the page gives it a text. */
  text: string
  /** At the thumb stands what adds a record. */
  float?: 'left' | 'thumb'
}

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
  /** A sign by its name ('help', 'filter'), or a word as it stands ('保存'). */
  buttons?: (string | (Pick<TitleButton, 'name'> & Partial<TitleButton>))[]
  /**
   * How the tour opens the page on the sandbox: its query, such as "planId=A2", or for a page that is handed more than
   * that, the way there over another page and its buttons: "pages/comm/home > 开工".
   */
  example?: string
  /** Who opens it: `director`, when nothing stands here, or `nobody`. */
  as?: string
}

/** The rooms above add their own types here: `path` of all pages (`app/registry`), and `events` (`common/events.ts`). */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppTypes {}
export type PagePath = AppTypes['path']
