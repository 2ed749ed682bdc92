/*
 * Defines the report page: the reasons as radios and a heading for the evidence, set inside the
 * shared picture form. A ReportLogic made for the route holds the state. A tap writes the reason
 * to it, the view reads the selection back from it, and the form works with the same object.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { Radio, Radios } from '../../lib_base/widgets/basic/choices'
import { ReportLogic } from '../../logic/report/report_logic'
import type { ReportRouteArgs } from '../../model/report/report_route_args'
import { ReportReason } from '../../model/report/report_submit'
import { ChoiceMark } from '../common/buttons/choice_mark'
import { PictureFormPage } from '../common/picture_form/picture_form_page'
import css from './report_page.module.css'

/**
 * The Record type asks for a text for each reason, so a reason added to ReportReason doesn't
 * compile until it has one here.
 */
const labels: Readonly<Record<ReportReason, string>> = {
  falseHarmfulInfo: '发送虚假有害信息骚扰用户',
  falseProfile: '虚假个人资料',
  violationOrder: '利用违规手段下单或接单',
  companionNoAccept: '陪玩师不接单',
  privateOrder: '私单举报（核实有奖）',
  otherViolation: '其他违规行为',
}
/**
 * The radios appear in the order in which ReportReason lists its names.
 */
const reasons = Object.keys(ReportReason) as ReportReason[]

/** For a page that was opened without arguments. A report about nothing can't be sent. */
const aboutNothing: ReportRouteArgs = { targetType: 'dynamicPost', targetId: '', scene: 'dynamicDetail' }

export const reportPage = definePage({
  // The arguments are cast and not checked. Only when they are null or undefined does aboutNothing
  // step in, so whoever opens the page must pass the right shape.
  create: (route) => new ReportLogic((route.args as ReportRouteArgs | undefined) ?? aboutNothing, route),
  view: ({ logic }) => (
    <PictureFormPage logic={logic} name="report" title="举报" submitText="提交">
      <h2 data-key="report_reason_title">举报理由</h2>
      <Radios class={css.reasons} aria-label="举报理由" data-key="report_reason_card">
        {reasons.map((reason) => (
          <Radio
            key={reason}
            isSelected={reason === logic.reason}
            class={css.reason}
            data-ink=""
            data-key={`report_reason_${ReportReason[reason]}`}
            onClick={() => {
              logic.reason = reason
            }}
          >
            {labels[reason]}
            <ChoiceMark isSelected={reason === logic.reason} />
          </Radio>
        ))}
      </Radios>
      <h2 data-key="report_evidence_title">上传图片证据：</h2>
      <p class={css.hint} data-key="report_evidence_hint">
        必填，请上传最多5张清晰的图片证据
      </p>
    </PictureFormPage>
  ),
})
