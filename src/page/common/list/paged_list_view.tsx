import type { ComponentChild } from 'preact'
import { useRef } from 'preact/hooks'
import type { PagedList } from '../../../lib_base/controller/paged_list'
import { getPageStateView, type PageStateOptions } from '../../../lib_base/widgets/state/page_state_view'
import { CommonEasyRefresh, type CommonEasyRefreshProps } from './common_easy_refresh'

type RefreshLook = Pick<
  CommonEasyRefreshProps,
  'loadAhead' | 'headerColor' | 'footerTexts' | 'loadFailedText'
>

export interface PagedListViewProps extends RefreshLook {
  readonly list: Pick<
    PagedList<unknown>,
    'state' | 'viewStateError' | 'refreshController' | 'refresh' | 'load' | 'loadMore'
  >
  readonly emptyMessage?: string
  /** Whether it can be pulled down. */
  readonly canRefresh?: boolean
  /** What to show in place of an empty or failed list, where that isn't the usual. */
  readonly states?: PageStateOptions
  readonly dataKey: string
}

/** The records of a list that come page by page, or what there is to say instead. */
export function PagedListView({
  list,
  canRefresh,
  emptyMessage,
  states,
  children,
  ...look
}: PagedListViewProps & { readonly children: (scroller: () => HTMLElement | null) => ComponentChild }) {
  const scroller = useRef<HTMLElement | null>(null)
  const reload = () => void list.load()
  return getPageStateView(
    list,
    () => (
      <CommonEasyRefresh
        {...look}
        controller={list.refreshController}
        onRefresh={canRefresh ? list.refresh : undefined}
        onLoad={list.loadMore}
        scrollerRef={(element) => {
          scroller.current = element
        }}
      >
        {children(() => scroller.current)}
      </CommonEasyRefresh>
    ),
    { emptyMessage, emptyOnPressed: reload, errorActionLabel: '重新加载', errorOnPressed: reload, ...states },
  )
}
