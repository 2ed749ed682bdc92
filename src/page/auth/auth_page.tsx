/*
 * Draws the login screen with its one-click, mobile and third-party ways in, and the agreement
 * checkbox between them. The components keep no state: they read AuthPageLogic and call back into
 * it on a tap. For the one-click button the logic answers two questions: whether its place is laid
 * out at all, and whether it is available; until it is, the place is inert and takes neither taps
 * nor focus. While the logic is busy, the mobile and platform buttons are disabled and the
 * checkbox ignores taps.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { AuthPageLogic } from '../../logic/auth/auth_page_logic'
import { AgreementLinks } from '../common/agreement/agreement_links'
import { AuthAgreementConfirmDialog } from './auth_agreement_confirm_dialog'
import css from './auth_page.module.css'

export const authPage = definePage({
  // The logic receives a function rather than the dialog, so it can ask for consent in the middle
  // of a login and await the answer without knowing about widgets or routes.
  create: (route) => new AuthPageLogic({ confirmAgreement: () => AuthAgreementConfirmDialog.show(route) }),
  view: AuthPage,
})

function AuthPage({ logic }: { logic: AuthPageLogic }) {
  return (
    <main class={css.page} data-key="auth_page">
      <LoadImage url="assets/auth/app_logo.svg" class={css.logo} width={120} height={120} circle />
      <LoginButtons logic={logic} />
      <AgreementRow logic={logic} />
      <p class={css.divider}>其他登录方式</p>
      <OtherPlatforms logic={logic} />
    </main>
  )
}

/** The place of the one-click button is kept, so that nothing moves when it comes. */
const LoginButtons = ({ logic }: { logic: AuthPageLogic }) => (
  <div class={css.buttons}>
    {logic.mayShowOneClickEntry && (
      <div class={css.oneClick} data-shown={logic.isOneClickAvailable} inert={!logic.isOneClickAvailable}>
        <XButton
          variant="primaryGradient"
          text="本机号码一键登录"
          width="100%"
          dataKey="auth_one_click_button"
          disabled={logic.isOneClickEntryDisabled}
          onPressed={() => logic.handleOneClickTap()}
        />
      </div>
    )}
    <XButton
      variant="primaryGradient"
      text="手机号验证码登录"
      width="100%"
      dataKey="auth_mobile_login_button"
      disabled={logic.isBusy}
      onPressed={() => logic.openMobileLoginPage()}
    />
  </div>
)

/**
 * The role and aria-checked make a plain button read as a checkbox to assistive technology. While
 * the logic is busy the tap is ignored but the button is not disabled, so it keeps its focus. The
 * links stand beside the button, not inside it, so opening an agreement does not also tick the
 * box.
 */
const AgreementRow = ({ logic }: { logic: AuthPageLogic }) => (
  <div class={css.agreement}>
    <button
      type="button"
      role="checkbox"
      class={css.check}
      data-key="auth_agreement_checkbox"
      aria-checked={logic.agreementAccepted}
      aria-label="同意用户协议和隐私政策"
      onClick={() => !logic.isBusy && logic.toggleAgreementAccepted()}
    >
      <svg viewBox="0 0 16 16" aria-hidden="true">
        <path d="M4.5 8.2l2.4 2.4 4.6-4.9" />
      </svg>
    </button>
    <AgreementLinks />
  </div>
)

/**
 * The name builds both the data key and the icon's path: 'qq' gives "auth_qq_button" and
 * "assets/auth/qq_login_icon.svg", so a new entry needs an icon named to match. The logic is a
 * parameter of tap because this list is made once, when the module loads, before a page has its
 * logic.
 */
const platforms = [
  { name: 'wechat', label: '微信登录', tap: (logic: AuthPageLogic) => logic.handleWechatTap() },
  { name: 'douyin', label: '抖音登录', tap: (logic: AuthPageLogic) => logic.handleDouyinTap() },
  { name: 'qq', label: 'QQ登录', tap: (logic: AuthPageLogic) => logic.handleQqTap() },
] as const

/**
 * One shared isBusy disables the whole row, so a second platform cannot be tapped while a login is
 * under way.
 */
const OtherPlatforms = ({ logic }: { logic: AuthPageLogic }) => (
  <div class={css.platforms}>
    {platforms.map(({ name, label, tap }) => (
      <button
        key={name}
        type="button"
        class={css.platform}
        data-key={`auth_${name}_button`}
        aria-label={label}
        disabled={logic.isBusy}
        onClick={() => tap(logic)}
      >
        <LoadImage url={`assets/auth/${name}_login_icon.svg`} width={44} height={44} />
      </button>
    ))}
  </div>
)
