import { defineStore } from 'pinia'
import { now } from '@/platform/clock'

type Handed = Record<string, unknown>

/**
 * What pages hand each other while the app runs. Mailboxes are written just before the page opens that reads them;
 * reload flags are cleared by the list that they belong to.
 */
export const useAppStore = defineStore('app', {
  state: () => ({
    /** organisation picker of the safety tools */
    treeQjList: [] as Handed[],
    /** plan actions, statistics → home tab counts anew */
    refreshHomeCount: false,
    /** sign-in page, about page, return to the app → version popup */
    versionIsShow: false,
    /** inspection control → inspection form: came from there */
    isMajorControl: false,
    /** inspection form, violation detail, delegation → inspection control reloads */
    majorControlChange: false,
    /** audited plans → planning page shows its audit tab */
    checklistRefreshData: false,
    /** declaration review → declaration lists and to-do tab reload */
    twovotesallChange: false,
    twovotesall: {} as Handed,
    twovotesallPerson: {} as Handed,
    /** personnel admission list, to-do tab → personnel review */
    personExamineData: {} as Handed,
    /** inspection forms → findings page */
    addDutyQuesData: {} as Handed,
    /** contractor or team changed → person archive reloads */
    isRefreshUserInfo: false,
    /** inspector assignment → inspection planning */
    inspectorsChange: false,
    /** unread messages, shown on the home tab's bell */
    messagesCount: 0,
    /** last move to the background */
    goBackstageTime: 0,
    /** unread messages → message popup */
    msgPopupFlag: false,
    /** to-do tab → changed person data */
    personnelBasicsInfo: {} as Handed,
  }),
  actions: {
    setMessagesCount(count: unknown) {
      this.messagesCount = Math.trunc(Number(count)) || 0
    },
    setGoBackstageTime(time?: number) {
      this.goBackstageTime = time || now()
    },
  },
})
