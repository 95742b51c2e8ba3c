import { refuse, route, type Call } from '../server/routes'
import { templatesOf, type Template } from '../world/templates'
import { newId } from '../world/workflow'

const found = ({ world }: Call, id: unknown): Template =>
  templatesOf(world).find(template => template.id === id) ?? refuse(404, '模板不存在')

route('GET', '/quv-pla/template/organizationId/get', ({ world, query }) =>
  templatesOf(world).filter(template => template.organizationId === query.organizationId),
)
route('POST', '/quv-pla/template/add', ({ world, body }) => {
  if (!body.organizationId || !body.templateData) refuse(400, '模板内容不完整')
  templatesOf(world).push({ ...body, id: newId('M') } as Template)
  return { success: true }
})
route('PUT', '/quv-pla/template/update', call => {
  Object.assign(found(call, call.body.id), call.body)
  return { success: true }
})
route('POST', '/quv-pla/template/id/delete', call => {
  const all = templatesOf(call.world)
  all.splice(all.indexOf(found(call, call.query.id)), 1)
  return { success: true }
})
