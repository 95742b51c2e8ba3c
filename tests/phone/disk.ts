/*
 * Carries out the app's file calls on a real folder that mirrors the phone's paths. A call is
 * first turned into a path as the phone names it, then carried out at the real place beneath the
 * root, and failures come back with the plug-in's numbered codes. Paths and addresses given to the
 * app are the phone's, so the real root stays out of them. A limit on the room can be set, and
 * each write is measured against it.
 */
import { mkdir, readdir, readFile, rename, rm, stat, copyFile, appendFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Refused, type Native, type Options } from './native'
import type { System } from './sources'

const android = '/data/user/0/app.fieldwork'
const shared = '/storage/emulated/0'
const ios = '/var/mobile/Containers/Data/Application/5B0D7C1E'

/**
 * Several names may share one folder. On iOS, for instance, all the EXTERNAL names lead to
 * Documents, so a file written under one is found under the others.
 */
const folders: Record<System, Record<string, string>> = {
  android: {
    DATA: `${android}/files`,
    LIBRARY: `${android}/files`,
    LIBRARY_NO_CLOUD: `${android}/files`,
    CACHE: `${android}/cache`,
    TEMPORARY: `${android}/cache`,
    EXTERNAL: `${shared}/Android/data/app.fieldwork/files`,
    EXTERNAL_CACHE: `${shared}/Android/data/app.fieldwork/cache`,
    EXTERNAL_STORAGE: shared,
    DOCUMENTS: `${shared}/Documents`,
  },
  ios: {
    DATA: `${ios}/Documents`,
    DOCUMENTS: `${ios}/Documents`,
    EXTERNAL: `${ios}/Documents`,
    EXTERNAL_CACHE: `${ios}/Documents`,
    EXTERNAL_STORAGE: `${ios}/Documents`,
    LIBRARY: `${ios}/Library`,
    LIBRARY_NO_CLOUD: `${ios}/Library/NoCloud`,
    CACHE: `${ios}/Library/Caches`,
    TEMPORARY: `${ios}/tmp`,
  },
}

const uriOf = (path: string) => `file://${path.split('/').map(encodeURIComponent).join('/')}`
/**
 * Pads the number to four digits: 8 gives OS-PLUG-FILE-0008.
 */
const refusal = (number: number, message: string) =>
  new Refused(message, `OS-PLUG-FILE-${String(number).padStart(4, '0')}`)

/** The phone's disk. It is a real folder, in which everything lies at the path that it has on the phone. */
export class Disk {
  constructor(
    readonly root: string,
    private readonly system: System,
  ) {}

  /** In bytes; nothing while there is enough. */
  private room?: number

  private async used(): Promise<number> {
    const all = await readdir(this.root, { recursive: true, withFileTypes: true })
    const sizes = all
      .filter(each => each.isFile())
      .map(each =>
        stat(join(each.parentPath, each.name)).then(
          ({ size }) => size,
          () => 0,
        ),
      )
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
  }
  /** Other apps leave it only so many bytes. */
  async fillUp(left: number): Promise<void> {
    // Keeps the total and not the rest: with 1000 bytes used and 50 left it is 1050. Deleting
    // files therefore makes room again.
    this.room = (await this.used()) + left
  }

  empty(): void {
    this.room = undefined
  }

  /** Where the folders of an installed app are, which the system has made. */
  async prepare(): Promise<void> {
    // Other folders, such as DOCUMENTS on Android, are not made here; a first write there has to
    // ask for missing parents.
    const { DATA, CACHE, EXTERNAL } = folders[this.system]
    for (const path of [DATA, CACHE, EXTERNAL]) await mkdir(join(this.root, path!), { recursive: true })
  }

  /** The real place of what the phone calls so. */
  real = (path: string): string => join(this.root, join('/', path))

  pathOf = (uri: string): string => decodeURIComponent(uri.replace('file://', ''))

  folder = (directory: string): string => this.real(folders[this.system][directory]!)

