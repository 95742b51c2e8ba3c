/**
 * Chinese keyboards offer words for the last letters, and a form hears of these only when one is chosen. A button that is
 * tapped on an iPhone leaves it at that: what stands in the field then counts, as the X at the end of an ID number.
 */
export function takeTyped({ target }: Event): void {
  const field = document.activeElement as (Element & { composing?: boolean }) | null
  if (field?.composing && field !== target) field.dispatchEvent(new Event('compositionend'))
}
