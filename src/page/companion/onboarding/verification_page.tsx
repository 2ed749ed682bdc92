/*
 * Leads the applicant through identity verification: it shows the current status, asks for name
 * and ID number while those are needed, and starts the check from the footer. The verification
 * logic supplies the status, the button's label and whether it can be pressed, and it owns the
 * text controllers. Once the check has passed, the page returns to the steps by itself.
 */
import { useEffect } from 'preact/hooks'
import type { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XTextField, type XTextFieldProps } from '../../../lib_base/widgets/text_field/x_text_field'
import type { OnboardingVerification } from '../../../logic/companion/onboarding/onboarding_verification'
import { defineOnboardingPage, returnToStepsPage } from './define_onboarding_page'
import { CompanionOnboardingInfoCard } from './onboarding_pieces'
import { CompanionOnboardingRouteScaffold, OnboardingBody } from './onboarding_scaffold'
import css from './verification_page.module.css'

export const companionOnboardingRealPersonAuthPage = defineOnboardingPage(
  ({ logic: { verification }, route }) => {
    // Leaving waits until the page is on top and no start is running any more, even if the check
    // has passed before. An applicant who had already passed is sent back as soon as the loaded
    // status says so.
    const isDone =
      route.isOnTop && verification.realPersonAuthPassed && !verification.isStartingRealPersonAuth
    useEffect(() => void verification.loadRealPersonAuthStatus(), [])
    useEffect(() => {
      if (isDone) returnToStepsPage(route)
    }, [isDone])
    return (
      <CompanionOnboardingRouteScaffold title="实名认证">
        <CompanionOnboardingRealPersonAuthView verification={verification} route={route} />
      </CompanionOnboardingRouteScaffold>
    )
  },
)

interface ViewProps {
  readonly verification: OnboardingVerification
  readonly route: Route
}

const CompanionOnboardingRealPersonAuthView = ({ verification, route }: ViewProps) => (
  <OnboardingBody
    dataKey="companion_onboarding_real_person_auth_page"
    bottom={
      <XButton
        variant="primaryGradient"
        width="100%"
        text={verification.realPersonAuthPrimaryActionLabel}
        dataKey="companion_onboarding_real_person_auth_start_button"
        disabled={!verification.canStartRealPersonAuth}
        loading={verification.isStartingRealPersonAuth}
        onPressed={() => void verification.startRealPersonAuth(route)}
      />
    }
  >
    <div class={css.cards}>
      <CompanionOnboardingInfoCard>
        <h2 class={css.title}>实名认证</h2>
        <p>请先完成实名认证，平台会先核验基础实名信息，再继续金融级实人认证。</p>
      </CompanionOnboardingInfoCard>
      <CompanionOnboardingInfoCard>
        <h2>当前状态</h2>
        <p data-key="companion_onboarding_real_person_auth_status_text">
          {verification.realPersonAuthStatusMessage}
        </p>
      </CompanionOnboardingInfoCard>
      {verification.needCompleteRealNameAuth && <RealNameCard verification={verification} />}
    </div>
  </OnboardingBody>
)

/**
 * What is typed goes into controllers that belong to the verification logic, not to this card. It
 * has no button of its own; the one in the footer starts the check.
 */
const RealNameCard = ({ verification }: Pick<ViewProps, 'verification'>) => (
  <CompanionOnboardingInfoCard>
    <h2>基础实名认证</h2>
    <RealNameInputField
      label="真实姓名"
      placeholder="请输入真实姓名"
      controller={verification.realNameController}
      dataKey="companion_onboarding_real_name_input"
      enterKeyHint="next"
    />
    <RealNameInputField
      label="身份证号"
      placeholder="请输入身份证号"
      controller={verification.idCardNumberController}
      dataKey="companion_onboarding_real_id_card_input"
      enterKeyHint="done"
      filter={keepIdCardNumber}
    />
    <p class={css.warning}>※ 实名信息提交成功后，将无法更换，请谨慎填写</p>
  </CompanionOnboardingInfoCard>
)

/**
 * Takes these props with the types that XTextField gives them, so that they can be passed on
 * unchanged.
 */
interface RealNameInputFieldProps
  extends Pick<XTextFieldProps, 'placeholder' | 'dataKey' | 'enterKeyHint' | 'filter'> {
  readonly label: string
  readonly controller: TextController
}

/**
 * The label is drawn here as text and also reaches XTextField with the other props. The class
 * stands after the spread so that it can't be overridden from there.
 */
const RealNameInputField = (props: RealNameInputFieldProps) => (
  <div class={css.field}>
    {props.label}
    <XTextField {...props} class={css.input} />
  </div>
)

/** Up to 18 digits, of which the last may be an X. */
function keepIdCardNumber(text: string, before: string): string {
  // Cleans before it cuts, so separators in a pasted number don't use up the 18 places: "12 34-5x"
  // becomes "12345x".
  const kept = text.replace(/[^\dX]/gi, '').slice(0, 18)
  // An X may stand only at the end: "123X" is kept, while "12X4" is refused and the text from
  // before returned. Empty text matches too, so the field can be cleared, and so does a number
  // that is still being typed, as no least length is asked for.
  return /^\d*X?$/i.test(kept) ? kept : before
}
