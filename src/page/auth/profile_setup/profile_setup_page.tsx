/*
 * Runs the whole profile setup as one page whose content changes with the step. The page entry
 * creates the logic, and the view uses `currentStep` to look up the component, button label and
 * submit call for that step. Each step receives the same logic and route, so choices kept in the
 * logic outlast the step that made them. The button only submits; the page moves on when the logic
 * changes `currentStep`.
 */
import { useEffect } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { ProfileSetupLogic } from '../../../logic/auth/profile_setup_logic'
import { CommonAppBar, CommonAppBarBackButton, closeIcon } from '../../common/bars/common_app_bar'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { ProfileSetupAvatarNicknameStep } from './avatar_nickname_step'
import { ProfileSetupBasicInfoStep } from './basic_info_step'
import { ProfileSetupInterestStep } from './interest_step'
import css from './profile_setup_page.module.css'

export interface StepProps {
  readonly logic: ProfileSetupLogic
  readonly route: Route
}

/**
 * Keyed by the values of `currentStep`, so a new step needs an entry here. The submit calls are
 * wrapped so that each method runs on the logic it belongs to.
 */
const stepViews = {
  basicInfo: {
    view: ProfileSetupBasicInfoStep,
    label: '下一步',
    submit: (logic: ProfileSetupLogic) => logic.submitBasicInfoStep(),
  },
  avatarNickname: {
    view: ProfileSetupAvatarNicknameStep,
    label: '下一步',
    submit: (logic: ProfileSetupLogic) => logic.submitAvatarNicknameStep(),
  },
  interests: {
    view: ProfileSetupInterestStep,
    label: '进入首页',
    submit: (logic: ProfileSetupLogic) => logic.submitInterestStep(),
  },
}

export const profileSetupPage = definePage({
  create: (route) => {
    // A step that is stored can't be taken back.
    route.own(route.interceptBack(() => true))
    return new ProfileSetupLogic()
  },
  view: ProfileSetupPage,
})

/**
 * While `isActionBusy` holds, the button is disabled and shows the busy text instead of the step's
 * label, which keeps a second tap from submitting again.
 */
function ProfileSetupPage({ logic, route }: StepProps) {
  const step = logic.currentStep
  // `view` is renamed with a capital letter because JSX takes a lower-case name for an HTML tag.
  const { view: Step, label, submit } = stepViews[step]
  // Runs after the first render and after each change of step, but not when other state, such as
  // the busy flag, redraws the page. If `onStepDisplayed` returns a function, it runs as cleanup
  // before the next step is reported and on unmount.
  useEffect(() => logic.onStepDisplayed(step), [step])
  return (
    <main class={css.page} data-key="profile_setup_page">
      {step === 'interests' ? <InterestAppBar logic={logic} /> : <EmptyAppBar />}
      <CrossFade of={step} class={css.steps}>
        <div class={css.step}>
          <Step logic={logic} route={route} />
        </div>
      </CrossFade>
      <div class={css.primary}>
        <ProfileSetupPrimaryButton
          dataKey="profile_setup_primary_button"
          label={logic.isActionBusy ? '提交中...' : label}
          enabled={!logic.isActionBusy}
          onTap={() => submit(logic)}
        />
      </div>
    </main>
  )
}

const EmptyAppBar = () => <CommonAppBar appBarKey="profile_setup_empty_app_bar" showBackButton={false} />

/**
 * Closing and skipping do the same thing: they call `finishProfileSetup` and go past
 * `submitInterestStep`. One button passes the method itself and the other calls it through a
 * function, so it must not depend on its receiver.
 */
const InterestAppBar = ({ logic }: { logic: ProfileSetupLogic }) => (
  <CommonAppBar
    appBarKey="profile_setup_interest_app_bar"
    leading={
      <CommonAppBarBackButton
        dataKey="profile_setup_close_button"
        label="关闭"
        icon={closeIcon}
        onTap={logic.finishProfileSetup}
      />
    }
    actions={
      <button
        type="button"
        class={css.skip}
        data-key="profile_setup_skip_button"
        onClick={() => logic.finishProfileSetup()}
      >
        跳过
      </button>
    }
  />
)
