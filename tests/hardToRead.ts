/** Runs in a page: which texts are cut, lie on one another, or leave the screen where nobody can scroll to them. */
export function hardToRead(): string[] {
  interface Box {
    element: Element
    rect: DOMRect
    style: CSSStyleDeclaration
    hides: { x: boolean; y: boolean }
    scrolls: { x: boolean; y: boolean }
    isLayer: boolean
  }
  interface Line {
    text: string
    parent: Element
    layer: Element
    rect: DOMRect
  }
  const slack = 2
  const faults = new Set<string>()
  const lines: Line[] = []
  const boxes = new Map<Element, Box>()

  const isShown = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true, contentVisibilityAuto: true })

  function measured(element: Element): Box {
    const style = getComputedStyle(element)
    const { display, overflowX, overflowY } = style
    const hides = (overflow: string) =>
      ['hidden', 'clip'].includes(overflow) && !['inline', 'contents'].includes(display)
    const scrolls = (overflow: string) => ['auto', 'scroll'].includes(overflow)
    const isSwiped = element.matches('.van-swipe')
    return {
      element,
      rect: element.getBoundingClientRect(),
      style,
      hides: { x: hides(overflowX) && !isSwiped, y: hides(overflowY) },
      scrolls: {
        x: isSwiped || (scrolls(overflowX) && element.scrollWidth > element.clientWidth),
        y: scrolls(overflowY) && element.scrollHeight > element.clientHeight,
      },
      isLayer: scrolls(overflowX) || scrolls(overflowY) || ['fixed', 'sticky'].includes(style.position),
    }
  }
  function boxOf(element: Element): Box {
    if (!boxes.has(element)) boxes.set(element, measured(element))
    return boxes.get(element)!
  }
  /** What surrounds it on the screen: what stands free is held by the next box that has a place of its own. */
  function around(parent: Element): Box[] {
    const found: Box[] = []
    let isFree = false
    for (
      let next: Element | null = parent;
      next && next !== document.documentElement;
      next = next.parentElement
    ) {
      const box = boxOf(next)
      const { position, transform } = box.style
      if (isFree && position === 'static' && transform === 'none') continue
      found.push(box)
      if (position === 'fixed') break
      isFree = position === 'absolute'
    }
    return found
  }
  const layerOf = (element: Element) =>
    around(element).find(({ isLayer }) => isLayer)?.element ?? document.body

  function sticksOut(rect: DOMRect, box: DOMRect, x: boolean, y: boolean): boolean {
    const isWide = rect.left < box.left - slack || rect.right > box.right + slack
    return (x && isWide) || (y && (rect.top < box.top - slack || rect.bottom > box.bottom + slack))
  }
  function look(text: string, parent: Element, { x, y, width, height }: DOMRect): void {
    // The signs themselves stand in the middle of their line.
    const rect = new DOMRect(x, y + height * 0.15, width, height * 0.7)
    const reached = { x: false, y: false }
    for (const { rect: box, style, hides, scrolls } of around(parent)) {
      if (sticksOut(rect, box, hides.x && !reached.x, hides.y && !reached.y)) {
        const isShortened = style.textOverflow === 'ellipsis' || style.webkitLineClamp !== 'none'
        // What a tap opens is whole there.
        if (!isShortened || !parent.closest('a, button, [role=button]')) faults.add(`cut: ${text}`)
        return
      }
      reached.x ||= scrolls.x
      reached.y ||= scrolls.y
    }
    if (sticksOut(rect, new DOMRect(0, 0, innerWidth, innerHeight), !reached.x, !reached.y))
      faults.add(`outside the screen: ${text}`)
    lines.push({ text, parent, layer: layerOf(parent), rect })
  }

  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode()) {
    const node = texts.currentNode
    const parent = node.parentElement!
    const text = node.textContent!.trim()
    if (!text || !isShown(parent) || parent.matches('details:not([open])')) continue
    range.selectNodeContents(node)
    const rects = [...range.getClientRects()].filter(({ width }) => width > 1)
    const size = parseFloat(boxOf(parent).style.fontSize)
    if (rects.length > 1 && text.length < 9 && rects.every(({ width }) => width < size * 1.3))
      faults.add(`one sign to a line: ${text}`)
    for (const rect of rects) look(text, parent, rect)
  }

  for (const [at, { text, parent, layer, rect }] of lines.entries()) {
    for (const other of lines.slice(at + 1)) {
      if (layer !== other.layer || parent === other.parent) continue
      const width = Math.min(rect.right, other.rect.right) - Math.max(rect.left, other.rect.left)
      const height = Math.min(rect.bottom, other.rect.bottom) - Math.max(rect.top, other.rect.top)
      if (width > slack && height > slack) faults.add(`on one another: ${text} | ${other.text}`)
    }
    for (const x of [rect.left + 3, rect.right - 3]) {
      const hits = document.elementsFromPoint(x, (rect.top + rect.bottom) / 2)
      let cover: Element | null | undefined = hits.find(hit => layerOf(hit) === layer)
      while (cover && !cover.contains(parent) && boxOf(cover).style.backgroundColor === 'rgba(0, 0, 0, 0)')
        cover = cover.parentElement
      if (cover && !cover.contains(parent)) faults.add(`covered: ${text} | ${cover.className}`)
    }
  }

  const pen = document.createElement('canvas').getContext('2d')!
  for (const field of document.querySelectorAll<HTMLInputElement>(
    'input:not([type=checkbox], [type=radio], [type=file])',
  )) {
    // What a list seeks is told shortly: its hint may end in dots.
    if (!isShown(field) || (field.type === 'search' && !field.value)) continue
    pen.font = getComputedStyle(field, field.value ? null : '::placeholder').font
    const { paddingLeft, paddingRight } = boxOf(field).style
    const room = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight)
    const text = field.value || field.placeholder
    if (pen.measureText(text).width > room + slack) faults.add(`cut in its field: ${text}`)
  }
  return [...faults]
}
