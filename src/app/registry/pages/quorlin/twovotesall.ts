/*
 * Registers three pages under one title, each a step deeper: examine is reached by tapping a team
 * on the first page, userInfo by one more tap from there.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/twovotesall', {
  twovotesall: { title: '三种人管理', buttons: ['help', 'filter'], as: 'leader' },
  examine: {
    title: '三种人管理',
    buttons: ['help'],
    example: 'pages/quorlin/twovotesall/twovotesall > 配电一班',
    as: 'leader',
  },
  userInfo: {
    title: '三种人管理',
    buttons: ['help'],
    example: 'pages/quorlin/twovotesall/twovotesall > 配电一班 > 申报专业',
    as: 'leader',
  },
})
