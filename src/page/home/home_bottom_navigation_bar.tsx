/*
 * Draws a button for each entry of homeTabs and reports the tapped position to its owner, which
 * decides what is shown. The position in homeTabs is the one thing that ties a button to its tab,
 * so the bar and the page must use the same list. The unread count reaches the chat button alone;
 * the others get 0 and so no badge.
 */
import { Tab, Tabs } from '../../lib_base/widgets/basic/choices'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import css from './home_bottom_navigation_bar.module.css'
import { chatTab, type HomeTabItem, homeTabs } from './home_tabs'

/**
 * Both currentIndex and the index given to onTap count from 0 in the order of homeTabs.
 */
interface HomeBottomNavigationBarProps {
  readonly currentIndex: number
  readonly chatUnreadCount: number
  readonly onTap: (index: number) => void
}

/** Floats over the tabs, whose lists leave room for it below their end. */
export const HomeBottomNavigationBar = (props: HomeBottomNavigationBarProps) => (
  <nav class={css.place}>
    <Tabs class={css.bar}>
      {homeTabs.map((item, index) => (
        <Item
          key={item.label}
          item={item}
          isSelected={index === props.currentIndex}
          badgeCount={index === chatTab ? props.chatUnreadCount : 0}
          onTap={() => props.onTap(index)}
        />
      ))}
    </Tabs>
  </nav>
)

interface ItemProps {
  readonly item: HomeTabItem
  readonly isSelected: boolean
  readonly badgeCount: number
  readonly onTap: () => void
}

function Item({ item, isSelected, badgeCount, onTap }: ItemProps) {
  const { label } = item
  // The key selected is compared by name below. Both pictures stay in the page and just swap
  // classes: for an unselected tab, the unselected picture gives false === false and is the one
  // shown.
  const icons = { selected: item.selectedIcon, unselected: item.unselectedIcon }
  // An empty text means no badge, and the spoken label then leaves out the unread part too.
  const badge = badgeText(badgeCount)
  return (
    <Tab
      class={css.item}
      data-key={`bottom_tab_${label}`}
      aria-label={badge ? `${label}，${badge} 条未读` : label}
      isSelected={isSelected}
      onClick={() => onTap()}
    >
      <span class={css.icon}>
        {Object.entries(icons).map(([state, url]) => (
          <LoadImage
            key={state}
            url={url}
            class={(state === 'selected') === isSelected ? css.shown : css.away}
            dataKey={`bottom_tab_icon_${label}_${state}`}
          />
        ))}
        {badge && (
          <b class={css.badge} data-key={`bottom_tab_badge_${label}`}>
            <span data-key={`bottom_tab_badge_text_${label}`}>{badge}</span>
          </b>
        )}
      </span>
    </Tab>
  )
}

/**
 * 99 stays 99, 100 becomes 99+, and 0 or less gives an empty text.
 */
const badgeText = (count: number): string => (count > 99 ? '99+' : count > 0 ? String(count) : '')
