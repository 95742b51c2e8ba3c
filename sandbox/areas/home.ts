/*
 * Serves and changes shortcut menus, one for each last segment of the path. Whichever call names a
 * segment first creates its defaults, and a PUT replaces only the lists it sends.
 */
import { route, type Call, type Json } from '../server/routes'

// --- shortcuts -----------------------------------------------------------------------------------------------------

const menusOf = ({ world, path }: Call) =>
  (world.part('menus', () => ({}) as Record<string, Json>)[path.split('/').pop()!] ??= {
    leader: ['zyjhbz', 'jcjhcx'],
    group: ['bzgk', 'zyjhbz'],
  })
route('GET', '/quv-app/2.0/menu/custom/*', menusOf)
route('PUT', '/quv-app/2.0/menu/custom/*', call => {
  Object.assign(menusOf(call), call.body)
  return { success: true, message: '保存成功' }
})
