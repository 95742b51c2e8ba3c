import { withQuery, type QueryValue } from '@/common/httpServiceZQ'
import { done, failed, type Result } from '@/common/result'
import { send } from '@/platform/http'
import { busy } from '@/platform/ui'
import { settings } from '@/settings'

// A public map web service. It hears neither of tokens nor of users.

type Query = Record<string, QueryValue>
const ask = async (url: string, query: Query): Promise<Result<unknown>> => {
  const answer = await send({ method: 'GET', url: withQuery(url, query) })
  return answer.answered ? done(answer.body) : failed('unanswered', '请求失败')
}

/** Districts and what lies in them. */
export const amap = (query: Query) =>
  ask(`${settings.districts.address}/v3/config/district`, { key: settings.districts.key, ...query })

export const atlas = (options: Query & { url: string }) => ask(options.url, options)

export const checkNetwork = (): Promise<boolean> =>
  busy('网络检测中', async () => {
    const answer = await send({ method: 'GET', url: `${settings.districts.address}/v5/ip?parameters` })
    return answer.answered && answer.status === 200
  })
