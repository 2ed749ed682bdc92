/*
 * Draws a page of people who ordered lately, from fixed rows kept in this module, with a button to
 * write to all of them and one on each row. Nothing is loaded and no logic stands behind it:
 * `view` turns `samples` into rows, and both kinds of button end in the same toast. An order's id
 * serves as the list key and as the end of the row's data keys, so it must be unique.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import pieces from '../pieces/pieces.module.css'
import css from './recent_orders_page.module.css'

/**
 * What a row shows, already worded for display. The elapsed time is part of the `summary` text, so
 * it isn't worked out from a date and doesn't move on.
 */
interface CompanionRecentOrderViewData {
  readonly id: string
  readonly name: string
  /** When and what they ordered. */
  readonly summary: string
  readonly avatarAsset: string
}

/**
 * Name and picture are the same for each sample; only the id and the summary tell the rows apart.
 */
const sample = (id: string, summary: string): CompanionRecentOrderViewData => ({
  id,
  name: '你的球星',
  summary,
  avatarAsset: 'assets/order/center/default_companion_avatar.webp',
})

/** These rows show what the page will be for, until there is a service behind it. */
const samples = [
  sample('recent_order_1', '22天前下单  三角洲行动（端游）'),
  sample('recent_order_2', '7天前下单  语音交流'),
  sample('recent_order_3', '7天前下单  语音交流'),
  sample('recent_order_4', '22天前下单  三角洲行动（端游）'),
]

/**
 * Takes no arguments, so it can be handed directly to `onPressed` and `onClick`; a click event
 * passed to it is ignored.
 */
const tellLater = () => AppToast.show('功能建设中')

/** Who ordered from a companion lately, and ways to talk to them again. */
export const companionRecentOrdersPage = definePage({
  // `RecentOrderRow` is a constant defined further down, so this must not run before the module
  // has finished loading.
  view: () => (
    <main class={pieces.page} data-key="companion_recent_orders_page">
      <CommonAppBar
        appBarKey="companion_recent_orders_app_bar"
        backButtonKey="companion_recent_orders_back_button"
        title={<span data-key="companion_recent_orders_title">最近下单</span>}
      />
      <p class={css.hint} data-key="companion_recent_orders_hint">
        为了方便你更好的管理最近下单的玩伴，我们特意为你准备了管理工具，快使用与他们联络吧
      </p>
      <div class={css.scroll} data-key="companion_recent_orders_scroll_view">
        <div class={pieces.card} data-key="companion_recent_orders_list_card">
          {samples.map((order) => (
            <RecentOrderRow key={order.id} order={order} />
          ))}
        </div>
      </div>
      <footer class={css.footer}>
        <XButton
          variant="primaryGradient"
          text="一键群发"
          width="100%"
          height={56}
          dataKey="companion_recent_orders_broadcast_button"
          onPressed={tellLater}
        />
        <p data-key="companion_recent_orders_broadcast_hint">每日有一次群发的机会</p>
      </footer>
    </main>
  ),
})

const RecentOrderRow = ({ order }: { readonly order: CompanionRecentOrderViewData }) => {
  // The part comes before the id: `avatar` for `recent_order_2` gives
  // `companion_recent_orders_avatar_recent_order_2`.
  const key = (part: string) => `companion_recent_orders_${part}_${order.id}`
  return (
    <article class={css.row} data-key={key('item')}>
      <span class={css.avatar} data-key={key('avatar')}>
        <LoadImage url={order.avatarAsset} width={50} height={50} fit="cover" />
      </span>
      <span class={css.person}>
        <b data-key={key('name')}>{order.name}</b>
        <span data-key={key('summary')}>{order.summary}</span>
      </span>
      <button type="button" class={css.action} data-ink="" data-key={key('action')} onClick={tellLater}>
        互动记录
      </button>
    </article>
  )
}
