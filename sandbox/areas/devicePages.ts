import { Answer } from '../server/http'
import { openRoute } from '../server/routes'

/** A stand-in for the live picture: a pole, a worker on it, clouds that move. It tells the page around it what it shows. */
const player = `<!doctype html>
<meta charset="UTF-8" /><meta name="viewport" content="width=device-width" />
<style>body { margin: 0; height: 100vh; display: grid; place-items: center; background: #000 } canvas { width: 100% }</style>
<canvas width="640" height="480"></canvas>
<script>
  const [, query = ''] = location.hash.replace(/%(?=\\d{4}-)/, ' ').split('?')
  const asked = new URLSearchParams(query)
  const canvas = document.querySelector('canvas')
  const pen = canvas.getContext('2d')
  const box = (color, ...place) => { pen.fillStyle = color; pen.fillRect(...place) }
  function draw() {
    const at = Date.now() / 1000
    box('#9dc1dc', 0, 0, 640, 300)
    box('#6f9a72', 0, 300, 640, 180)
    for (const [x, y] of [[0, 50], [260, 90], [470, 40]]) box('#eef4f8', (x + at * 20) % 760 - 120, y, 110, 26)
    box('#6b5b4b', 312, 60, 16, 330)
    box('#6b5b4b', 240, 90, 160, 10)
    const climbs = 190 + Math.sin(at) * 25
    box('#f2b233', 330, climbs, 26, 14)
    box('#e5484d', 328, climbs + 14, 30, 44)
    box('#465160', 330, climbs + 58, 26, 40)
    pen.fillStyle = '#ffffffb0'
    pen.font = '22px sans-serif'
    pen.fillText(asked.get('sy') || asked.get('uuid') || '', 24, 456)
    pen.fillText(new Date().toLocaleTimeString('zh-CN'), 520, 36)
  }
  setInterval(draw, 100)
  setInterval(() => parent.postMessage({ content: 'playing', image: canvas.toDataURL('image/jpeg', 0.8) }, '*'), 1000)
</script>`

// Their questions stand behind the "#", which a server never sees.
for (const path of ['/smartDevice/player.html', '/smartDevice/'])
  openRoute('GET', path, () => new Answer('text/html;charset=UTF-8', player))
