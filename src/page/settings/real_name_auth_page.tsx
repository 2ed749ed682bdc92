/*
 * Takes the user through real-name verification in three stages: a form, then a success or a
 * failure screen. The logic holds the stage, the input and the outcome; submitting the form goes
 * to the logic, and a changed stage brings up another view with a fade. Both outcome screens share
 * one layout, whose button closes the page.
 */
import type { ComponentChild } from 'preact'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { CrossFade } from '../../lib_base/widgets/basic/cross_fade'
import { LoadImage } from '../../lib_base/widgets/basic/load_image'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XTextField, type XTextFieldProps } from '../../lib_base/widgets/text_field/x_text_field'
import { RealNameAuthLogic, type RealNameAuthStage } from '../../logic/settings/real_name_auth_logic'
import { AgreementLinks } from '../common/agreement/agreement_links'
import { CommonAppBar } from '../common/bars/common_app_bar'
import css from './real_name_auth_page.module.css'

interface Props {
  readonly logic: RealNameAuthLogic
  readonly route: Route
}

/**
 * The record type demands a view for every stage, so a new stage won't compile until it has one.
 * The arrow functions are needed: Form, Success and Failure are constants declared further down,
 * and naming them directly here would throw while the module loads.
 */
const views: Readonly<Record<RealNameAuthStage, (props: Props) => ComponentChild>> = {
  form: (props) => <Form {...props} />,
  success: (props) => <Success {...props} />,
  failure: (props) => <Failure {...props} />,
}

/**
 * The fade depends on the stage alone. Typing in the form renders the page again with the same
 * stage, so the form stays in place and keeps its focus.
 */
export const realNameAuthPage = definePage({
  create: () => new RealNameAuthLogic(),
  view: (props: Props) => (
    <main class={css.page} data-key="real_name_auth_page">
      <CommonAppBar title="实名认证" backButtonKey="real_name_auth_back_button" />
      <CrossFade of={props.logic.stage} class={css.stage}>
        {views[props.logic.stage](props)}
      </CrossFade>
    </main>
  ),
})

/**
 * The minimum age in this text is only told to the user; nothing in this view checks it.
 */
const notice =
  '根据法律法规要求，实名认证需确认您已年满 18 岁。认证过程中，您需要提供真实姓名和身份证号码。平台会对信息严格保密，未经您明示授权，不会用作其他目的。'

/**
 * The button has two separate conditions: canSubmit decides whether it is enabled, submitting
 * whether it shows as loading. The checkbox shows the logic's value and reports changes to it, so
 * the consent lives in the logic with the name and the number. Its handler is passed as a bare
 * function, which has to work without its object.
 */
const Form = ({ logic }: Props) => (
  <div class={css.column}>
    <Shield dataKey="real_name_auth_hero" />
    <p class={css.notice}>{notice}</p>
    <InputCard
      label="真实姓名"
      placeholder="请输入真实姓名"
      controller={logic.nameController}
      dataKey="real_name_auth_name_input"
      enterKeyHint="next"
    />
    <InputCard
      label="身份证号"
      placeholder="请输入你的身份账号"
      controller={logic.certNoController}
      dataKey="real_name_auth_id_card_input"
      enterKeyHint="done"
    />
    <p class={css.warning}>※ 实名信息提交成功后，将无法更换，请谨慎填写</p>
    <footer class={css.bottom}>
      <XButton
        variant="primaryGradient"
        width="100%"
        text="同意协议并认证"
        dataKey="real_name_auth_submit_button"
        disabled={!logic.canSubmit}
        loading={logic.submitting}
        onPressed={() => void logic.submit()}
      />
      <label class={css.agreement} data-key="real_name_auth_agreement_content">
        <input
          type="checkbox"
          data-key="real_name_auth_agreement_checkbox"
          checked={logic.agreementAccepted}
          onChange={logic.toggleAgreementAccepted}
        />
        <span>
          <AgreementLinks />。
        </span>
      </label>
    </footer>
  </div>
)

/**
 * The label is taken out of the props because it is used twice, as visible text on the card and as
 * the field's own label. label and class come after the spread, so they win over values of the
 * same name in the other props.
 */
const InputCard = ({ label, ...field }: XTextFieldProps) => (
  <div class={css.card}>
    {label}：
    <XTextField {...field} label={label} class={css.input} />
  </div>
)

/**
 * The identity block appears only if there is a status and it has masked identity data. With a
 * missing status the "?." gives undefined, and the title and text stand alone.
 */
const Success = ({ logic: { authStatus }, route }: Props) => (
  <Outcome name="success" title="已认证" text="实名认证已完成，账号信息已安全加密" route={route}>
    {authStatus?.hasMaskedIdentityInfo && (
      <dl class={css.info} data-key="real_name_auth_verified_info">
        <InfoRow label="真实姓名" value={authStatus.realName} />
        <InfoRow label="身份证号" value={authStatus.idCard} />
      </dl>
    )}
  </Outcome>
)

/**
 * An empty value drops the whole row, label included. With a name but an ID of '', the block shows
 * just the name.
 */
const InfoRow = ({ label, value }: { readonly label: string; readonly value: string }) =>
  value === '' ? null : (
    <div>
      <dt>{label}</dt>
      <dd>{value}</dd>
    </div>
  )

/**
 * The reason comes from the logic. The only button here closes the page, so another attempt starts
 * from opening it again with new logic.
 */
const Failure = ({ logic, route }: Props) => (
  <Outcome name="failure" title="实名认证失败" text={logic.failureMessage} route={route} />
)

interface OutcomeProps {
  /**
   * Goes into the data key, where 'failure' gives 'real_name_auth_failure_root', and into the
   * data-outcome attribute of the title.
   */
  readonly name: 'success' | 'failure'
  readonly title: string
  readonly text: string
  readonly route: Route
  /**
   * Stands between the text and the button; only the success screen passes something here.
   */
  readonly children?: ComponentChild
}

/**
 * The button closes the route itself and changes nothing in the logic.
 */
const Outcome = ({ name, title, text, route, children }: OutcomeProps) => (
  <div class={css.column} data-key={`real_name_auth_${name}_root`}>
    <Shield />
    <h2 class={css.title} data-outcome={name}>
      {title}
    </h2>
    <p class={css.outcome}>{text}</p>
    {children}
    <footer class={css.bottom}>
      <XButton variant="primaryGradient" width="100%" text="我知道了" onPressed={() => route.close()} />
    </footer>
  </div>
)

/**
 * The key is optional: the form names its shield, while the outcome screens leave it undefined, so
 * no attribute is rendered.
 */
const Shield = ({ dataKey }: { readonly dataKey?: string }) => (
  <div class={css.shield} data-key={dataKey}>
    <LoadImage url="assets/settings/real_name_auth_shield.webp" width={156} height={156} />
  </div>
)
