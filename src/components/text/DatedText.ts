import { h } from 'vue'

/** Text whose lines never end inside a date. */
export const DatedText = ({ text }: { text: string }) =>
  text
    .split(/((?<![\d-])(?:\d{4}-)?\d\d-\d\d(?![\d-]))/)
    .map((part, at) => (at % 2 ? h('span', { class: 'unbroken' }, part) : part))
