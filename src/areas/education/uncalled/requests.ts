import { asks, type Data, twice } from '../service'

// Functions that wait for their page.

const inside = (data: Data, id: string | undefined) => ({
  ...data,
  params: { ...(data.params as Data | undefined), currentUserId: id },
})

export const requestNoEncrypt = asks({ user: twice, tells: true, expires: true })
/** @alias */
export const requestlinNoEncrypt = requestNoEncrypt
export const requestuserId = asks({ user: (data, userId) => ({ ...data, userId }), tells: true })
export const requestin = asks({ user: inside, tells: true })
export const Examrequest = asks({
  user: (data, id) => ({ ...inside(data, id), arrivalUserId: id }),
  tells: true,
  opens: true,
})
export const Examrequest2 = asks({ tells: true, opens: true })
export const Examrequest3 = asks({ tells: true })
export const newrequestNoUser = asks({ tells: true, anonymous: true })
