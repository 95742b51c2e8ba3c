type Owner = 'phone' | 'person' | 'secret'
export interface Key<T> {
  owner: Owner
  missing: T
}

/** Belongs to the phone, whoever is signed in. */
export const phone = <T>(missing: T): Key<T> => ({ owner: 'phone', missing })
/** Belongs to the signed-in person and is kept under that person's id. */
export const person = <T>(missing: T): Key<T> => ({ owner: 'person', missing })
/** Credentials, kept in protected storage. */
export const secret = <T>(missing: T): Key<T> => ({ owner: 'secret', missing })

/** Every stored key: its value while nothing was written, and whose it is. */
export const keys = {
  /** Replaces the main server's base address when it holds one. */
  saveUrl: phone(''),
}

export type KeyName = keyof typeof keys
export type Stored<K extends KeyName> = (typeof keys)[K] extends Key<infer T> ? T : never
