import type { Route } from '../../../lib_base/routers/route'
import { XAlertDialog } from '../../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { documentPath, LineIcon } from '../../common/icons/line_icon'
import css from './first_order_help_dialog.module.css'

const title = '首单优惠说明'

/** Tells a companion what a discount on first orders means. */
export const showCompanionSkillFirstOrderHelpDialog = (page?: Route): Promise<boolean | undefined> =>
  XDialog.showCustom<boolean>({
    page,
    barrierLabel: title,
    dismissValue: false,
    builder: (route) => (
      <XAlertDialog
        surfaceKey="companion_skill_first_order_help_dialog"
        width={335}
        title={title}
        headerIcon={<XDialogGradientIcon icon={<LineIcon path={documentPath} size={14} />} />}
        barrierDismissible
        showCloseButton
        onClose={() => route.close(false)}
        content={<Help />}
        actions={[
          {
            text: '我知道了',
            variant: 'dialogPrimary',
            dataKey: 'companion_skill_first_order_help_confirm',
            onPressed: () => route.close(true),
          },
        ]}
      />
    ),
  })

const Help = () => (
  <p class={css.help} data-key="companion_skill_first_order_help_body">
    1、用户下单你的<b>第一笔订单</b>，可享受你设置的<b>首单优惠</b>
    价格。如服务价格是100钻，首单优惠50钻，用户只需在支付50钻即可下单；{'\n\n'}
    2、该优惠仅限平台已有下单记录的用户使用，<b>不可与新人福利叠加</b>
    {'\n\n'}
    3、设置首单优惠价格后，若出现服务质量相关投诉且核实无误，将直接<b>取消首单优惠权限</b>
    ，请各位陪玩师规范服务{'\n\n'}
    4、首单优惠<b>价格≥ 50钻</b>，还有机会获得平台首页推荐
  </p>
)
