import { reactive } from './reactive'

/** What the head or the foot of a list shows; `noMore` is the end of the data. */
export type RefreshPhase = 'idle' | 'running' | 'success' | 'noMore' | 'fail'

/**
 * The state of a list that can be pulled to refresh and loads more at its end. The list's view starts a phase, and
 * whoever did the work ends it.
 */
export class RefreshController {
  @reactive accessor header: RefreshPhase = 'idle'
  @reactive accessor footer: RefreshPhase = 'idle'

  startRefresh(): void {
    this.header = 'running'
  }

  finishRefresh(result: Exclude<RefreshPhase, 'running'> = 'success'): void {
    this.header = result
  }

  startLoad(): void {
    this.footer = 'running'
  }

  finishLoad(result: Exclude<RefreshPhase, 'running'> = 'success'): void {
    this.footer = result
  }

  /** After a refresh the end of the old list no longer counts. */
  resetFooter(): void {
    this.footer = 'idle'
  }
}
