/*
 * Builds the rows of the mine tab as plain data: a card of figures and a list of groups for the
 * player's panel, and the same pair for the companion's. Each function reads the logic once and
 * puts the values into the rows as text, so a caller has to build them again to show a change.
 * Navigation sits in closures and happens only when a row is opened. Rows that need nothing from
 * the logic are made once and shared by both panels.
 */
import { openPage } from '../../../lib_base/routers/open_page'
import { CompanionOnboardingIntroGateStore } from '../../../manager/companion/companion_onboarding_intro_gate_store'
import { openCompanionSpace } from '../../../service/companion/open_companion_pages'
import type { HomeProfileLogic } from './home_profile_logic'

/** A row of the mine tab, and where it leads. */
export interface ProfileMenuItem {
  readonly title: string
  /** What it is found by. Its picture has the same name, unless the view knows another. */
  readonly icon: string
  /**
   * The result is left open because rows differ: most give what openPage returns, while the switch
   * row gives whatever the caller's function does.
   */
  readonly open: () => unknown
  /** What stands before the arrow. */
  readonly trailingText?: string
  readonly color?: string
}

/** Rows that lie on one card. */
export interface ProfileMenuGroup {
  /**
   * Unique within one panel only: the figures of both panels use the same key.
   */
  readonly key: string
  /** The card's corners are less round. */
  readonly isCompact?: boolean
  readonly items: readonly ProfileMenuItem[]
}

type More = Pick<ProfileMenuItem, 'trailingText' | 'color'>

const row = (title: string, icon: string, open: () => unknown, more: More = {}): ProfileMenuItem => ({
  title,
  icon,
  open,
  ...more,
})

/**
 * Only a missing value becomes '--'. A known zero is shown as 0, since ?? lets it through, and an
 * amount such as '12.50' keeps its digits because it is already text.
 */
const figure = (value: number | string | undefined, color?: string): More => ({
  trailingText: String(value ?? '--'),
  color,
})

const customerService = row('官方客服', 'service', () => openPage('/settings/customer-service'))
const settings = row('设置', 'settings', () => openPage('/settings'))
/**
 * Shared by a row in each panel; the two rows differ in icon, so each can still be found by its
 * own.
 */
const openRealName = () => openPage('/settings/real-name-auth')

// The player's panel

export const playerFigures = ({ user, assets }: HomeProfileLogic): ProfileMenuGroup => ({
  key: 'profile_stats_card',
  items: [
    row('钻石', 'diamond', () => openPage('/wallet/diamond'), figure(user.diamonds, '#17a552')),
    row('优惠券', 'coupon', () => openPage('/coupon'), figure(assets.availableCoupons, '#b98300')),
  ],
})

/**
 * The caller supplies the switch, so this function decides only which row stands there. Without
 * canSwitch the same place, with the same icon, leads to onboarding instead, and switchPanel goes
 * unused.
 */
export const playerMenus = (
  { canSwitch }: HomeProfileLogic,
  switchPanel: () => unknown,
): readonly ProfileMenuGroup[] => [
  {
    key: 'profile_primary_group',
    items: [
      row('我的订单', 'order', () =>
        openPage('/orders/center', { initialTab: 'mine', initialFilter: 'all' }),
      ),
      row('我送出的礼物', 'gift', () => openPage('/gift/records', { initialTab: 'sent' })),
      row('我看过的人', 'eye', () => openPage('/social/visit-records', { initialTab: 'viewed' })),
      row('我关注的人', 'heart', () => openPage('/social/follows', { initialTab: 'following' })),
      row('实名认证', 'verify', openRealName),
    ],
  },
  {
    key: 'profile_dress_group',
    isCompact: true,
    items: [row('装扮', 'dress', () => openPage('/decoration/mall'))],
  },
  {
    key: 'profile_extension_group',
    items: [
      canSwitch
        ? row('切换到陪玩师面板', 'companion', switchPanel)
        : row('成为陪玩师', 'companion', openOnboarding),
    ],
  },
  {
    key: 'profile_system_group',
    items: [customerService, row('意见与反馈', 'feedback', () => openPage('/feedback')), settings],
  },
]

/** Who has agreed to the code of conduct goes on where they were. */
function openOnboarding(): Promise<unknown> {
  // Read when the row is opened, not when the menu is built, so an agreement given in between
  // counts without building the rows again.
  const hasAgreed = new CompanionOnboardingIntroGateStore().loadAccepted()
  return openPage(hasAgreed ? '/companion/onboarding' : '/companion/onboarding/intro')
}

// The companion's panel

export const companionFigures = ({ assets }: HomeProfileLogic): ProfileMenuGroup => ({
  key: 'profile_stats_card',
  items: [
    row('收入', 'income', () => openPage('/wallet/income'), figure(assets.availableIncomeAmount, '#17a552')),
  ],
})

/**
 * Takes the whole logic because its rows draw on three parts of it: the user's id for their posts,
 * the assets for the visitor count, and the companion status for the skill row.
 */
export function companionMenus(logic: HomeProfileLogic): readonly ProfileMenuGroup[] {
  const { user, assets, companionStatus } = logic
  // Only an explicit 'unavailable' counts as paused, so a summary that has no order status yet
  // reads as 接单中. A change shows here before it is stored, as the summary comes from the record
  // that is updated at once.
  const isPaused = companionStatus.summary.acceptOrderStatus === 'unavailable'
  // The user id is fixed when the rows are built, so rows kept after a change of user would still
  // open the earlier user's posts.
  const openPosts = () => openCompanionSpace({ userId: user.userId, initialTab: 'dynamics', selfView: true })
  // Opens the same order centre as the player's 我的订单, but on the companion tab.
  const openOrders = () => openPage('/orders/center', { initialTab: 'companion', initialFilter: 'all' })
  return [
    {
      key: 'profile_companion_business_group',
      items: [
        row('技能', 'skill', () => openPage('/companion/skill-management'), {
          trailingText: isPaused ? '已暂停' : '接单中',
        }),
        row('动态', 'dynamic', openPosts),
        row('最近下单', 'recentOrder', () => openPage('/companion/recent-orders')),
        row(
          '最近访客',
          'visitor',
          () => openPage('/social/visit-records', { initialTab: 'visitors' }),
          figure(assets.visitorTotal),
        ),
        row('邀约小纸条', 'note', () => openPage('/companion/invite-note')),
        row('实名认证', 'companionVerify', openRealName),
      ],
    },
    {
      key: 'profile_companion_assets_group',
      items: [
        row('陪玩订单', 'companionOrder', openOrders),
        row('收到的礼物', 'companionGift', () => openPage('/gift/records', { initialTab: 'received' })),
        row('我的粉丝', 'fan', () => openPage('/social/follows', { initialTab: 'followers' })),
        row('综合评分', 'score', () => openPage('/companion/score')),
        row('我的语音厅', 'voiceRoom', () => openPage('/live-room/mine')),
      ],
    },
    { key: 'profile_companion_system_group', items: [customerService, settings] },
  ]
}
