import { openPrivacyPolicy, openUserAgreement } from '../../../service/agreement/open_agreement'
import css from './agreement_links.module.css'

/** "I have read and agree to", with both agreements to open. */
export const AgreementLinks = () => (
  <span class={css.text}>
    我已阅读并同意
    <button type="button" class={css.link} data-key="auth_user_agreement" onClick={() => openUserAgreement()}>
      《用户协议》
    </button>
    和
    <button type="button" class={css.link} data-key="auth_privacy_policy" onClick={() => openPrivacyPolicy()}>
      《隐私政策》
    </button>
  </span>
)
