export { followMessageLink } from './messageLinks'
export { getMessages, isUnread, markRead, type NotifyMessage } from './messages'
