export const phoneCheck = (text: string): boolean => /^1[3-9]\d{9}$/.test(text)

/** The form of an ID number; its check digit is not verified. */
export const idCardCheck = (text: string): boolean =>
  /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

/** Papers of companies also show numbers of the old kind, with 15 digits. */
export const anyIdCardCheck = (text: string): boolean =>
  /^[1-9]\d{5}(18|19|[23]\d)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text) ||
  /^[1-9]\d{7}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}$/.test(text)
