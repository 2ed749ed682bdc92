/*
 * Logs in by mobile number in two stages on one page: first the number, then the code sent to it.
 * The logic's showCodeInput decides the stage, and the main button and the keyboard's done key
 * both lead to the same action in either stage. The fields read their text from the logic and hand
 * each input back to it, so the logic is the one holder of number and code. When the login
 * succeeds the logic calls onLoginSuccess, which this page supplies while it is mounted.
 */
import { useEffect, useRef } from 'preact/hooks'
import { textSource } from '../../lib_base/controller/text_controller'
import { definePage } from '../../lib_base/routers/page_entry'
import { CrossFade } from '../../lib_base/widgets/basic/cross_fade'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XTextField } from '../../lib_base/widgets/text_field/x_text_field'
import { MobileLoginLogic } from '../../logic/auth/mobile_login_logic'
import { openFirstPageAfterLogin } from '../../manager/user/open_first_page'
import { CommonAppBar } from '../common/bars/common_app_bar'
import css from './mobile_login_page.module.css'

export const mobileLoginPage = definePage({
  create: () => new MobileLoginLogic(),
  view: MobileLoginPage,
})

function MobileLoginPage({ logic }: { logic: MobileLoginLogic }) {
  // The step to the next page is attached only while this page is mounted. Without the cleanup, a
  // login that ends after the user has gone back could still open a page through the old callback.
  // The dependency on logic moves the callback along if the page is given another instance.
  useEffect(() => {
    logic.onLoginSuccess = openFirstPageAfterLogin
    return () => {
      logic.onLoginSuccess = undefined
    }
  }, [logic])
  // One button serves both stages, so its condition has to switch with the stage: a finished
  // number allows sending, a finished code allows submitting.
  const canPress = logic.showCodeInput ? logic.canSubmit : logic.canSendCode
  return (
    <main class={css.page} data-key="mobile_login_page">
      <div class={css.bar}>
        <CommonAppBar appBarKey="mobile_login_app_bar" backButtonKey="mobile_login_back_button" />
      </div>
      <div class={css.content}>
        <CrossFade of={logic.showCodeInput ? 'code' : 'mobile'}>
          {logic.showCodeInput ? <CodeStage logic={logic} /> : <MobileStage logic={logic} />}
        </CrossFade>
        <div class={css.primary} onMouseDown={keepKeyboard}>
          <XButton
            variant="primaryGradient"
            text={logic.primaryButtonText}
            width="100%"
            dataKey="mobile_login_primary_button"
            disabled={!canPress}
            disabledBackgroundColor="#eef0f3"
            disabledForegroundColor="#a9aeb5"
            onPressed={() => logic.handleMobileLoginPrimaryAction()}
          />
        </div>
      </div>
    </main>
  )
}

/** The field keeps the focus when something beside it is pressed, so the keyboard stays where it is. */
const keepKeyboard = (event: MouseEvent) => event.preventDefault()

/**
 * The icon is a bare file name: "phone_icon" becomes "assets/auth/phone_icon.svg".
 */
const StageTitle = ({ icon, text, iconKey }: { icon: string; text: string; iconKey?: string }) => (
  <header class={css.header}>
    <h1 class={css.title}>
      <LoadImage url={`assets/auth/${icon}.svg`} width={20} height={20} dataKey={iconKey} />
      {text}
    </h1>
    <p class={css.note}>未注册的手机号验证后将自动创建账号</p>
  </header>
)

/**
 * The done key calls the action directly and does not look at canPress, so the logic can be asked
 * to act while the button is disabled.
 */
const MobileStage = ({ logic }: { logic: MobileLoginLogic }) => (
  <section>
    <StageTitle icon="phone_icon" text="手机号登录" />
    <XTextField
      class={css.mobile}
      dataKey="mobile_login_mobile_input"
      inputMode="numeric"
      enterKeyHint="done"
      autocomplete="tel-national"
      placeholder="请输入手机号"
      label="手机号"
      controller={textSource(
        () => logic.mobile,
        (text) => logic.updateMobileLoginInput(text),
      )}
      onSubmit={() => logic.handleMobileLoginPrimaryAction()}
    />
  </section>
)

/**
 * The four boxes only show the code, while a single field takes the input, so a pasted or
 * autofilled code arrives whole. After "12" the first two boxes are filled and the third carries
 * data-next; after four digits none does. The "|| undefined" removes the attribute, where false
 * would be written out as data-next="false" and still match a selector for its presence.
 */
function CodeStage({ logic }: { logic: MobileLoginLogic }) {
  const field = useRef<HTMLElement | null>(null)
  const resend = async () => {
    // Pressing resend or its being disabled may cost the field its focus, so focus returns once
    // the sending has ended; if the call throws, that step is not reached. The field may be gone
    // by then, hence the optional call, and preventScroll keeps the page from jumping to it.
    await logic.sendMobileLoginCode()
    field.current?.focus({ preventScroll: true })
  }
  return (
    <section>
      <StageTitle icon="verification_icon" text="验证码" iconKey="mobile_login_verification_icon" />
      <div class={css.code}>
        {[0, 1, 2, 3].map((index) => (
          <span
            key={index}
            class={css.box}
            data-key={`mobile_login_code_box_${index}`}
            data-next={index === logic.code.length || undefined}
          >
            {logic.code[index]}
          </span>
        ))}
        <XTextField
          class={css.codeField}
          dataKey="mobile_login_code_input"
          inputMode="numeric"
          enterKeyHint="done"
          autocomplete="one-time-code"
          label="验证码"
          autofocus
          controller={textSource(
            () => logic.code,
            (text) => logic.updateMobileLoginCodeInput(text),
          )}
          onSubmit={() => logic.handleMobileLoginPrimaryAction()}
          fieldRef={(element) => {
            field.current = element
          }}
        />
      </div>
      <button
        type="button"
        class={css.resend}
        data-key="mobile_login_resend"
        disabled={!logic.canResendCode}
        onMouseDown={keepKeyboard}
        onClick={() => resend()}
      >
        {logic.resendHintText}
      </button>
    </section>
  )
}
