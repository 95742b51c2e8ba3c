// What the stand-ins for native code share.

/** A plug-in says no: `call.reject(message, code)`. */
export class Refused extends Error {
  constructor(
    message: string,
    readonly code?: string,
  ) {
    super(message)
  }
}

/** What a page hands over with a call: whatever it likes. */
export type Options = Record<string, any> // eslint-disable-line @typescript-eslint/no-explicit-any

/** The methods of a plug-in. What they answer goes to the page, what they throw is a refusal. */
export type Native = Record<string, (options: Options) => unknown>
