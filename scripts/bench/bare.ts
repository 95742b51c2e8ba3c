/*
 * Replays recorded requests, then draws recorded element trees through Vue's render function.
 * Whatever is put into shown is what the page displays, first the home tree and later what open
 * fetches or picks.
 */
import { createApp, h, shallowRef, type VNode } from 'vue'
import type { BareWork, Tree } from './work'

// The same work as the app's, done by nothing but the framework: the same requests, the same elements.

const shown = shallowRef<Tree>()
const draw = (tree: Tree): VNode | string =>
  typeof tree === 'string' ? tree : h(tree.tag, tree.attributes, tree.children.map(draw))

createApp(() => (shown.value ? draw(shown.value) : undefined)).mount('#app')

async function start(): Promise<void> {
  const work = (await (await fetch('./work.json')).json()) as BareWork
  const style = document.createElement('style')
  style.textContent = work.css
  document.head.append(style)
  for (const together of work.requests)
    await Promise.all(
      together.map(async ({ url, ...request }) => JSON.parse(await (await fetch(url, request)).text())),
    )
  const open = async (name: 'page' | 'list') =>
    (shown.value = name === 'page' ? work.page : ((await (await fetch('./list.json')).json()) as Tree))
  // Set before the home tree is shown, so whoever waits for that tree can call open at once.
  Object.assign(window, { open })
  shown.value = work.home
}
void start()
