/*
 * Shows a fixed guide to a better score in a scrolling bottom sheet. The wording lives in
 * `sections`, and `GuideSheet` turns each entry into a heading with its paragraphs, followed by a
 * note on when scores are settled.
 */
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { SheetTitle } from '../../common/sheets/sheet_title'
import css from './score_sheets.module.css'

/**
 * The first string of an entry is its heading and the rest are its lines. Headings serve as list
 * keys, and so do the lines within their section, so neither may repeat there.
 */
const sections: readonly (readonly [title: string, ...lines: string[]])[] = [
  [
    '一、服务态度',
    '用户多次下单，是服务体验优质的直观体现；',
    '用户评价，是衡量服务体验的核心标准；',
    '订单消费金额，是对服务质量的实际认可；',
  ],
  [
    '二、服务质量',
    '有效接单数量，是服务活跃度的直观表现；',
    '稳定完成服务，是保障用户体验的重要基础；',
    '主动维护用户体验，有助于提升复购和好评；',
  ],
  [
    '三、不良行为扣分规则',
    '出现以下行为，将扣除综合评分；',
    '收到用户差评评价；',
    '被用户举报且核实存在违规行为；',
    '引导私下交易或发布联系方式；',
    '刷单刷评价等风控异常行为；',
  ],
]

/** Tells companions how to raise their score. */
export const showCompanionScoreGuideSheet = () => XDialog.showBottomSheet({ builder: () => <GuideSheet /> })

const GuideSheet = () => (
  <XBottomDialogSheet
    surfaceKey="companion_score_guide_sheet"
    maxHeightFactor={0.75}
    scrollableBody
    header={<SheetTitle title="如何提升你的综合评分？" closeKey="companion_score_guide_close_button" />}
    headerPadding={{ left: 20, top: 28, right: 12 }}
  >
    <div class={css.guide}>
      {sections.map(([title, ...lines]) => (
        <section key={title}>
          <h3>{title}</h3>
          {lines.map((line) => (
            <p key={line}>{line}</p>
          ))}
        </section>
      ))}
      <p class={css.note}>综合评分每日早上 8 点统一完成各维度数据结算，数据更新存在轻微延迟，请耐心等候。</p>
    </div>
  </XBottomDialogSheet>
)
