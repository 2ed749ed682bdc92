import type { ReadonlySignal } from '@preact/signals'
import type { ComponentChild } from 'preact'
import { EmbeddedPage } from '../../lib_base/routers/embedded_page'
import type { HomeLogic } from '../../logic/home/home_logic'
import { HomeFeedView } from './feed/home_feed_view'

export interface HomeTabProps {
  readonly home: HomeLogic
  /** False while another tab or page covers this one. Nothing may move or count time then. */
  readonly isShown: ReadonlySignal<boolean>
}

export interface HomeTabItem {
  /** Isn't drawn, as the icon's picture holds the same word. */
  readonly label: string
  readonly selectedIcon: string
  readonly unselectedIcon: string
  readonly view: (props: HomeTabProps) => ComponentChild
}

const drawn = import.meta.glob<string>('../../assets/home/tabs/*.svg', {
  eager: true,
  query: '?inline',
  import: 'default',
})
const iconOf = (name: string) => drawn[`../../assets/home/tabs/${name}.svg`] ?? ''

const icons = (selected: string, unselected: string) => ({
  selectedIcon: iconOf(selected),
  unselectedIcon: iconOf(unselected),
})

/** A tab whose page is loaded at the first visit. */
const embedded =
  (name: '/home/orders' | '/invite-order/hall-tab' | '/home/rooms' | '/home/mine' | '/chat/conversations') =>
  ({ isShown }: HomeTabProps) => <EmbeddedPage name={name} args={undefined} isShown={isShown} />

const PlayerOrders = embedded('/home/orders')
const OrderHall = embedded('/invite-order/hall-tab')

const HomeOrderTab = (props: HomeTabProps) =>
  props.home.showsOrderHall ? <OrderHall {...props} /> : <PlayerOrders {...props} />

export const orderTab = 1
export const chatTab = 3

/** The icon files of the first and the last tab are named the wrong way round. */
export const homeTabs: readonly HomeTabItem[] = [
  { label: '首页', ...icons('home-unselected', 'home-selected'), view: HomeFeedView },
  {
    label: '约单',
    ...icons('order-selected', 'order-unselected'),
    view: HomeOrderTab,
  },
  {
    label: '语音房',
    ...icons('voice-selected', 'voice-unselected'),
    view: embedded('/home/rooms'),
  },
  {
    label: '聊天',
    ...icons('chat-selected', 'chat-unselected'),
    view: embedded('/chat/conversations'),
  },
  {
    label: '我的',
    ...icons('profile-unselected', 'profile-selected'),
    view: embedded('/home/mine'),
  },
]
