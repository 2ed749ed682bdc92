import type { Database } from '@sqlite.org/sqlite-wasm'

export const imageDirectory = '/image_cache'

/** What the pages tell the keeper of the pictures on the device. */
export interface ShownPicture {
  readonly path: string
  readonly size: number
}

export interface ImageBudget {
  readonly count: number
  readonly bytes: number
  readonly ageMs: number
}

const usual: ImageBudget = { count: 1000, bytes: 100 * 1024 * 1024, ageMs: 30 * 24 * 60 * 60 * 1000 }

/** Which pictures are on the device, and which of them must go. */
export class ImageIndex {
  constructor(
    private readonly database: Database,
    private readonly budget: ImageBudget = usual,
    private readonly now: () => number = Date.now,
  ) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS picture (
        path TEXT PRIMARY KEY,
        size INTEGER NOT NULL,
        valid_till INTEGER NOT NULL,
        last_shown INTEGER NOT NULL
      ) WITHOUT ROWID`)
  }

  shown({ path, size }: ShownPicture): void {
    const now = this.now()
    this.database.exec(
      `INSERT INTO picture VALUES (?, ?, ?, ?)
       ON CONFLICT (path) DO UPDATE SET last_shown = excluded.last_shown`,
      { bind: [path, size, now + this.budget.ageMs, now] },
    )
  }

  remove(path: string): void {
    this.database.exec('DELETE FROM picture WHERE path = ?', { bind: [path] })
  }

  get paths(): readonly string[] {
    return this.database.selectValues('SELECT path FROM picture') as string[]
  }

  /** The pictures over a budget: too old or, of the longest unseen, too many or too large together. */
  get surplus(): readonly string[] {
    return this.database.selectValues(
      `SELECT path FROM (
        SELECT *, row_number() OVER newest AS place, sum(size) OVER newest AS total FROM picture
        WINDOW newest AS (ORDER BY last_shown DESC, path)
      ) WHERE place > ? OR total > ? OR valid_till <= ?`,
      [this.budget.count, this.budget.bytes, this.now()],
    ) as string[]
  }
}
