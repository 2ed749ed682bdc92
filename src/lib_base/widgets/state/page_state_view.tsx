import type { ComponentChild } from 'preact'
import type { ViewState, ViewStateError } from '../../controller/view_state'
import { StateBusyWidget, StateEmptyWidget, StateErrorWidget } from './view_state_widget'

export interface PageStateOptions {
  readonly busyWidget?: ComponentChild
  readonly emptyWidget?: ComponentChild
  readonly emptyMessage?: string
  readonly emptyOnPressed?: () => void
  readonly errorWidget?: ComponentChild
  /** In place of the message that the controller's error carries. */
  readonly errorMessage?: string
  readonly errorActionLabel?: string
  readonly errorOnPressed?: () => void
  /** Redraw on `update([id])` too. */
  readonly id?: string
}

/** A controller, or a `PagedList` of one. */
interface Stateful {
  readonly state: ViewState
  readonly viewStateError: ViewStateError | undefined
  watch?(id?: string): void
}

interface PageStateProps {
  readonly logic: Stateful
  readonly content: () => ComponentChild
  readonly options: PageStateOptions
}

function PageStateView({ logic, content, options }: PageStateProps) {
  logic.watch?.(options.id)
  switch (logic.state) {
    case 'idle':
      return content()
    case 'busy':
      return options.busyWidget ?? <StateBusyWidget />
    case 'empty':
      return (
        options.emptyWidget ?? (
          <StateEmptyWidget message={options.emptyMessage} onPressed={options.emptyOnPressed} />
        )
      )
    case 'error':
      return (
        options.errorWidget ?? (
          <StateErrorWidget
            message={options.errorMessage ?? logic.viewStateError?.message}
            actionLabel={options.errorActionLabel}
            onPressed={options.errorOnPressed}
          />
        )
      )
  }
}

/** A page's content while its controller or list is idle, else the placeholder for loading, nothing there or a failure. */
export const getPageStateView = (
  logic: Stateful,
  content: () => ComponentChild,
  options: PageStateOptions = {},
) => <PageStateView logic={logic} content={content} options={options} />
