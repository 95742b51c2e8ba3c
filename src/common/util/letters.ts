/*
 * Shifts letters around the alphabet by a configured number of places, and back again; case is
 * kept and other characters pass through.
 */
import { settings } from '@/settings'

const shift = (text: string, places: number) =>
  text.replace(/[a-z]/gi, letter => {
    const first = letter < 'a' ? 65 : 97
    // Adding 26 keeps a backward shift from going negative: a moved by -3 gives 0 - 3 + 26 = 23,
    // which is x.
    return String.fromCharCode(first + ((letter.charCodeAt(0) - first + places + 26) % 26))
  })

export const moveCode = (text: string): string => shift(text, settings.letterShift)
export const moveDeCode = (text: string): string => shift(text, -settings.letterShift)
