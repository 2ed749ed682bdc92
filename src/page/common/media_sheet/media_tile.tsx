/*
 * Draws one picture or video of the media sheet as two sibling buttons: one calls the logic's
 * `preview`, the other its `toggle`. The tile keeps no state of its own; whether it is selected,
 * and at what place, is worked out on each render from the logic's `selected` list. A video also
 * shows its length as a clock time.
 */
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import type { MediaSheetLogic } from '../../../logic/common/media_sheet_logic'
import type { ChatMediaSheetItem } from '../../../service/media/picker/chat_media_sheet_repository'
import css from './media_sheet.module.css'

interface MediaTileProps {
  readonly item: ChatMediaSheetItem
  readonly logic: MediaSheetLogic
}

/** A tap on the picture shows it in full, one on the circle selects it. */
export function MediaTile({ item, logic }: MediaTileProps) {
  // `findIndex` gives -1 where nothing matches, so adding 1 makes 0 mean "not selected" and
  // otherwise counts places from 1: the third selected item has index 2 and shows 3. Items are
  // compared by `assetId`, so another object for the same asset still matches.
  const place = logic.selected.findIndex((other) => other.assetId === item.assetId) + 1
  const isSelected = place > 0
  return (
    <div class={css.tile} data-selected={isSelected || undefined} data-key="media_sheet_tile">
      <button type="button" class={css.picture} aria-label="预览" onClick={() => logic.preview(item)}>
        <svg class={css.placeholder} viewBox="0 0 28 28" aria-hidden="true">
          <path d={item.assetType === 'video' ? videoCamera : photo} />
        </svg>
        <SourceImage source={item.thumbnailProvider} class={css.thumbnail} fit="cover" fadeInMs={120} />
        {item.isGif && <span class={css.badge}>GIF</span>}
        {item.assetType === 'video' && (
          <span class={css.badge}>
            <svg width="13" height="13" viewBox="0 0 28 28" aria-hidden="true">
              <path d={videoCamera} />
            </svg>
            {formatDuration(item.durationMs)}
          </span>
        )}
      </button>
      <button
        type="button"
        class={css.selection}
        role="checkbox"
        aria-checked={isSelected}
        aria-label="选择"
        data-key="media_sheet_select"
        onClick={() => logic.toggle(item)}
      >
        <span class={css.circle}>
          {isSelected && <span class={css.mark}>{logic.selected.length > 1 ? place : <Check />}</span>}
        </span>
      </button>
    </div>
  )
}

const photo = 'M4 5h20v18H4zM4 19l6-6 5 5 3-3 6 6M18.5 11.5a1.5 1.5 0 1 0 0-.1'
const videoCamera = 'M4 8h13v12H4zM17 12l7-4v12l-7-4'

const Check = () => (
  <svg width="14" height="14" viewBox="0 0 14 14" aria-hidden="true">
    <path d="m3 7.4 2.8 2.8L11 4.6" />
  </svg>
)

function formatDuration(durationMs = 0): string {
  // Parts of a second are dropped and a negative length counts as 0. 3,725,900 ms are 3725 s,
  // which reads `1:02:05`; 65,000 ms read `01:05`, as the hours appear only from one hour on.
  const seconds = Math.max(0, Math.trunc(durationMs / 1000))
  const two = (value: number) => String(value).padStart(2, '0')
  const [h, m, s] = [Math.trunc(seconds / 3600), Math.trunc(seconds / 60) % 60, seconds % 60]
  return h > 0 ? `${h}:${two(m)}:${two(s)}` : `${two(m)}:${two(s)}`
}
