import type { Call } from '../server/routes'
import { outsideCompaniesOf } from '../world/companies'
import { outsideTeamsOf } from '../world/teams'
import type { Row } from '../world/workflow'
import { specialityWords } from './planFigures'
import { addModel } from './statistics'
import { carsOf } from './vehicles'

export const classOf = ({ world }: Call, { companyId }: Row) =>
  outsideCompaniesOf(world).find(({ id }) => id === companyId)?.classification

addModel<Row>('OTP_TEAM', {
  records: call =>
    outsideTeamsOf(call.world).map(team => ({
      ...team,
      classification: classOf(call, team),
      workers: call.world.people.filter(person => person.team?.id === team.id).length,
      cars: carsOf(call.world).filter(({ ownerId }) => ownerId === team.id).length,
    })),
  place: team => String(team.organizationPath ?? ''),
  fields: {
    ID: ['', team => team.id],
    NAME: ['队伍名称', team => team.name],
    COMPANY_NAME: ['承包商', team => team.companyName],
    CAR_COUNT: ['车辆数', team => team.cars],
    POOL: ['业务池', team => team.pool, 'Pool'],
    SPECIALITY: ['专业', team => team.specialities, specialityWords()],
    CHARACTER: ['外包性质', team => team.character, 'TeamCharacter'],
    COMPANY_CLASSIFICATION: ['厂家类型', team => team.classification, 'CompanyClassification'],
  },
  sums: {
    COUNT: () => 1,
    WORKER_COUNT: team => Number(team.workers),
    CAR_COUNT: team => Number(team.cars),
  },
})
addModel<Row>('OTP_COMPANY', {
  records: ({ world }) => outsideCompaniesOf(world),
  fields: { CLASSIFICATION: ['厂家类型', company => company.classification, 'CompanyClassification'] },
  sums: { COUNT: () => 1 },
})
