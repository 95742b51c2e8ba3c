export { offerOwnPlace } from './ownPlace'
export {
  follow,
  fromSignIn,
  signInByItself,
  stay,
  storedCredentials,
  type Way,
  type Word,
} from './destination'
