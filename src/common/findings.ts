import type { MediaItem } from './media'

export interface Violator {
  personId?: string
  userName?: string
  personName?: string
  deducted?: number | string
  fines?: number | string
}

export interface Sharer {
  /** The person's id. */
  id?: string
  personId?: string
  personName?: string
  role?: string
  type?: string
  deducted?: number | string
  fines?: number | string
}

/** Somebody who answers for the violations of a leader's visit. */
export interface Implicator extends Omit<Sharer, 'id' | 'deducted'> {
  /** Added by hand. */
  id?: 0
}

/** A violation as the forms hold it. */
export interface Violation {
  /** The server has it. */
  id?: string
  regulationId?: string
  remark?: string
  description?: string
  accordingTerm?: unknown
  imageList: MediaItem[]
  violators: Violator[]
  share?: Sharer[]
}

export interface Problem {
  description?: string
  suggestion?: string
  deadline?: string
  liableGroupId?: string
  personId?: string
  imageList: MediaItem[]
}

export const idsOf = (photos: MediaItem[]): string[] => photos.flatMap(({ fileId }) => fileId ?? [])

export const problemEntries = (problems: Problem[]) =>
  problems.map(({ imageList, description, suggestion, deadline, liableGroupId, personId }) => ({
    attachmentIds: idsOf(imageList),
    description,
    suggestion,
    deadline,
    liableGroupId,
    personId,
  }))

/** What the servers take for a violation, from an online form and from the queue alike. */
export const violationEntries = (
  violations: Violation[],
  /** Leaders' visits carry neither the text of the clause nor points of those who answer with the violators. */
  { full = true }: { full?: boolean } = {},
) =>
  violations.map(({ imageList, regulationId, remark, accordingTerm, violators, share = [] }) => ({
    attachmentIds: idsOf(imageList),
    regulationId,
    remark,
    ...(full && { accordingTerm }),
    violators: violators
      .filter(violator => violator.personId)
      .map(({ deducted, fines, personId, personName }) => ({ deducted, fines, personId, personName })),
    sharedImplicators: share
      .map((sharer, position) => ({ ...sharer, position: String(position) }))
      .filter(sharer => sharer.id)
      .map(({ id, position, deducted, fines, personName, role, type }) => ({
        id: position,
        ...(full && { deducted }),
        fines,
        personId: id,
        personName,
        role,
        type,
      })),
  }))
