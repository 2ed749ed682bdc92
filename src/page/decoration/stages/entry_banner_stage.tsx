/*
 * Shows an entry banner with the room's title on it. The scene's asset is played when it makes a
 * valid effect; otherwise the same title stands in a plain capsule.
 */
import { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { LiveRoomEntryBannerView } from '../../common/live_room/live_room_entry_banner_view'
import type { StageProps } from './decoration_mall_preview_section'
import css from './stages.module.css'

/**
 * Leaves the product aside, so the scene payload must already be that of the selected banner for
 * the stage to show it.
 */
export function EntryBannerStage({ preview }: StageProps) {
  const { roomTitle, stagePreviewAssetUrl, textColor } = preview.scenePayload
  // Takes the bare asset text. `isValid` then decides between player and capsule, and both carry
  // the title under the same key.
  const resource = LiveRoomEffectResource.fromJson(stagePreviewAssetUrl)
  return (
    <div class={css.entryBanner} data-key="decoration_stage_entry_banner">
      {resource.isValid ? (
        <div data-key="decoration_stage_entry_banner_asset">
          <LiveRoomEntryBannerView
            resource={resource}
            title={roomTitle}
            textColor={textColor}
            playerOptions={{ prepareTimeoutMs: 2000 }}
            preferredWidth={228}
            maxWidth="228px"
            titleKey="decoration_stage_entry_banner_title"
            marqueeKey="decoration_stage_entry_banner_marquee"
          />
        </div>
      ) : (
        <p class={css.capsule} data-key="decoration_stage_entry_banner_capsule">
          <span data-key="decoration_stage_entry_banner_title">{roomTitle}</span>
        </p>
      )}
    </div>
  )
}
