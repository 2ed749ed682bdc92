import { useLayoutEffect } from 'preact/hooks'
import type { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { WithdrawAccountForm } from '../../../logic/wallet/withdraw_account_form'
import type { WithdrawLogic } from '../../../logic/wallet/withdraw_logic'
import { WithdrawAccountType, withdrawAccountLabels } from '../../../model/wallet/withdraw_models'
import { LineIcon } from '../../common/icons/line_icon'
import { SelectionMark } from '../selection_mark'
import css from './withdraw_account_sheet.module.css'
import { WithdrawIdentityPhotos } from './withdraw_identity_photos'
import { WithdrawWechatRow } from './withdraw_wechat_row'

/** Adds an account. Settles when the sheet is gone. */
export async function showWithdrawAccountSheet(logic: WithdrawLogic, page: Route): Promise<void> {
  const form = new WithdrawAccountForm(logic)
  await XDialog.showBottomSheet({
    page,
    enableDrag: false,
    builder: (route) => <WithdrawAccountSheet form={form} route={route} page={page} />,
  })
  form.close()
}

interface Props {
  readonly form: WithdrawAccountForm
  readonly route: Route
  readonly page: Route
}

function WithdrawAccountSheet({ form, route, page }: Props) {
  const { isLocked } = form
  const isSubmitting = form.submitting.isRunning
  useLayoutEffect(() => route.interceptBack(() => form.isLocked), [form, route])
  const submit = async () => {
    if (await form.submit()) route.close()
  }
  return (
    <XBottomDialogSheet
      surfaceKey="withdraw_account_sheet"
      showDragHandle={false}
      scrollableBody
      headerPadding={{}}
      header={
        <div class={css.header}>
          <h2 data-key="withdraw_account_sheet_title">提现账户</h2>
          <button
            type="button"
            class={css.close}
            aria-label="关闭"
            disabled={isLocked}
            data-key="withdraw_account_sheet_close"
            onClick={() => route.close()}
          >
            <LineIcon path="m6.5 6.5 11 11m0-11-11 11" size={20} />
          </button>
        </div>
      }
    >
      <div class={css.body} inert={isLocked}>
        <AccountFields form={form} />
        {form.needsIdentity ? (
          <WithdrawIdentityPhotos form={form} page={page} />
        ) : (
          <p class={css.note}>当前账号已存在签约记录，本次新增提现账户无需再次上传身份证照片。</p>
        )}
      </div>
      <div class={css.submit} inert={isLocked}>
        <XButton
          variant="primaryGradient"
          width="100%"
          text={isSubmitting ? '提交中...' : '确定添加，并完成实名认证'}
          loading={isSubmitting}
          loadingIndicator={<Spinner dataKey="withdraw_account_sheet_submit_loading" />}
          dataKey="withdraw_account_sheet_submit"
          onPressed={() => void submit()}
        />
      </div>
    </XBottomDialogSheet>
  )
}

function AccountFields({ form }: Pick<Props, 'form'>) {
  const { accountType, needsIdentity } = form
  return (
    <>
      <div class={css.row}>
        账户类型：
        <Radios class={css.types} aria-label="账户类型">
          {form.accountTypes.map((type) => (
            <Radio
              key={type}
              class={css.type}
              isSelected={type === accountType}
              data-key={`withdraw_account_type_${WithdrawAccountType[type].toLowerCase()}`}
              onClick={() => form.chooseType(type)}
            >
              <SelectionMark isSelected={type === accountType} />
              {withdrawAccountLabels[type]}
            </Radio>
          ))}
        </Radios>
      </div>
      {accountType === 'wechat' ? (
        <WithdrawWechatRow form={form} />
      ) : (
        <Field
          label={accountType === 'bank' ? '银行卡号' : '支付宝账号'}
          hint={accountType === 'bank' ? '请输入银行卡号' : '请输入支付宝账号'}
          name="no"
          controller={form.accountNo}
        />
      )}
      {accountType === 'bank' && (
        <Field label="开户银行" hint="请输入开户银行名称" name="bank_name" controller={form.bankName} />
      )}
      <Field label="姓名" hint="请输入账户实名认证姓名" name="real_name" controller={form.realName} />
      <Field
        label="手机号"
        hint="请输入账号绑定或预留手机号"
        name="mobile"
        controller={form.mobile}
        inputMode="tel"
      />
      <Field
        label="身份证号"
        hint={needsIdentity ? '请输入身份证号' : '已有签约记录可不填'}
        name="id_card"
        controller={form.idCard}
      />
    </>
  )
}

interface FieldProps {
  readonly label: string
  readonly hint: string
  readonly name: string
  readonly controller: TextController
  readonly inputMode?: 'tel'
}

const Field = ({ label, hint, name, controller, inputMode }: FieldProps) => (
  <div class={css.row}>
    {label}：
    <XTextField
      controller={controller}
      class={css.field}
      label={label}
      placeholder={hint}
      inputMode={inputMode}
      enterKeyHint="next"
      dataKey={`withdraw_account_${name}_input`}
    />
  </div>
)
