/*
 * Shows the slot for the screenshot in one of two forms, depending on whether the controller has a
 * picture. Empty, the whole card is a button that picks one; filled, it holds one button for the
 * preview and another to remove the picture. The card keeps no state, so picking and removing show
 * up through the controller.
 */
import type { CompanionSkillIntroLevelLogic } from '../../../logic/companion/companion_skill_intro_level_logic'
import { openCommonImagePreview } from '../../../service/media/preview/open_common_image_preview'
import { cameraPath, closePath, LineIcon } from '../../common/icons/line_icon'
import { EditablePicture, previewOf } from '../../common/photos/editable_picture'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import pieces from '../pieces/pieces.module.css'
import css from './level_screenshot_card.module.css'

/**
 * Goes to the thumbnail's wrapper and to the previewed picture alike; the two have to match to be
 * tied together.
 */
const heroTag = 'companion_skill_intro_level_screenshot'

/** What proves a level: one picture, which can be looked at and removed. */
export function LevelScreenshotCard({ logic }: { readonly logic: CompanionSkillIntroLevelLogic }) {
  // Held in a constant so that the check below still counts inside the click handler, which then
  // previews the very picture that was drawn.
  const { levelScreenshot: screenshot } = logic
  if (!screenshot) {
    return (
      <button
        type="button"
        class={`${pieces.card} ${css.card}`}
        data-ink=""
        data-key="companion_skill_level_screenshot_upload_card"
        onClick={() => void logic.pickLevelScreenshot()}
      >
        <span class={`${css.frame} ${css.empty}`}>
          <LineIcon path={cameraPath} size={32} />
          上传图片
        </span>
      </button>
    )
  }
  // A plain `div` this time, because buttons can't be nested. Another picture can be picked here
  // only after this one is removed.
  return (
    <div class={`${pieces.card} ${css.card}`} data-key="companion_skill_level_screenshot_upload_card">
      <div class={css.tile}>
        <CommonPreviewSourceHero heroTag={heroTag}>
          <button
            type="button"
            class={css.frame}
            aria-label="预览等级截图"
            data-key="companion_skill_level_screenshot_preview_0"
            onClick={() =>
              void openCommonImagePreview([previewOf(screenshot, { heroTag, heroBorderRadius: 8 })])
            }
          >
            <span class={css.picture} data-key="companion_skill_level_screenshot_thumbnail_0">
              <EditablePicture picture={screenshot} placeholderStyle="neutral" label="等级截图" />
            </span>
          </button>
        </CommonPreviewSourceHero>
        <button
          type="button"
          class={css.remove}
          aria-label="删除等级截图"
          data-key="companion_skill_level_screenshot_remove_0"
          onClick={logic.removeLevelScreenshot}
        >
          <LineIcon path={closePath} size={14} />
        </button>
      </div>
      <p class={css.caption}>第1张截图</p>
    </div>
  )
}
