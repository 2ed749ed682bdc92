/*
 * Wraps its children in a button that opens the member level page.
 */
import type { ComponentChildren } from 'preact'
import { openMemberLevelPage } from '../../../manager/user/open_member_level_page'
import css from './member_level_entry_badge.module.css'

interface MemberLevelEntryTapRegionProps {
  readonly semanticLabel: string
  readonly dataKey?: string
  readonly children: ComponentChildren
}

/** Leads to the member levels, also from within a card that leads elsewhere. */
export const MemberLevelEntryTapRegion = (props: MemberLevelEntryTapRegionProps) => (
  <button
    type="button"
    class={css.region}
    data-key={props.dataKey}
    aria-label={props.semanticLabel}
    onClick={(event) => {
      // Without this the click would bubble up to a surrounding card, whose own handler would then
      // run too and lead to a second place.
      event.stopPropagation()
      void openMemberLevelPage()
    }}
  >
    {props.children}
  </button>
)
