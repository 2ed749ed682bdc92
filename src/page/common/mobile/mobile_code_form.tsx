import type { ComponentChild } from 'preact'
import type { TextSource } from '../../../lib_base/controller/text_controller'
import { XTextField, type XTextFieldProps } from '../../../lib_base/widgets/text_field/x_text_field'
import css from './mobile_code_form.module.css'

interface MobileTextProps {
  readonly text: string
  readonly dataKey?: string
  readonly onTap?: () => void
}

/** A number that can't be changed here, or that a tap opens for that. */
export const MobileText = ({ text, dataKey, onTap }: MobileTextProps) => (
  <button
    type="button"
    class={`${css.field} ${css.mobile}`}
    data-key={dataKey}
    disabled={!onTap}
    onClick={onTap}
  >
    {text}
  </button>
)

type MobileFieldProps = Pick<XTextFieldProps, 'controller' | 'dataKey' | 'filter' | 'fieldRef'>

export const MobileField = (props: MobileFieldProps) => (
  <XTextField
    {...props}
    class={`${css.field} ${css.mobile}`}
    inputMode="tel"
    enterKeyHint="next"
    autocomplete="tel-national"
    placeholder="请输入手机号"
    label="手机号"
  />
)

interface MobileCodeFormProps {
  /** A `MobileField` or a `MobileText`. */
  readonly mobile: ComponentChild
  readonly code: TextSource
  readonly codeKey: string
  readonly codeFilter?: XTextFieldProps['filter']
  readonly sendKey: string
  readonly sendLabel: ComponentChild
  readonly canSend: boolean
  /** The button that sends the code is pale, such as while no further code can be had. */
  readonly isSendQuiet: boolean
  readonly onSend: () => unknown
  /** The button that binds the number. */
  readonly confirm: ComponentChild
}

/** Binds a number by the code that is sent to it. */
export const MobileCodeForm = (props: MobileCodeFormProps) => (
  <div class={css.form}>
    {props.mobile}
    <div class={css.code}>
      <XTextField
        class={css.field}
        dataKey={props.codeKey}
        inputMode="numeric"
        enterKeyHint="done"
        autocomplete="one-time-code"
        placeholder="请输入验证码"
        label="验证码"
        controller={props.code}
        filter={props.codeFilter}
      />
      <button
        type="button"
        class={css.send}
        data-ink=""
        data-key={props.sendKey}
        data-quiet={props.isSendQuiet || undefined}
        disabled={!props.canSend}
        onClick={() => void props.onSend()}
      >
        {props.sendLabel}
      </button>
    </div>
    {props.confirm}
  </div>
)
