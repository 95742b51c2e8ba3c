import { wmqRequest } from '@/common/into/wmqApi'
import { remove } from '@/common/storage'

/** Any request finds out who the person is to the tool servers, where that is not known yet. */
export const meetToolServers = () =>
  wmqRequest.get(
    '/wmq/api/app/applianceStat/statAppliHomeExpCenterAndStationCountData',
    {},
    { loading: true },
  )

export async function askAgain() {
  await remove('currentUser')
  return meetToolServers()
}
