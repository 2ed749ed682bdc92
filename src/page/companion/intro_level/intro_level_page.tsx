/*
 * Lets a companion edit what introduces one of their skills: its level, a screenshot that proves
 * it, a description and a recording. The route's arguments are parsed into the controller, which
 * holds the edits; the view reads from it and hands taps back to it. Saving goes through the
 * controller's `saveLocal`, and `isSaving` then both marks the button's state and blocks the
 * fields.
 */
import type { Route } from '../../../lib_base/routers/route'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import {
  CompanionSkillIntroLevelLogic,
  LONGEST_DESCRIPTION,
} from '../../../logic/companion/companion_skill_intro_level_logic'
import { CompanionSkillIntroLevelArgs } from '../../../model/companion/companion_skill_route_args'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import { EditorTitle, SkillEditorPage } from '../pieces/skill_editor_page'
import { SkillLevelSelector } from '../pieces/skill_level_selector'
import { VoiceRecordCard } from '../pieces/voice_record_card'
import css from './intro_level_page.module.css'
import { showCompanionSkillLevelExampleDialog } from './level_example_dialog'
import { LevelScreenshotCard } from './level_screenshot_card'

/**
 * Access is checked before `create` runs, so a user who isn't acting as a companion never gets as
 * far as the parsing.
 */
export const companionSkillIntroLevelPage = defineCompanionPage({
  create: (route) => {
    // Arguments that can't be parsed give a falsy value, which `&&` passes on instead of a
    // controller. The page then shows `invalidArgs` and leaves.
    const args = CompanionSkillIntroLevelArgs.tryParse(route.args)
    return args && new CompanionSkillIntroLevelLogic(args, route)
  },
  view: IntroLevelPage,
  invalidArgs: '技能资料参数无效',
})

interface Props {
  readonly logic: CompanionSkillIntroLevelLogic
  readonly route: Route
}

/**
 * The route is handed on to the example dialog and the recording editor, so that they open for
 * this page. The upper limit of the description is enforced by the field, while the 30 characters
 * are only told to the user here. `selectSkillLevel` is passed without its object and has to keep
 * its own `this`.
 */
function IntroLevelPage({ logic, route }: Props) {
  return (
    <SkillEditorPage
      dataKey="companion_skill_intro_level"
      title="介绍和等级"
      saveLabel="完成"
      isSaving={logic.isSaving}
      onSave={() => void logic.saveLocal()}
    >
      {/* What would change while it is being saved would be lost. */}
      <div inert={logic.isSaving}>
        <EditorTitle>你的技能等级</EditorTitle>
        <SkillLevelSelector
          options={logic.args.skillLevelOptions}
          selectedId={logic.selectedSkillLevelId}
          onSelect={logic.selectSkillLevel}
        />
        <EditorTitle
          hint={
            <>
              上传能证明你相关技能的截图，保证截图清晰，图中禁止出现色情，暴力等违法内容。{' '}
              <button
                type="button"
                class={css.example}
                onClick={() => void showCompanionSkillLevelExampleDialog(route)}
              >
                点击查看范例图 &gt;
              </button>
            </>
          }
        >
          等级截图
        </EditorTitle>
        <LevelScreenshotCard logic={logic} />
        <EditorTitle hint={'关于技能简单生动的介绍，更容易通过审核以及获得用户的青睐\n请输入至少30个字'}>
          技能介绍
        </EditorTitle>
        <div class={`${pieces.card} ${css.description}`} data-key="companion_skill_intro_description_field">
          <XTextField
            controller={logic.descriptionController}
            class={css.field}
            lines="fill"
            placeholder="内容不少于30字"
            label="技能介绍"
            maxLength={LONGEST_DESCRIPTION}
            counterKey="companion_skill_intro_description_counter"
          />
        </div>
        <EditorTitle
          hint={<span class={css.warning}>提示：严禁色情、低俗及违规内容，违规将按平台规则处理</span>}
        >
          录音
        </EditorTitle>
        <VoiceRecordCard
          draft={logic.voice.draft}
          dataKey="companion_skill_intro_record_card"
          onTap={() => void logic.voice.edit(route)}
        />
      </div>
    </SkillEditorPage>
  )
}
