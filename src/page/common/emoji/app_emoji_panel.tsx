/*
 * Lays the emoji out in pages that scroll sideways, with a delete button on each page and a dot
 * for each page. Scrolling sets the current page, which decides both the marked dot and the pages
 * whose emoji are drawn. The panel holds no text itself: taps go to the owner's callbacks.
 */
import { useState } from 'preact/hooks'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { type AppEmojiEntry, appEmojiEntries } from '../../../model/common/app_emoji'
import css from './app_emoji.module.css'

export interface AppEmojiPanelProps {
  readonly onEmoji: (entry: AppEmojiEntry) => void
  readonly onDelete: () => void
  readonly backgroundColor?: string
  /**
   * Set as the text colour of the whole panel, so other parts that inherit their colour take it
   * too.
   */
  readonly deleteIconColor?: string
}

/**
 * With the delete button a full page has 28 buttons. A list of 60 entries would give three pages
 * of 27, 27 and 6.
 */
const perPage = 27
const pages = Array.from({ length: Math.ceil(appEmojiEntries.length / perPage) }, (_, page) =>
  appEmojiEntries.slice(page * perPage, (page + 1) * perPage),
)

/** The emoji keyboard. It fills the box that it is given. */
export function AppEmojiPanel({ onEmoji, onDelete, backgroundColor, deleteIconColor }: AppEmojiPanelProps) {
  // The page nearest to the scroll position. In a panel 300 wide, a scroll of 140 rounds 0.47 to
  // page 0 and one of 160 rounds 0.53 to page 1, so the emoji of page 2 are drawn from halfway
  // through the swipe.
  const [current, setCurrent] = useState(0)
  return (
    <div
      class={css.panel}
      data-key="app_emoji_panel"
      style={{ background: backgroundColor, color: deleteIconColor }}
    >
      <div
        class={css.pages}
        data-key="app_emoji_panel_pages"
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          setCurrent(Math.round(scrollLeft / clientWidth))
        }
      >
        {pages.map((entries, page) => (
          <div key={entries[0]?.id} class={css.page}>
            {/* Only the pages beside the shown one are drawn, so that opening the panel is quick. */}
            {Math.abs(page - current) <= 1 &&
              entries.map((entry) => <EmojiButton key={entry.id} entry={entry} onEmoji={onEmoji} />)}
            <button
              type="button"
              class={css.delete}
              data-key="app_emoji_delete_button"
              data-ink=""
              aria-label="删除"
              onPointerDown={keepFocus}
              onClick={() => onDelete()}
            >
              <svg width="24" height="24" viewBox="0 0 24 24" aria-hidden="true">
                <path d="M9 5h10a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H9l-6-7ZM12 9.5l5 5m0-5-5 5" />
              </svg>
            </button>
          </div>
        ))}
      </div>
      <div class={css.dots}>
        {pages.map((entries, page) => (
          <i
            key={entries[0]?.id}
            data-key={`app_emoji_panel_dot_${page}`}
            data-current={page === current || undefined}
          />
        ))}
      </div>
    </div>
  )
}

/** A tap on the panel doesn't take the cursor out of the field. */
const keepFocus = (event: Event) => event.preventDefault()

/**
 * The picture appears without a fade, and the emoji's name stands in for it when it fails to load.
 */
const EmojiButton = ({
  entry,
  onEmoji,
}: {
  entry: AppEmojiEntry
  onEmoji: (entry: AppEmojiEntry) => void
}) => (
  <button
    type="button"
    class={css.emoji}
    data-key={`app_emoji_item_${entry.id}`}
    data-ink=""
    aria-label={entry.name}
    onPointerDown={keepFocus}
    onClick={() => onEmoji(entry)}
  >
    <LoadImage
      url={entry.assetPath}
      width={30}
      height={30}
      fit="contain"
      fadeInMs={0}
      dataKey={`app_emoji_asset_${entry.id}`}
      errorBuilder={() => <span class={css.missing}>{entry.name}</span>}
    />
  </button>
)
