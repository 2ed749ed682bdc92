import { useState } from 'preact/hooks'
import { textSource } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { digitsOf } from '../../../lib_base/util/characters'
import { DisplayFormatters } from '../../../lib_base/util/display_formatters'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import type { OnboardingMobile } from '../../../logic/companion/onboarding/onboarding_mobile'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { LineIcon } from '../../common/icons/line_icon'
import css from './bind_mobile_sheet.module.css'

interface Props {
  readonly mobile: OnboardingMobile
}

/** Lets the applicant bind a number by SMS. */
export const showCompanionOnboardingBindMobileSheet = (page: Route, mobile: OnboardingMobile) =>
  XDialog.showBottomSheet({ page, builder: () => <BindMobileSheet mobile={mobile} /> })

function BindMobileSheet({ mobile }: Props) {
  const route = useRoute()
  // A number that is bound now shows on the page below.
  const [boundMobile] = useState(mobile.boundMobile)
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
      <div class={css.form}>
        {boundMobile ? (
          <p class={css.field}>{maskMobile(boundMobile)}</p>
        ) : (
          <XTextField
            class={css.field}
            dataKey="companion_onboarding_bind_mobile_input"
            inputMode="tel"
            enterKeyHint="next"
            autocomplete="tel-national"
            placeholder="请输入手机号"
            label="手机号"
            controller={textSource(
              () => mobile.bindMobileInput,
              (text) => mobile.updateBindMobileInput(text),
            )}
          />
        )}
        <div class={css.code}>
          <XTextField
            class={css.field}
            dataKey="companion_onboarding_bind_code_input"
            inputMode="numeric"
            enterKeyHint="done"
            autocomplete="one-time-code"
            placeholder="请输入验证码"
            label="验证码"
            controller={textSource(
              () => mobile.bindCodeInput,
              (text) => mobile.updateBindCodeInput(text),
            )}
          />
          <SendCodeButton mobile={mobile} />
        </div>
        <ProfileSetupPrimaryButton
          dataKey="companion_onboarding_confirm_bind_button"
          label="确定"
          enabled={mobile.canConfirmBind}
          onTap={() => void confirm()}
        />
      </div>
    </XBottomDialogSheet>
  )
}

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

const SendCodeButton = ({ mobile }: Props) => (
  <button
    type="button"
    class={css.send}
    data-ink=""
    data-key="companion_onboarding_send_code_button"
    data-waits={mobile.bindCodeCountdownSeconds > 0 || undefined}
    disabled={!mobile.canSendBindCode}
    onClick={() => void mobile.sendBindCode()}
  >
    {mobile.bindCodeCountdownSeconds > 0 ? (
      <span>
        <b>{mobile.bindCodeCountdownSeconds}s</b> 后重新获取
      </span>
    ) : (
      '获取验证码'
    )}
  </button>
)

const maskMobile = (mobile: string): string =>
  digitsOf(mobile).length === 11 ? DisplayFormatters.maskMobile(mobile) : mobile
