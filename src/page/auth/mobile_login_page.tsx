import type { RefObject } from 'preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { definePage } from '../../lib_base/routers/page_entry'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { MobileLoginLogic } from '../../logic/auth/mobile_login_logic'
import { openFirstPageAfterLogin } from '../../manager/user/open_first_page'
import { CommonAppBar } from '../common/common_app_bar'
import css from './mobile_login_page.module.css'

export const mobileLoginPage = definePage({
  create: () => new MobileLoginLogic(),
  view: MobileLoginPage,
})

function MobileLoginPage({ logic }: { logic: MobileLoginLogic }) {
  useEffect(() => {
    logic.onLoginSuccess = openFirstPageAfterLogin
    return () => {
      logic.onLoginSuccess = undefined
    }
  }, [logic])
  const canPress = logic.showCodeInput ? logic.canSubmit : logic.canSendCode
  return (
    <main class={css.page} data-key="mobile_login_page">
      <div class={css.bar}>
        <CommonAppBar appBarKey="mobile_login_app_bar" backButtonKey="mobile_login_back_button" />
      </div>
      <div class={css.content}>
        {logic.showCodeInput ? <CodeStage logic={logic} /> : <MobileStage logic={logic} />}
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

const StageTitle = ({ icon, text, iconKey }: { icon: string; text: string; iconKey?: string }) => (
  <header class={css.header}>
    <h1 class={css.title}>
      <LoadImage url={`assets/auth/${icon}.svg`} width={20} height={20} dataKey={iconKey} />
      {text}
    </h1>
    <p class={css.note}>未注册的手机号验证后将自动创建账号</p>
  </header>
)

interface DigitsFieldProps {
  readonly class?: string
  readonly dataKey: string
  readonly autocomplete: 'tel-national' | 'one-time-code'
  readonly placeholder?: string
  readonly label: string
  readonly value: string
  /** Gives the text that the field shows from now on. */
  readonly update: (text: string) => string
  readonly onDone: () => void
  readonly field?: RefObject<HTMLInputElement | null>
}

/** A field that takes digits, however they are typed, pasted or filled in. */
function DigitsField({ update, onDone, field, dataKey, label, ...rest }: DigitsFieldProps) {
  return (
    <input
      {...rest}
      ref={field}
      data-key={dataKey}
      aria-label={label}
      type="tel"
      inputMode="numeric"
      enterKeyHint="done"
      onInput={({ currentTarget }) => {
        const text = update(currentTarget.value)
        if (currentTarget.value !== text) currentTarget.value = text
      }}
      onKeyDown={(event) => event.key === 'Enter' && onDone()}
    />
  )
}

const MobileStage = ({ logic }: { logic: MobileLoginLogic }) => (
  <section class={css.stage}>
    <StageTitle icon="phone_icon" text="手机号登录" />
    <DigitsField
      class={css.mobile}
      dataKey="mobile_login_mobile_input"
      autocomplete="tel-national"
      placeholder="请输入手机号"
      label="手机号"
      value={logic.mobile}
      update={(text) => logic.updateMobileLoginInput(text)}
      onDone={() => logic.handleMobileLoginPrimaryAction()}
    />
  </section>
)

function CodeStage({ logic }: { logic: MobileLoginLogic }) {
  const field = useRef<HTMLInputElement>(null)
  const focus = () => field.current?.focus({ preventScroll: true })
  useLayoutEffect(focus, [])
  const resend = async () => {
    await logic.sendMobileLoginCode()
    focus()
  }
  return (
    <section class={css.stage}>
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
        <DigitsField
          class={css.codeField}
          dataKey="mobile_login_code_input"
          autocomplete="one-time-code"
          label="验证码"
          value={logic.code}
          update={(text) => logic.updateMobileLoginCodeInput(text)}
          onDone={() => logic.handleMobileLoginPrimaryAction()}
          field={field}
        />
      </div>
      <button
        type="button"
        class={css.resend}
        data-key="mobile_login_resend"
        disabled={!logic.canResendCode}
        onMouseDown={keepKeyboard}
        onClick={resend}
      >
        {logic.resendHintText}
      </button>
    </section>
  )
}
