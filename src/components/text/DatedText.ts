import { h } from 'vue'

const date = /((?<![\d-])(?:\d{4}-)?\d\d-\d\d(?![\d-]))/

/** Text whose lines never end inside a date. Without one it stays plain text: long lists have thousands of them. */
export function DatedText({ text }: { text: string }) {
  const parts = text.split(date)
  return parts.length > 1
    ? parts.map((part, at) => (at % 2 ? h('span', { class: 'unbroken' }, part) : part))
    : text
}
