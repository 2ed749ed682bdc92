import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import type { Row } from './ordered_rows'
import type { Change } from './table'

/** Why a world can't be opened, in a sentence for the person who starts the sandbox. */
class WorldFault extends Error {
  override readonly name = 'WorldFault'

  constructor(
    message: string,
    readonly isInUse = false,
  ) {
    super(message)
  }
}

/** The database that holds the world, a row for each record. One process at a time has it open. */
export class WorldFile {
  readonly #folder: string
  readonly #database: Database.Database
  readonly #insert
  readonly #delete

  /** Without a folder it lies in memory and ends with the process. */
  constructor(folder = '') {
    this.#folder = folder
    try {
      if (folder) mkdirSync(folder, { recursive: true })
      this.#database = new Database(folder ? join(folder, 'world.db') : ':memory:')
      // The system takes the lock back however the process ends.
      this.#database.pragma('locking_mode = EXCLUSIVE')
      this.#database.pragma('journal_mode = WAL')
      this.#database.pragma('synchronous = NORMAL')
      this.#database.exec(`
        CREATE TABLE IF NOT EXISTS records (
          kind TEXT, key TEXT, place INTEGER, record TEXT, PRIMARY KEY (kind, key)
        ) WITHOUT ROWID`)
      const [{ quick_check: state }] = this.#database.pragma('quick_check(1)') as [{ quick_check: string }]
      if (state !== 'ok') throw Object.assign(new Error(state), { code: 'SQLITE_CORRUPT' })
    } catch (error) {
      throw faultOf(error as NodeJS.ErrnoException, folder)
    }
    this.#insert = this.#database.prepare('REPLACE INTO records VALUES (?, ?, ?, ?)')
    this.#delete = this.#database.prepare('DELETE FROM records WHERE kind = ? AND key = ?')
  }

  read<T>(table: string): readonly Row<T>[] {
    const rows = this.#database
      .prepare('SELECT key, place, record FROM records WHERE kind = ? ORDER BY place')
      .all(table) as { key: string; place: number; record: string }[]
    return rows.map((row) => ({ ...row, record: JSON.parse(row.record) }))
  }

  /** All of it or, when it fails, nothing. */
  write(changes: Iterable<Change>): void {
    this.#database.exec('BEGIN')
    try {
      for (const { table, key, row } of changes) {
        if (row) this.#insert.run(table, key, row.place, JSON.stringify(row.record))
        else this.#delete.run(table, key)
      }
      this.#database.exec('COMMIT')
    } catch (error) {
      // A full disk has ended the transaction already.
      if (this.#database.inTransaction) this.#database.exec('ROLLBACK')
      throw faultOf(error as NodeJS.ErrnoException, this.#folder)
    }
  }

  close(): void {
    if (!this.#database.open) return
    try {
      // Closing alone keeps the lock until the last statement is collected.
      this.#database.exec(
        'PRAGMA journal_mode = DELETE; PRAGMA locking_mode = NORMAL; SELECT * FROM records LIMIT 1',
      )
    } catch {
      // On a full disk the journal stays. The next start reads it.
    }
    this.#database.close()
  }
}

function faultOf(error: NodeJS.ErrnoException, folder: string): Error {
  const { code = '' } = error
  if (code.startsWith('SQLITE_BUSY'))
    return new WorldFault(`${folder} 文件夹正由另一个沙盒使用，请先停止它。`, true)
  if (/^SQLITE_(NOTADB|CORRUPT)/.test(code))
    return new WorldFault(`${join(folder, 'world.db')} 已损坏。删除 ${folder} 文件夹即可重新开始。`)
  if (/^SQLITE_(READONLY|CANTOPEN|IOERR|FULL)/.test(code))
    return new WorldFault(`无法写入 ${folder} 文件夹，请检查它的权限和磁盘空间。`)
  return error
}
