// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
// It loads by itself, which can take a while.
import 'dompurify'
import SafeHtml from './SafeHtml.vue'

// A "<" that opens no real tag is text and has to stay, as in "U<Un" or "<Un>". Real tags go and
// leave their text, even when their attributes are malformed; comments, the doctype and the
// content of scripts go altogether.
it.each([
  ['当U<Un时拒动，危险', '当U<Un时拒动，危险'],
  ['电流<5A，<br>停电', '电流<5A，停电'],
  ['若 a<b 且 c>d，<b class="x">停电</b>', '若 a<b 且 c>d，停电'],
  ['取<Un>的值', '取<Un>的值'],
  ['<!doctype html><!-- 旧 --><p style ="color: red">甲<o:p></o:p></p><section>乙</section>', '甲乙'],
  [
    '<?xml:namespace prefix = o ns = "urn:x" /><p style="color:red";>甲<font face="宋体" 宋体="">乙</font></p>',
    '甲乙',
  ],
  ['若I<i 且 U>Un，间隙<a时停电', '若I<i 且 U>Un，间隙<a时停电'],
  ['若I<i 时 t=5s，跳闸电流>10A', '若I<i 时 t=5s，跳闸电流>10A'],
  ['<font 宋体="" face=宋体>甲</font><table><tr><td nowrap style="x";>乙</td></tr></table>', '甲乙'],
  ['<p _src="1" style="">甲</p>', '甲'],
  ['甲<script>alert("<")</script><img src=x onerror=alert(1)>', '甲'],
  ['<<img src=x onerror=alert(1)>', '<'],
])('shows of %s all that was written: %s', async (html, text) => {
  const shown = mount(SafeHtml, { props: { html } })
  // The sanitizer arrives later than the first rendering, so the text is waited for.
  await vi.waitFor(() => expect(shown.text()).toBe(text))
  // Attributes don't show in the text, so the markup is checked as well.
  expect(shown.html()).not.toMatch(/onerror|script/)
})

it('shows a picture whose tag lacks a space', async () => {
  // Both attributes have to survive, and no others may appear.
  const shown = mount(SafeHtml, { props: { html: '<img src="a.png"alt="图">' } })
  await vi.waitFor(() => expect(shown.find('img').attributes()).toEqual({ src: 'a.png', alt: '图' }))
})

it('does not hold up the phone over a long line of signs', async () => {
  // A pattern that tries again from each sign would need time that grows with the square of the
  // length.
  const text = `若I<i ${'='.repeat(100_000)}`
  const start = performance.now()
  const shown = mount(SafeHtml, { props: { html: text } })
  // Compares to a boolean, so that a failure doesn't print 100,000 signs.
  await vi.waitFor(() => expect(shown.text() === text).toBe(true))
  expect(performance.now() - start).toBeLessThan(3000)
})
