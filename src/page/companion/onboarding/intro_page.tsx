/*
 * Introduces the application: it shows whom the platform looks for and asks for consent to the
 * code of conduct. The controller holds the state of the checkbox and decides whether the
 * applicant may go on. Once it agrees, the page with the steps takes the place of this one.
 */
import { openPageInstead } from '../../../lib_base/routers/open_page'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { CompanionOnboardingIntroLogic } from '../../../logic/companion/onboarding/companion_onboarding_intro_logic'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import css from './intro_page.module.css'
import { CompanionOnboardingInfoCard, CompanionOnboardingSelectCircle } from './onboarding_pieces'
import { CompanionOnboardingRouteScaffold, OnboardingBody } from './onboarding_scaffold'

interface Props {
  readonly logic: CompanionOnboardingIntroLogic
  readonly route: Route
}

/**
 * Defined with plain `definePage`, so it has a small controller of its own and doesn't take part
 * in the application that the later steps share.
 */
export const companionOnboardingIntroPage = definePage({
  create: () => new CompanionOnboardingIntroLogic(),
  view: (props) => (
    <CompanionOnboardingRouteScaffold title="成为陪玩师">
      <CompanionOnboardingIntroView {...props} />
    </CompanionOnboardingRouteScaffold>
  ),
})

/**
 * The line breaks belong to the text, and so would any indentation, which is why the lines start
 * at the margin.
 */
const wishes = `我们希望你：
风趣幽默、热爱聊天、热爱游戏、也热爱交友。
无论出于好奇或者找个职业，都希望你把陪玩师做好。
如果你是这样的人，快点击申请，开启你的陪玩师之旅吧！`

/** Whom the platform looks for, and what they agree to. */
function CompanionOnboardingIntroView({ logic, route }: Props) {
  // The button is enabled even before the box is ticked, so this check is what holds the applicant
  // back: a refusal leaves the page as it is. `undefined` means that the next page gets no
  // arguments.
  const apply = () => {
    if (logic.acceptIntroAgreement()) void openPageInstead('/companion/onboarding', undefined, route)
  }
  return (
    <OnboardingBody
      dataKey="companion_onboarding_intro_page"
      bottom={
        <>
          <IntroAgreementText logic={logic} />
          <ProfileSetupPrimaryButton
            dataKey="companion_onboarding_intro_primary_button"
            label="立即申请，成为陪玩师"
            enabled
            onTap={apply}
          />
        </>
      }
    >
      <div class={css.pictures}>
        <LoadImage url="assets/companion/onboarding/intro_cat.webp" width={232} height={232} />
        <LoadImage url="assets/companion/onboarding/intro_title.webp" width={240} height={56} />
      </div>
      <CompanionOnboardingInfoCard>
        <p class={css.wishes}>{wishes}</p>
      </CompanionOnboardingInfoCard>
    </OnboardingBody>
  )
}

/**
 * The checkbox and the link are separate buttons side by side, so opening the code of conduct
 * doesn't tick the box. A tap on the words next to the circle does, as they are part of the
 * checkbox.
 */
const IntroAgreementText = ({ logic }: Pick<Props, 'logic'>) => (
  <p class={css.agreement}>
    <button
      type="button"
      role="checkbox"
      aria-checked={logic.introAgreementChecked}
      data-key="companion_onboarding_intro_agreement"
      onClick={logic.toggleIntroAgreement}
    >
      <CompanionOnboardingSelectCircle selected={logic.introAgreementChecked} />
      我已阅读并同意
    </button>
    <button
      type="button"
      class={css.link}
      data-key="companion_onboarding_intro_code_of_conduct_link"
      onClick={() => void logic.openCompanionCodeOfConduct()}
    >
      《陪玩师行为守则》
    </button>
  </p>
)
