/** What a page shows: its own content, or the placeholder for loading, nothing there, or a failure. */
export type ViewState = 'idle' | 'busy' | 'empty' | 'error'

export interface ViewStateError {
  readonly code: number
  readonly message?: string
}