  /**
   * On Android, a.txt in CACHE becomes /data/user/0/app.fieldwork/cache/a.txt. Without a known
   * directory, the path itself must be absolute or a file address.
   */
  private place(method: string, path: unknown, directory: unknown): string {
    if (typeof path !== 'string') throw refusal(5, `The '${method}' input parameters aren't valid.`)
    const folder = folders[this.system][String(directory)]
    if (folder) return join(folder, path)
    if (/^(file:\/\/)?\//.test(path)) return this.pathOf(path)
    throw refusal(6, `Invalid '${path}' path.`)
  }

  private async entry(path: string) {
    // The kind is a method of the stat result, which spreading would leave behind. It is therefore
    // called here and kept as a plain value.
    const { size, mtimeMs, birthtimeMs, isDirectory } = await stat(this.real(path)).then(found => ({
      ...found,
      isDirectory: found.isDirectory(),
    }))
    return {
      name: path.split('/').at(-1),
      type: isDirectory ? 'directory' : 'file',
      size,
      mtime: Math.round(mtimeMs),
      ctime: Math.round(birthtimeMs),
      uri: uriOf(path),
    }
  }

  private async write(path: string, { data, encoding, recursive, append }: Options): Promise<void> {
    if (typeof data !== 'string') throw refusal(5, "The 'writeFile' input parameters aren't valid.")
    const file = this.real(path)
    if (recursive) await mkdir(dirname(file), { recursive: true })
    else if (!(await stat(dirname(file)).catch(() => undefined)))
      throw refusal(
        11,
        'Missing parent directory – possibly recursive=false was passed or parent directory creation failed.',
      )
    // With an encoding the data is text; without one it is base64, perhaps behind the head of a
    // data address. Such a head is cut off before decoding.
    const content = encoding ? Buffer.from(data) : Buffer.from(data.replace(/^data:.*?,/, ''), 'base64')
    // The old file goes before the room is measured, so its bytes are free for the new one. It
    // also lets the append below start from nothing.
    if (!append) await rm(file, { force: true })
    // With a room of 1050 and 1000 used, 50 bytes are left: of 80 bytes the first 50 are written
    // and the call fails. The lower bound of 0 matters, because a negative end would make slice
    // cut from the back and still write something.
    const left = this.room === undefined ? Infinity : Math.max(0, this.room - (await this.used()))
    // What fits is there, though the write fails.
    await appendFile(file, content.slice(0, left))
    if (content.length > left) throw new Error('write failed: ENOSPC (No space left on device)')
  }

  /**
   * The methods receive places as the phone names them and call real themselves. The third value
   * is filled for calls that name a target.
   */
  private readonly methods: Record<string, (path: string, options: Options, to: string) => unknown> = {
    // Mirrors the writing: text if an encoding is given, base64 if not.
    readFile: async (path, { encoding }) => ({
      data: await readFile(this.real(path), encoding ? 'utf8' : 'base64'),
    }),
    writeFile: async (path, options) => {
      await this.write(path, options)
      return { uri: uriOf(path) }
    },
    appendFile: (path, options) => this.write(path, { ...options, append: true }),
    deleteFile: path => rm(this.real(path)),
    mkdir: async (path, { recursive }) => {
      // Refused even for a recursive call, which Node's own mkdir would let pass.
      if (await stat(this.real(path)).catch(() => undefined))
        throw refusal(10, `Directory at '${path}' already exists, cannot be overwritten.`)
      await mkdir(this.real(path), { recursive: !!recursive })
    },
    rmdir: async (path, { recursive }) => {
      if (!recursive && (await readdir(this.real(path))).length)
        throw refusal(
          12,
          'Cannot delete directory with children; received recursive=false but directory has contents.',
        )
      await rm(this.real(path), { recursive: true })
    },
    readdir: async path => ({
      files: await Promise.all((await readdir(this.real(path))).map(name => this.entry(join(path, name)))),
    }),
    getUri: path => ({ uri: uriOf(path) }),
    stat: path => this.entry(path),
    rename: (path, _, to) => rename(this.real(path), this.real(to)),
    copy: async (path, _, to) => {
      await copyFile(this.real(path), this.real(to))
      return { uri: uriOf(to) }
    },
  }

  readonly plugin: Native = {
    ...Object.fromEntries(
      Object.entries(this.methods).map(([method, act]) => [
        method,
        async (options: Options) => {
          // A target without a directory of its own lies in the directory of the source. Renaming
          // and copying name their source from, other calls path.
          const { path, from, to, directory, toDirectory = directory } = options
          const place = this.place(method, path ?? from, directory)
          try {
            return await act(place, options, to === undefined ? '' : this.place(method, to, toDirectory))
          } catch (error) {
            // Refusals made by the methods keep their own number. Of the rest, a missing file
            // becomes 8 and everything else 13, a full disk included.
            if (error instanceof Refused) throw error
            if ((error as NodeJS.ErrnoException).code === 'ENOENT')
              throw refusal(8, `'${method}' failed because file at '${place}' does not exist.`)
            throw refusal(13, `'${method}' failed with: ${(error as Error).message}`)
          }
        },
      ]),
    ),
    // These take no path, so they stand outside the wrapper, which would refuse them for lacking
    // one.
    checkPermissions: () => ({ publicStorage: 'granted' }),
    requestPermissions: () => ({ publicStorage: 'granted' }),
  }
}
