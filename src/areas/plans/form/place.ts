import type { Line } from '@/common/util/ocr'

// The work place of a repair, out of a photographed paper form, a screenshot or a pasted message.

/** Between a label with its colon and the next label. */
function between(text: string, label: string, next: string, gap: number): string {
  const start = text.indexOf(label)
  const end = text.indexOf(next)
  return start < 0 || end < 0 ? '' : text.slice(start + label.length + 1, end - gap)
}
export const readByMessage = (text: string): string => between(text, '故障地址', '联系人', 1)
const readByOther = (text: string) => between(text, '报修地址', '接单时间', 0)

/** What stands in the same line as the label, or below it when the form was photographed upright. */
function readByPaper(lines: Line[], label: NonNullable<Line['location']>): string {
  const { left, top, width, height } = label
  const [middleX, middleY] = [left + width / 2, top + height / 2]
  return lines
    .filter(({ location: box }) => {
      if (!box) return false
      return width > height
        ? box.left > left + width && box.top < middleY && middleY < box.top + box.height
        : box.top > top + height && box.left < middleX && middleX < box.left + box.width
    })
    .map(line => line.words)
    .join('')
}

/** Empty when no place was found. */
export function getKeyWorld(lines: Line[]): string {
  const label = lines.find(line => line.words.includes('工作地点'))
  if (label?.location) return readByPaper(lines, label.location)
  const text = lines.map(line => line.words).join('')
  return text.includes('故障地址') ? readByMessage(text) : readByOther(text)
}
