import { same, type CodeLike } from '@/common/code'
import { post } from '@/common/httpServiceZQ'
import { listed, type Operation } from '@/common/operation'
import { done, type Result } from '@/common/result'
import { getPart, getRecords, type FoundProblem } from './checkRecord'
import { isMeant } from './visitRoad'

interface Problem {
  description: string
  planId?: string
  recorderId?: string
  problemTypes: CodeLike[]
  attachmentIds: string[]
}

/** The problems that this person has found at the work, on whatever visit. */
async function getProblems({ planId, recorderId }: Problem): Promise<Result<FoundProblem[]>> {
  const visits = await getRecords({ planId })
  if (!visits.success) return visits
  const found: FoundProblem[] = []
  for (const { id, personId } of visits.data) {
    if (personId && !same(personId, recorderId)) continue
    const problems = await getPart<FoundProblem>(id, 'problems')
    if (!problems.success) return problems
    found.push(...problems.data)
  }
  return done(found)
}

/** A problem that somebody saw on the live video of a site makes an inspection of its own. */
export const problemSeen: Operation<Problem> = {
  makes: true,
  send: problem => post('/quv-pla/createProblemAndInspection', { ...problem, dataSource: 'VIDEO' }),
  before: ({ attachmentIds }) => (attachmentIds.length ? [] : undefined),
  traces: async problem => {
    const { description, problemTypes, attachmentIds } = problem
    const told = { description, problemType: problemTypes.join('|') }
    return listed(
      await getProblems(problem),
      ({ id }) => id,
      known => isMeant(known, attachmentIds, told),
    )
  },
}
