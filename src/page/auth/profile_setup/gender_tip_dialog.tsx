/*
 * Shows a modal notice over a given page, with a close button in its shell and a confirm button
 * below the message. `show` opens the dialog and its builder turns the closing of the route it
 * receives into one callback. Both buttons run that callback, so they end the notice in the same
 * way and the caller gets no answer to tell them apart.
 */
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogShell } from '../../../lib_base/widgets/dialog/x_dialog_shell'
import css from './gender_tip_dialog.module.css'

/** Says that the choice is for good. Only its two buttons close it. */
export class ProfileSetupGenderTipDialog {
  /**
   * The promise waits for `showCustom`, so a caller could await the end of the notice; the basic
   * info step discards it, as nothing there depends on it.
   */
  static async show(page: Route): Promise<void> {
    await XDialog.showCustom({
      page,
      barrierDismissible: false,
      barrierLabel: '温馨提示',
      // Closes the route given to the builder, not `page`, which is the one underneath.
      builder: (route) => <GenderTip onClose={() => route.close()} />,
    })
  }
}

const GenderTip = ({ onClose }: { onClose: () => void }) => (
  <XDialogShell
    class={css.card}
    surfaceKey="profile_setup_gender_tip_dialog"
    showCloseButton
    closeButtonKey="profile_setup_gender_tip_close_button"
    onClose={onClose}
  >
    <svg class={css.icon} viewBox="0 0 64 64" data-key="profile_setup_gender_tip_icon" aria-hidden="true">
      <circle cx="32" cy="32" r="32" fill="#fff4d6" />
      <path
        d="M32 13a14 14 0 0 0-8 25.5c1.6 1.2 2.5 2.6 2.5 4.5h11c0-1.9.9-3.3 2.5-4.5A14 14 0 0 0 32 13z"
        fill="#ffc53d"
      />
      <path d="M25 24a8 8 0 0 1 6-5" fill="none" stroke="#fff1c2" stroke-width="3" stroke-linecap="round" />
      <path d="M27.5 47h9M29 51.5h6" stroke="#8a93a0" stroke-width="3" stroke-linecap="round" />
    </svg>
    <h2 class={css.title} data-key="profile_setup_gender_tip_title">
      温馨提示
    </h2>
    <p class={css.message} data-key="profile_setup_gender_tip_message">
      注册完成后，性别不可修改！
    </p>
    <XButton
      variant="primaryGradient"
      text="我知道了"
      width="100%"
      height={48}
      dataKey="profile_setup_gender_tip_confirm_button"
      onPressed={onClose}
    />
  </XDialogShell>
)
