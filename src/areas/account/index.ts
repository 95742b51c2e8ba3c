export { offerOwnPlace } from './ownPlace'
export { follow, fromSignIn, signInByItself } from './destination'
