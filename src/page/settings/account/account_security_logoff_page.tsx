/*
 * Shows what deleting the account entails and lets the user apply for it or cancel. The caller
 * passes in the result of a check made beforehand, and that result decides which of the two
 * buttons does what. The page is pushed with an inline definition and not by a registered name,
 * because it needs that check and the caller's users and gateway. While the request is under way,
 * both the back interception and the buttons hold the user on the page.
 */
import { appNavigator } from '../../../lib_base/routers/navigator'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { AccountLogoffLogic } from '../../../logic/settings/account_logoff_logic'
import type { AccountSecurityPageLogic } from '../../../logic/settings/account_security_page_logic'
import type { LogoffCheckResp } from '../../../model/settings/logoff_check_resp'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import css from './account_security_logoff_page.module.css'

/**
 * Each line also serves as its own key when rendered, so no two lines may be equal.
 */
const scope = [
  '账号注销成功后，所有相关内容均无法恢复，删除范围如下：',
  '1. 个人资料：昵称、身份信息、个人简介、相册等',
  '2. 账户全部资产：若为陪玩账号，包含待结算、已结算收入及账户全部余额',
  '3. 陪玩账号已申请开通的全部服务技能',
  '4. 陪玩账号绑定的提现收款账户信息',
  '5. 账号内所有综合评分数据',
]
/**
 * The 7 days are fixed text and don't come from the check, so a change of the period has to be
 * made here by hand.
 */
const coolingOff =
  '确认提交注销申请后，系统将在 7 天后正式完成账号注销；冷静期内若重新登录 APP，将自动视为放弃注销，撤销本次注销申请。'

/** Opens the page that ends the account. Settles when the page is gone. */
export const openAccountLogoffPage = (
  check: LogoffCheckResp,
  { users, gateway }: AccountSecurityPageLogic,
): Promise<unknown> =>
  appNavigator.push({
    name: 'account_security_logoff',
    // Nothing is imported here. The definition is built on the spot so that it can close over the
    // arguments of this call.
    load: async () =>
      definePage({
        create(route) {
          // Built anew for each opening, from the given check and the caller's own users and
          // gateway. The back interception below reads isSubmitting through a function, so it sees
          // the value at the moment of the back action and not the one at creation.
          const logic = new AccountLogoffLogic(check, users, gateway)
          // A user who left while the request is on its way wouldn't learn that the account is about to end.
          route.interceptBack(() => logic.isSubmitting)
          return logic
        },
        view: AccountSecurityLogoffPage,
      }),
  })

function AccountSecurityLogoffPage({
  logic,
  route,
}: {
  readonly logic: AccountLogoffLogic
  readonly route: Route
}) {
  // With accessible true, the main button applies and the second one cancels. With false they
  // swap: the main button reads "取消申请" and goes back, while the second reads "继续申请注销" and stays
  // disabled. During submission the main label changes to "继续申请注销中" and cancelling is disabled, in
  // line with the back interception. The tips are shown in either case, if there are some.
  const { accessible, tips } = logic.check
  return (
    <main class={css.page} data-key="account_security_logoff_page">
      <CommonAppBar title="注销账号" />
      <section class={css.notice}>
        <h2>账号注销须知，你确认要注销账号吗？</h2>
        {scope.map((line) => (
          <p key={line}>{line}</p>
        ))}
        <h3>注销冷静期规则</h3>
        <p>{coolingOff}</p>
        {tips.length > 0 && (
          <>
            <h3>当前账号处理提示：</h3>
            {tips.map((tip) => (
              <p key={tip}>• {tip}</p>
            ))}
          </>
        )}
      </section>
      <footer class={css.actions}>
        <XButton
          variant="primaryGradient"
          width="100%"
          height={56}
          dataKey="account_security_logoff_primary_button"
          text={accessible ? (logic.isSubmitting ? '继续申请注销中' : '继续申请注销') : '取消申请'}
          disabled={accessible && !logic.canContinue}
          onPressed={() => (accessible ? void logic.apply() : route.back())}
        />
        <XButton
          variant="dialogSecondary"
          width="100%"
          height={56}
          dataKey="account_security_logoff_secondary_button"
          text={accessible ? '取消申请' : '继续申请注销'}
          disabled={!accessible || logic.isSubmitting}
          onPressed={() => route.back()}
        />
      </footer>
    </main>
  )
}
