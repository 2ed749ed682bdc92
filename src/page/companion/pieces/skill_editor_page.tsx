import type { ComponentChildren } from 'preact'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { CompanionSkillSaveButton } from './companion_skill_save_button'
import pieces from './pieces.module.css'
import css from './skill_editor_page.module.css'

interface SkillEditorPageProps {
  /** "companion_skill_detail" gives "companion_skill_detail_page" and the keys of its parts. */
  readonly dataKey: string
  readonly title: string
  readonly saveLabel: string
  readonly saveWidth?: number
  readonly isSaving?: boolean
  readonly onSave: () => void
  readonly children: ComponentChildren
}

/** A page on which a skill, or a part of it, is edited. The button in its bar ends that. */
export const SkillEditorPage = ({ dataKey, title, ...props }: SkillEditorPageProps) => (
  <main class={pieces.page} data-key={`${dataKey}_page`}>
    <CommonAppBar
      title={<span data-key={`${dataKey}_title`}>{title}</span>}
      actions={
        <CompanionSkillSaveButton
          label={props.saveLabel}
          width={props.saveWidth}
          isBusy={props.isSaving}
          dataKey={`${dataKey}_save_button`}
          busyKey={`${dataKey}_save_loading`}
          onTap={props.onSave}
        />
      }
    />
    <div class={`${pieces.body} ${css.scroll}`} data-key={`${dataKey}_scroll_view`}>
      {props.children}
    </div>
  </main>
)

interface EditorTitleProps {
  readonly children: ComponentChildren
  /** What the user should know before. */
  readonly hint?: ComponentChildren
}

export const EditorTitle = ({ children, hint }: EditorTitleProps) => (
  <>
    <h2 class={css.title}>{children}</h2>
    {hint && <p class={css.hint}>{hint}</p>}
  </>
)
