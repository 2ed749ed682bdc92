/*
 * Explains, with a sentence and a sample picture, which screenshot proves a level. The shared help
 * dialog supplies the frame and gets the title, icon and content from here; its promise goes
 * straight back to the caller.
 */
import type { Route } from '../../../lib_base/routers/route'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { showSkillHelpDialog } from '../pieces/skill_help_dialog'
import css from './level_example_dialog.module.css'

/**
 * The second part is a stroke only 0.1 long, meant to show as a dot.
 */
const tagPath = 'M4.5 4.5h7l8 8-7 7-8-8zM8.5 8.5v.1'

/** Shows what a good proof of a level looks like. */
export const showCompanionSkillLevelExampleDialog = (page?: Route): Promise<boolean | undefined> =>
  showSkillHelpDialog({
    title: '等级范例图',
    iconPath: tagPath,
    content: <Example />,
    dataKey: 'companion_skill_level_example',
    page,
  })

/**
 * The picture covers its frame from the top, so what doesn't fit is cut off below.
 */
const Example = () => (
  <>
    <p class={css.description} data-key="companion_skill_level_example_description">
      请上传能直观体现你技能水平的真实截图，建议完整展示关键等级、段位或能力信息，避免遮挡、拼接和过度美化。
    </p>
    <div class={css.frame} data-key="companion_skill_level_example_image_frame">
      <LoadAssetImage
        url="assets/companion/skill_intro/level_screenshot_example.webp"
        width="100%"
        height="100%"
        fit="cover"
        alignment="top"
        dataKey="companion_skill_level_example_image"
      />
    </div>
  </>
)
