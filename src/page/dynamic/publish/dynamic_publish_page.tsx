import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { DynamicPublishLogic, maxContentLength } from '../../../logic/dynamic/publish/dynamic_publish_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { forwardPath, gamePadPath, LineIcon } from '../../common/icons/line_icon'
import { DynamicPublishGlyph } from '../dynamic_publish_glyph'
import { DynamicPublishMediaPickerSection } from './dynamic_publish_media_picker_section'
import css from './dynamic_publish_page.module.css'
import { showDynamicSkillSelectionSheet } from './dynamic_skill_selection_sheet'

export const dynamicPublishPage = definePage({
  create: (route) => new DynamicPublishLogic(route),
  view: DynamicPublishPage,
})

interface Props {
  readonly logic: DynamicPublishLogic
  readonly route: Route
}

function DynamicPublishPage({ logic, route }: Props) {
  return (
    <main class={css.page} data-key="dynamic_publish_page">
      <CommonAppBar
        appBarKey="dynamic_publish_app_bar"
        title={<span data-key="dynamic_publish_title">发动态</span>}
        backgroundColor="transparent"
        actions={<PublishActionButton logic={logic} />}
      />
      <div class={css.body} inert={logic.isPublishing}>
        <div class={css.editor} data-key="dynamic_publish_editor">
          <XTextField
            controller={logic.contentController}
            lines="fill"
            label="动态内容"
            placeholder="分享你的精彩动态吧..."
            maxLength={maxContentLength}
            counterKey="dynamic_publish_counter"
            dataKey="dynamic_publish_text_input"
          />
        </div>
        <DynamicPublishMediaPickerSection media={logic.media} route={route} />
        {logic.isCompanionPublisher && <SkillTile logic={logic} route={route} />}
      </div>
    </main>
  )
}

const PublishActionButton = ({ logic }: Pick<Props, 'logic'>) => (
  <XButton
    variant="primaryGradient"
    class={css.publish}
    text="发布"
    icon={
      <span class={css.badge} data-key="dynamic_publish_submit_button_icon_bg">
        <DynamicPublishGlyph dataKey="dynamic_publish_submit_button_icon" />
      </span>
    }
    iconSpacing={5}
    loading={logic.isPublishing}
    loadingIndicator={<Spinner size={16} />}
    dataKey="dynamic_publish_submit_button"
    onPressed={() => void logic.publish()}
  />
)

function SkillTile({ logic, route }: Props) {
  const { skills } = logic
  const openSheet = async () => {
    await skills.ensureLoaded()
    // Meanwhile another tap may have opened a sheet, or sent the post.
    if (route.isOnTop && !logic.isPublishing) await showDynamicSkillSelectionSheet(skills, route)
  }
  return (
    <button
      type="button"
      class={css.skill}
      data-selected={skills.selected !== undefined}
      data-ink=""
      data-key="dynamic_publish_skill_tile"
      onClick={() => void openSheet()}
    >
      <LineIcon path={gamePadPath} size={22} />
      <span data-key="dynamic_publish_skill_text">{skills.selectedSkillDisplayText}</span>
      {skills.loading.isRunning ? <Spinner size={16} /> : <LineIcon path={forwardPath} size={18} />}
    </button>
  )
}
