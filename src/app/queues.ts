import { inspectionQueue } from '@/areas/inspections/inspectionQueue'
import { supervisionQueue } from '@/areas/supervisions/supervisionQueue'
import { stageQueue } from '@/areas/teamControl/stageQueue'
import { registerKinds } from '@/common/locationSaveHelper/queue/kinds'

/** What can wait on the phone until there is a network. */
registerKinds({ stage: stageQueue, inspection: inspectionQueue, supervision: supervisionQueue })
