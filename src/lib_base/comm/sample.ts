import type { ComponentChild } from 'preact'
import type { PageEntry } from '../routers/page_entry'

/** One thing to look at: a view that stands in the page, or something to open by a tap. */
export interface Sample {
  readonly name: string
  readonly view?: () => ComponentChild
  readonly open?: () => unknown
}

/**
 * What a `*.samples.tsx` file anywhere in src exports as `samples`. The development page finds it by itself; the built
 * app has neither.
 */
export interface SampleGroup {
  readonly title: string
  readonly samples: readonly Sample[]
  /** Pages that the samples push. */
  readonly pages?: readonly PageEntry[]
}
