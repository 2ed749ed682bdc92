/*
 * Puts a preview stage, a row of tabbed shelves and one action button on a single screen, all fed
 * by the same logic object. A tap on a product selects it there, and the preview and the button
 * are drawn from that selection. A press on the button goes through `act`, which equips the
 * product, takes it off, or opens the purchase sheet and buys what comes back. Tapping a tab and
 * swiping the pages both lead to `selectTab`, so the selected type follows the page in view.
 */
import { signal } from '@preact/signals'
import { useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import { useRoute } from '../../../lib_base/routers/route_context'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import { DecorationMallLogic, resolvePrimaryAction } from '../../../logic/decoration/decoration_mall_logic'
import type { DecorationMallProduct } from '../../../model/decoration/decoration_mall_product'
import { lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonAppBarBackButton } from '../../common/bars/common_app_bar'
import { showDecorationMallMountPreviewOverlay } from '../stages/decoration_mall_mount_preview_overlay'
import { DecorationMallPreviewSection } from '../stages/decoration_mall_preview_section'
import { DecorationMallBottomActionBar } from './decoration_mall_bottom_action_bar'
import { DecorationMallContentStage } from './decoration_mall_content_stage'
import css from './decoration_mall_page.module.css'
import { showDecorationMallPurchaseSheet } from './decoration_mall_purchase_sheet'
import { DecorationMallTabBar } from './decoration_mall_tab_bar'
import { prefetchMount, useMountPrefetch } from './use_mount_prefetch'

export const decorationMallPage = definePage({
  create: () => new DecorationMallLogic(),
  view: DecorationMallPage,
})

interface DecorationMallPageProps {
  readonly logic: DecorationMallLogic
}

const turnMs = 260

/** The stage on top, what can be had below it, and the one thing that can be done with what is selected. */
function DecorationMallPage({ logic }: DecorationMallPageProps) {
  const route = useRoute()
  const { selectedProduct, selectedType, tabs } = logic
  // An empty tab that is still busy counts as having products further down, so the bottom bar
  // isn't told of an empty shelf while loading goes on.
  const tab = logic.tabStateFor(selectedType)
  // Runs with the mount tab whichever tab is selected, so the first mount videos can be on their
  // way before the user turns to them.
  useMountPrefetch(logic.tabStateFor('mount'))
  return (
    <AppSystemUiRegion style={lightIcons}>
      <main class={css.page} data-key="decoration_mall_page">
        <header class={css.bar}>
          <CommonAppBarBackButton
            dataKey="decoration_back_button"
            backgroundColor="#ffffff1f"
            iconColor="#ffffff"
            iconSize={18}
            onTap={() => route?.back()}
          />
          <h1 class={css.title} data-key="decoration_page_title">
            装扮商城
          </h1>
        </header>
        <DecorationMallPreviewSection
          preview={logic.previewModel}
          product={selectedProduct}
          onMountPreview={(mount) => {
            // Gives the video a head start. The overlay looks in the cache for the same resource
            // itself and doesn't depend on this call.
            prefetchMount(mount)
            void showDecorationMallMountPreviewOverlay(mount)
          }}
        />
        <Shelves logic={logic} key={tabs.map(({ type }) => type).join()} />
        <DecorationMallBottomActionBar
          product={selectedProduct}
          hasProducts={tab.products.length > 0 || tab.viewState === 'busy'}
          balance={logic.balanceDiamonds}
          isBusy={logic.actionBusy}
          onPressed={() => selectedProduct && void act(logic, selectedProduct)}
        />
      </main>
    </AppSystemUiRegion>
  )
}

/**
 * Works on the product that was selected at the press, even if the selection changes while one of
 * the steps is awaited.
 */
async function act(logic: DecorationMallLogic, product: DecorationMallProduct): Promise<void> {
  const action = resolvePrimaryAction(product)
  if (action === 'equip') await logic.equipProduct(product)
  if (action === 'cancel') await logic.unequipCurrent(product)
  if (action !== 'buy') return
  // The balance is a plain number read at this moment, so an open sheet goes on showing it.
  const option = await showDecorationMallPurchaseSheet({
    product,
    balance: logic.balanceDiamonds,
    onRecharge: () => void logic.openRecharge(),
  })
  // Undefined means the sheet was left without a choice, and nothing is bought.
  if (option) await logic.buyProduct(product, option)
}

/** The tabs and a page for each. When the back end sends other tabs, this view is made anew. */
function Shelves({ logic }: DecorationMallPageProps) {
  const { selectedTabIndex, tabs } = logic
  // Made once for as long as this view is mounted. The callbacks keep the `tabs` of the first
  // render, which is why the page keys this view by the joined types: other tabs give another key
  // and fresh callbacks.
  const [{ pages, place }] = useState(() => {
    const place = signal(selectedTabIndex)
    const pages = new PageScroll(selectedTabIndex, {
      onMove: (at) => {
        // Only the tab bar reads this signal's value, so a moving finger redraws the bar and not
        // the shelves with all their products.
        place.value = at
      },
      // However the pages came to rest, the button below is about the tab that shows.
      onRest: (index) => {
        const type = tabs[index]?.type
        // Skips a type that is selected already, as when a short swipe springs back to the page it
        // began on.
        if (type && type !== logic.selectedType) void logic.selectTab(type)
      },
    })
    return { pages, place }
  })
  return (
    <>
      <DecorationMallTabBar
        tabs={tabs}
        place={place}
        onTap={(index) => {
          // Asks for the selection first and doesn't wait for the pages, which take 260 ms to
          // turn.
          const type = tabs[index]?.type
          if (type) void logic.selectTab(type)
          pages.goTo(index, turnMs)
        }}
      />
      <SnapPager scroll={pages} class={css.pages} dataKey="decoration_mall_page_view">
        {tabs.map(({ type }) => (
          <DecorationMallContentStage
            key={type}
            tab={logic.tabStateFor(type)}
            onTap={(product) => {
              // The prefetch does nothing unless the product is a mount, so each type can share
              // this handler.
              logic.selectProduct(product)
              prefetchMount(product)
            }}
            onRetry={() => void logic.loadTab(type, { forceRefresh: true })}
          />
        ))}
      </SnapPager>
    </>
  )
}
