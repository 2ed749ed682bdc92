import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import { MediaSheetLogic } from '../../../logic/common/media_sheet_logic'
import css from './media_sheet.module.css'
import { MediaTile } from './media_tile'

export const mediaSheet = definePage({
  create: (route) => new MediaSheetLogic(route),
  view: MediaSheet,
})

/** Shares of the screen's height. The sheet opens at one, and can be dragged between the others. */
const extents = { least: 0.4, opening: 0.56, most: 0.96 }
/** How near to its end the list loads more. */
const nearEndPx = 600

interface SheetProps {
  readonly logic: MediaSheetLogic
  readonly route: Route
}

/**
 * The sheet lies in a scroller, below free room that can be scrolled away: so a drag first makes it taller and then
 * moves its list, all by the browser's own scrolling.
 */
function MediaSheet({ logic, route }: SheetProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const heightAt = (extent: number) =>
    ((scroller.current?.parentElement?.clientHeight ?? 0) / extents.most) * (extent - extents.least)

  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = heightAt(extents.opening)
  }, [])

  const loadMore = () => {
    const { scrollHeight = 0, scrollTop = 0, clientHeight = 0 } = scroller.current ?? {}
    if (scrollHeight - scrollTop - clientHeight < nearEndPx) void logic.media.loadMore()
  }
  /** A sheet that was drawn down a little comes back up; one that was drawn all the way down stays there. */
  const settle = () => {
    const top = scroller.current?.scrollTop ?? 0
    if (top <= 1 || top >= heightAt(extents.opening) - 1) return
    scroller.current?.scrollTo({ top: heightAt(extents.opening), behavior: 'smooth' })
  }

  const count = logic.selected.length
  return (
    <div class={css.sheet} data-key="media_sheet">
      <div ref={scroller} class={css.scroller} onScroll={loadMore} onScrollEnd={settle}>
        <div class={css.room} onClick={() => route.close()} />
        <section class={css.surface}>
          <Header logic={logic} onClose={() => route.close()} />
          <Content logic={logic} scroller={() => scroller.current} />
        </section>
      </div>
      <footer class={css.footer}>
        <XButton
          variant="primaryGradient"
          text={count === 0 ? logic.args.confirmLabel : `${logic.args.confirmLabel}(${count})`}
          width="100%"
          height={48}
          borderRadius={12}
          dataKey="media_sheet_confirm_button"
          disabled={count === 0}
          loading={logic.isConfirming}
          onPressed={logic.confirm}
        />
      </footer>
    </div>
  )
}

const Header = ({ logic, onClose }: { logic: MediaSheetLogic; onClose: () => void }) => (
  <header class={css.header}>
    <div class={css.handle} />
    <div class={css.bar}>
      <h2 class={css.title}>{logic.title}</h2>
      {logic.canAddMore && (
        <button
          type="button"
          class={css.textButton}
          data-key="media_sheet_limited_access_action"
          disabled={logic.isAddingMore}
          onClick={() => logic.addMore()}
        >
          {logic.isAddingMore ? '处理中' : `添加更多${logic.isVideo ? '视频' : '照片'}`}
        </button>
      )}
      <button
        type="button"
        class={css.close}
        aria-label="关闭"
        data-key="media_sheet_close"
        onClick={() => onClose()}
      >
        <svg width="22" height="22" viewBox="0 0 22 22" aria-hidden="true">
          <path d="m5 5 12 12M17 5 5 17" />
        </svg>
      </button>
    </div>
  </header>
)

interface ContentProps {
  readonly logic: MediaSheetLogic
  readonly scroller: () => HTMLElement | null
}

function Content({ logic, scroller }: ContentProps) {
  const { items, isRefreshing, isLoadingMore } = logic.media
  const tiles = useMemo(() => items.map((item) => ({ id: item.assetId, item })), [items])
  if (logic.loadError !== '') {
    return (
      <div class={css.message}>
        <p>{logic.loadError}</p>
        <button type="button" class={css.textButton} onClick={() => logic.reload()}>
          重试
        </button>
      </div>
    )
  }
  if (items.length === 0) {
    return (
      <div class={css.message}>
        {isRefreshing ? (
          <Spinner size={28} stroke={2.6} />
        ) : (
          `暂无可${logic.isVideo ? '选择视频' : '发送图片'}`
        )}
      </div>
    )
  }
  return (
    <div class={css.grid}>
      <VirtualMasonry
        items={tiles}
        columns={4}
        rowGap={2}
        columnGap={2}
        scroller={scroller}
        estimateHeight={(_, width) => width}
        render={({ item }) => <MediaTile item={item} logic={logic} />}
      />
      {isLoadingMore && (
        <div class={css.more}>
          <Spinner size={20} stroke={2} />
        </div>
      )}
    </div>
  )
}
