/*
 * Lets an applicant request an SMS code and confirm a mobile number with it. The inputs, the
 * countdown and the rules for what is allowed now all live in the `OnboardingMobile` passed in;
 * the sheet shows them and hands typing and taps back. The usual path is to request a code, enter
 * it and confirm, and a successful binding closes the sheet.
 */
import { useState } from 'preact/hooks'
import { textSource } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { digitsOf } from '../../../lib_base/util/characters'
import { DisplayFormatters } from '../../../lib_base/util/display_formatters'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { OnboardingMobile } from '../../../logic/companion/onboarding/onboarding_mobile'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { LineIcon } from '../../common/icons/line_icon'
import { MobileCodeForm, MobileField, MobileText } from '../../common/mobile/mobile_code_form'
import css from './bind_mobile_sheet.module.css'

interface Props {
  readonly mobile: OnboardingMobile
}

/** Lets the applicant bind a number by SMS. */
export const showCompanionOnboardingBindMobileSheet = (page: Route, mobile: OnboardingMobile) =>
  XDialog.showBottomSheet({ page, builder: () => <BindMobileSheet mobile={mobile} /> })

/**
 * Has two forms, fixed when it opens: a number that was bound by then is shown as text and can't
 * be edited, otherwise there is a field to type one.
 */
function BindMobileSheet({ mobile }: Props) {
  const route = useRoute()
  // The title stays as the sheet was opened, also when a number has been bound meanwhile.
  const [boundMobile] = useState(mobile.boundMobile)
  // Above zero it replaces the label, so 42 reads "42s 后重新获取" in the quiet style, and at zero the
  // label to get a code returns. Whether the button works is a separate question, answered by
  // `canSendBindCode`.
  const secondsLeft = mobile.bindCodeCountdownSeconds
  // Waits for the result and closes only on success; after a failure the sheet stays open for
  // another try.
  const confirm = async () => {
    if (await mobile.bindMobileWithSms()) route?.close()
  }
  return (
    <XBottomDialogSheet
      surfaceKey="companion_onboarding_bind_mobile_sheet"
      showDragHandle={false}
      headerPadding={{}}
      header={<BindMobileSheetHeader title={boundMobile ? '绑定手机' : '绑定手机号'} />}
    >
      <MobileCodeForm
        mobile={
          boundMobile ? (
            <MobileText text={maskMobile(boundMobile)} />
          ) : (
            <MobileField
              dataKey="companion_onboarding_bind_mobile_input"
              controller={textSource(
                () => mobile.bindMobileInput,
                (text) => mobile.updateBindMobileInput(text),
              )}
            />
          )
        }
        code={textSource(
          () => mobile.bindCodeInput,
          (text) => mobile.updateBindCodeInput(text),
        )}
        codeKey="companion_onboarding_bind_code_input"
        sendKey="companion_onboarding_send_code_button"
        sendLabel={
          secondsLeft > 0 ? (
            <span>
              <b>{secondsLeft}s</b> 后重新获取
            </span>
          ) : (
            '获取验证码'
          )
        }
        canSend={mobile.canSendBindCode}
        isSendQuiet={secondsLeft > 0}
        onSend={mobile.sendBindCode}
        confirm={
          <ProfileSetupPrimaryButton
            dataKey="companion_onboarding_confirm_bind_button"
            label="确定"
            enabled={mobile.canConfirmBind}
            onTap={() => void confirm()}
          />
        }
      />
    </XBottomDialogSheet>
  )
}

/**
 * Gets its title from the sheet, which has fixed it. The sheet has no drag handle, so the header
 * brings a close button, which closes without a result.
 */
function BindMobileSheetHeader({ title }: { readonly title: string }) {
  const route = useRoute()
  return (
    <div class={css.header}>
      <h2>{title}</h2>
      <button
        type="button"
        aria-label="关闭"
        data-key="companion_onboarding_bind_mobile_sheet_close_button"
        onClick={() => route?.close()}
      >
        <LineIcon path="m7 7 10 10M17 7 7 17" size={22} />
      </button>
    </div>
  )
}

/**
 * Masks only what has exactly 11 digits by `digitsOf`; a number with 8 is shown unchanged. The
 * formatter gets the text as it was, not the bare digits.
 */
const maskMobile = (mobile: string): string =>
  digitsOf(mobile).length === 11 ? DisplayFormatters.maskMobile(mobile) : mobile
