/*
 * Asks in a bottom sheet for consent to the login agreements and resolves to whether it was given.
 * The sheet belongs to the page passed in, and the awaited call ends when the sheet's own route
 * closes, carrying the button's true or the value for a dismissal.
 */
import type { Route } from '../../lib_base/routers/route'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { AgreementLinks } from '../common/agreement/agreement_links'
import { documentPath, LineIcon } from '../common/icons/line_icon'
import css from './auth_agreement_confirm_dialog.module.css'

export class AuthAgreementConfirmDialog {
  /** True only after the confirm button. */
  static async show(page: Route): Promise<boolean> {
    const confirmed = await XDialog.showBottomSheet<boolean>({
      page,
      barrierLabel: '登录协议确认弹窗',
      dismissValue: false,
      // The route given here is the sheet's, not the page's. Closing it ends the sheet and hands
      // the value to the await above; closing the page's route instead would leave the login page.
      builder: (route) => (
        <XBottomDialogSheet
          surfaceKey="auth_agreement_confirm_sheet"
          header={
            <div class={css.header}>
              <XDialogGradientIcon icon={<LineIcon path={documentPath} size={14} />} />
              <h2>登录前请先阅读并同意协议</h2>
            </div>
          }
          bodyPadding={{ left: 24, top: 16, right: 24 }}
          actions={[
            {
              text: '同意并继续',
              variant: 'primaryGradient',
              dataKey: 'auth_agreement_confirm',
              onPressed: () => route.close(true),
            },
          ]}
        >
          <p class={css.terms}>
            <AgreementLinks />
          </p>
        </XBottomDialogSheet>
      ),
    })
    // Comparing with true turns every other outcome, undefined included, into a refusal, so that
    // consent is never assumed from a sheet that merely went away.
    return confirmed === true
  }
}
