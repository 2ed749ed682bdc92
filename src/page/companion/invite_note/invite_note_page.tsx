/*
 * Lets a companion write the note that is sent to visitors, switch its automatic sending on or off
 * and see how its review stands. The controller holds both the text being edited and the loaded
 * configuration, and the body compares the two. The shared state view decides from the controller
 * whether the body or something like an error is shown, while the save button sits outside it in
 * the app bar.
 */
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { CompanionInviteNoteLogic, NOTE_LENGTH } from '../../../logic/companion/companion_invite_note_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { PillSwitch } from '../../common/buttons/pill_switch'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import css from './invite_note_page.module.css'
import { InviteNoteSaveButton } from './invite_note_save_button'

interface Props {
  readonly logic: CompanionInviteNoteLogic
}

/**
 * Needs no arguments and so gives no `invalidArgs`; only the check for a companion can keep the
 * controller from being made.
 */
export const companionInviteNotePage = defineCompanionPage({
  create: () => new CompanionInviteNoteLogic(),
  view: ({ logic }) => (
    <main class={pieces.page} data-key="companion_invite_note_page">
      <CommonAppBar
        appBarKey="companion_invite_note_app_bar"
        backButtonKey="companion_invite_note_back_button"
        title={<span data-key="companion_invite_note_title">邀约小纸条</span>}
        actions={<InviteNoteSaveButton isSaving={logic.isSaving} onTap={logic.save} />}
      />
      <div class={pieces.body}>
        {getPageStateView(
          logic,
          () => (
            <InviteNoteBody logic={logic} />
          ),
          {
            errorActionLabel: '重新加载',
            // Loads the configuration again in the same controller, without opening the page anew.
            errorOnPressed: () => void logic.loadConfig(),
          },
        )}
      </div>
    </main>
  ),
})

/**
 * `isKept` holds while the text equals the loaded one: with "hi" loaded, typing "hi!" ends it and
 * deleting the "!" brings it back. The field's limit and the counter both use `NOTE_LENGTH`, so
 * they can't drift apart.
 */
const InviteNoteBody = ({ logic }: Props) => (
  <div class={css.scroll} data-key="companion_invite_note_scroll_view">
    <div class={`${pieces.card} ${css.editor}`} data-key="companion_invite_note_editor">
      <XTextField
        controller={logic.contentController}
        class={css.input}
        lines="fill"
        placeholder="请输入纸条内容"
        label="纸条内容"
        isKept={logic.contentController.text === logic.config.content}
        maxLength={NOTE_LENGTH}
        dataKey="companion_invite_note_input"
      />
      <span class={css.counter} data-key="companion_invite_note_counter">
        {logic.contentLength}/{NOTE_LENGTH}
      </span>
    </div>
    <section class={`${pieces.card} ${css.auto}`} data-key="companion_invite_note_switch_card">
      <h2>启用自动发送邀约纸条</h2>
      <PillSwitch
        value={logic.autoSendEnabled}
        onChanged={(isOn) => {
          // The switch's `value` is read from this same property, so the controller is the one
          // place that knows its position.
          logic.autoSendEnabled = isOn
        }}
        width={44}
        height={24}
        thumbSize={18}
        label="启用自动发送邀约纸条"
        dataKey="companion_invite_note_auto_switch"
      />
    </section>
    <ReviewStatus status={logic.config.reviewStatus} />
    <div class={css.description} data-key="companion_invite_note_description">
      <h2>邀约小纸条说明：</h2>
      <p>
        1、当用户浏览陪玩师空间时，系统会异步向用户发送邀约小纸条，不会影响空间页面加载；用户回复后可开启与陪玩师的聊天、预约或者下单；
      </p>
      <p>2、自动发送邀约小纸条开启后，系统将按每日频控自动推送。陪玩师可随时手动开启或关闭自动推送功能。</p>
    </div>
  </div>
)

/**
 * Shared by two statuses: a note that passed automatically still reads as being in review, and
 * only a manual pass turns it green.
 */
const inReview = ['审核中，审核通过后将按开关设置自动发送', '#f08a00'] as const
const refused = ['审核未通过，请修改后重新保存', '#e25b5b'] as const
/**
 * Keys have to be in upper case, as the lookup converts the status first.
 */
const reviewStatuses: Readonly<Record<string, readonly [text: string, color: string]>> = {
  PENDING: inReview,
  AUTO_PASSED: inReview,
  MANUAL_PASSED: ['审核通过，开启后用户浏览空间时自动发送', '#17a552'],
  AUTO_REJECTED: refused,
  MANUAL_REJECTED: refused,
}

/**
 * Shows the status of the loaded configuration, not of the text being typed. "pending" becomes
 * "PENDING" and gives the orange text; a status that isn't listed, such as "DRAFT", falls back to
 * the grey one for not submitted.
 */
function ReviewStatus({ status }: { readonly status: string }) {
  const [text, color] = reviewStatuses[status.toUpperCase()] ?? ['未提交审核', '#7d8691']
  return (
    <p class={css.review} style={{ color }} data-key="companion_invite_note_review_status">
      <i data-key="companion_invite_note_review_status_dot" />
      <span data-key="companion_invite_note_review_status_text">{text}</span>
    </p>
  )
}
