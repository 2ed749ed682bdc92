/*
 * Fills the shared skill help dialog with the text about first-order discounts. Opening, buttons
 * and the boolean answer all come from `showSkillHelpDialog`.
 */
import type { Route } from '../../../lib_base/routers/route'
import { documentPath } from '../../common/icons/line_icon'
import { showSkillHelpDialog } from '../pieces/skill_help_dialog'
import css from './first_order_help_dialog.module.css'

/** Tells a companion what a discount on first orders means. */
export const showCompanionSkillFirstOrderHelpDialog = (page?: Route): Promise<boolean | undefined> =>
  showSkillHelpDialog({
    title: '首单优惠说明',
    iconPath: documentPath,
    content: <Help />,
    dataKey: 'companion_skill_first_order_help',
    page,
  })

/**
 * The newline strings are written out because JSX drops the line breaks of the source. They show
 * as blank lines only while the style keeps white space.
 */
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
