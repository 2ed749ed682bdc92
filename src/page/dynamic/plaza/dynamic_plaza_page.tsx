import { useRef, useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { scrollToStart } from '../../../lib_base/widgets/list/scroll_to_start'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { DynamicPlazaLogic } from '../../../logic/dynamic/plaza/dynamic_plaza_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { LineIcon } from '../../common/icons/line_icon'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { DynamicPublishGlyph } from '../dynamic_publish_glyph'
import { DynamicPlazaCard, estimatePlazaCardHeight } from './dynamic_plaza_card'
import css from './dynamic_plaza_page.module.css'

/** From here on a button offers the long way back to the top. */
const farPx = 420
/** How far ahead the next page is loaded: it is usually there before the end is seen. */
const loadAhead = 800

export const dynamicPlazaPage = definePage({
  create: () => new DynamicPlazaLogic(),
  view: DynamicPlazaPage,
})

/** Everybody's posts in two columns. */
function DynamicPlazaPage({ logic }: { readonly logic: DynamicPlazaLogic }) {
  const { list } = logic
  const scroller = useRef<HTMLElement | null>(null)
  const [isFar, setFar] = useState(false)
  const publish = async () => {
    if (await logic.publish()) scrollToStart(scroller.current)
  }
  return (
    <main class={css.page} data-key="dynamic_plaza_page">
      <CommonAppBar title="动态广场" />
      <div class={css.body} onScrollCapture={() => setFar((scroller.current?.scrollTop ?? 0) > farPx)}>
        {getPageStateView(
          list,
          () => (
            <CommonEasyRefresh
              controller={list.refreshController}
              onRefresh={list.refresh}
              onLoad={list.loadMore}
              loadAhead={loadAhead}
              loadFailedText={list.errorMessage}
              scrollerRef={(element) => {
                scroller.current = element
              }}
              dataKey="dynamic_plaza_list"
            >
              <div class={css.grid}>
                <VirtualMasonry
                  items={list.items}
                  columns={2}
                  rowGap={15}
                  columnGap={15}
                  scroller={() => scroller.current}
                  estimateHeight={estimatePlazaCardHeight}
                  render={(post) => <DynamicPlazaCard post={post} onTap={() => void logic.openPost(post)} />}
                />
              </div>
            </CommonEasyRefresh>
          ),
          { errorActionLabel: '重试', errorOnPressed: () => void list.load() },
        )}
      </div>
      {isFar && (
        <button
          type="button"
          class={css.toTop}
          data-ink=""
          data-key="dynamic_plaza_back_to_top"
          aria-label="回到顶部"
          onClick={() => scrollToStart(scroller.current, 280)}
        >
          <LineIcon path="M5 4.5h14M12 20V8.5M7 13l5-5 5 5" size={20} />
        </button>
      )}
      <XButton
        variant="primaryGradient"
        class={css.publish}
        dataKey="dynamic_plaza_publish"
        height={48}
        borderRadius={24}
        showShadow
        icon={
          <span class={css.glyph}>
            <DynamicPublishGlyph size={13} />
          </span>
        }
        text="发布动态"
        onPressed={() => void publish()}
      />
    </main>
  )
}
