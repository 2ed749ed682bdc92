import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import type { DiamondWalletLogic } from '../../../logic/wallet/diamond_wallet_logic'
import { DiamondPayType } from '../../../model/wallet/diamond_order'
import type { DiamondPaymentMethodItem } from '../../../model/wallet/diamond_wallet_models'
import css from './diamond_wallet_bottom_bar.module.css'

interface Props {
  readonly logic: DiamondWalletLogic
}

/** How to pay, and paying. */
export const DiamondWalletBottomActionBar = ({ logic }: Props) => (
  <footer class={css.bar} data-key="diamond_wallet_bottom_action_bar">
    <Radios class={css.methods} aria-label="支付方式" data-key="diamond_wallet_payment_methods">
      {logic.pageResp?.paymentMethods.map((method) => (
        <PaymentMethod key={method.payType} logic={logic} method={method} />
      ))}
    </Radios>
    <p class={css.risk} data-key="diamond_wallet_risk_tips">
      {logic.riskTipText}
    </p>
    <XButton
      variant="primaryGradient"
      width="100%"
      dataKey="diamond_wallet_submit_button"
      disabled={!logic.canSubmit}
      disabledBackgroundColor="linear-gradient(90deg, #b9ddbe, #cde9ae, #b0e5d6)"
      disabledForegroundColor="#ffffff"
      onPressed={() => void logic.submitRecharge()}
    >
      <span data-key="diamond_wallet_submit_text">{logic.submitButtonText}</span>
    </XButton>
    <p class={css.agreement} data-key="diamond_wallet_agreement_row">
      请先阅读
      <button
        type="button"
        data-key="diamond_wallet_agreement_link"
        onClick={() => void logic.openAgreement()}
      >
        《充值服务协议》
      </button>
      ，虚拟产品不支持退款！
    </p>
  </footer>
)

function PaymentMethod({ logic, method }: Props & { readonly method: DiamondPaymentMethodItem }) {
  const { payType, displayName, icon } = method
  return (
    <Radio
      class={css.method}
      isSelected={payType === logic.selectedPayType}
      disabled={logic.selectedProduct?.payTypes.includes(payType) === false}
      data-key={`diamond_wallet_pay_type_${DiamondPayType[payType]}`}
      onClick={() => logic.selectPayType(payType)}
    >
      <PaymentIcon icon={icon.toLowerCase()} />
      {displayName}
      <span class={css.check} />
    </Radio>
  )
}

function PaymentIcon({ icon }: { readonly icon: string }) {
  if (icon === 'wechat' || icon === 'alipay') {
    return <LoadAssetImage url={`assets/wallet/${icon}_pay_icon.png`} width={20} height={20} />
  }
  return (
    <svg width="20" height="20" viewBox="0 0 20 20" aria-hidden="true">
      {icon === 'app_store' && (
        <>
          <circle cx="10" cy="10" r="10" />
          <path
            fill="#ffffff"
            d="M13.6 10.300c0-1.3 1-1.9 1.1-2a2.5 2.5 0 0 0-1.9-1c-.8-.1-1.6.5-2 .5s-1.1-.5-1.7-.5c-1.7 0-3.3 1.5-3.3 3.8 0 2.2 1.6 4.6 2.9 4.6.7 0 1-.5 1.9-.5s1.1.5 1.9.5c1 0 1.9-1.5 2.3-2.700a2.5 2.5 0 0 1-1.2-2.700zM12.3 6.400c.4-.5.6-1.1.6-1.8-.6 0-1.3.4-1.7.9-.4.4-.7 1-.6 1.7.6 0 1.3-.3 1.7-.8z"
          />
        </>
      )}
    </svg>
  )
}
