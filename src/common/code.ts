declare const codeMark: unique symbol

/** A code or id as the servers send it: now a number, now text. Compare with `same`, never with `===`. */
export interface Code {
  readonly [codeMark]: true
}

export type CodeLike = Code | string | number | boolean | null | undefined

export const codeText = (code: CodeLike): string => (code === null || code === undefined ? '' : String(code))

export const same = (a: CodeLike, b: CodeLike): boolean => codeText(a) === codeText(b)

export const asCode = (value: string | number): Code => value as unknown as Code

/** Whether both lists have the same ones, in whatever order. */
export const haveSame = (a: readonly CodeLike[], b: readonly CodeLike[]): boolean =>
  a.length === b.length && a.every(one => b.some(other => same(one, other)))
