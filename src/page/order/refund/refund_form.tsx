import type { ComponentChildren } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import type { OrderRefundForm } from '../../../logic/order/refund/order_refund_form'
import { LineIcon } from '../../common/icons/line_icon'
import { showOrderRefundReasonPicker } from '../sheets/order_reason_sheet'
import { OrderTextArea } from '../sheets/order_text_area'
import css from './refund_form.module.css'
import { RefundPictures } from './refund_pictures'

const camera =
  'M4.5 7.5h3L9 5h6l1.5 2.5h3A1.5 1.5 0 0 1 21 9v9a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 18V9a1.5 1.5 0 0 1 1.5-1.5ZM12 9.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7Z'

interface RefundFormProps {
  readonly form: OrderRefundForm
  readonly reasons: readonly string[]
  readonly page: Route
  readonly keyPrefix: 'order_refund_apply' | 'order_refund_reject'
  /** It is being sent. */
  readonly isSubmitting: boolean
  /** What comes first. */
  readonly children?: ComponentChildren
}

/** What both sides say of a refund: the reason, what happened, and pictures of it. */
export function RefundForm({ form, reasons, page, keyPrefix, isSubmitting, children }: RefundFormProps) {
  const { evidence, reason } = form
  const { reasonName, needsEvidence } = form.options
  const pickReason = async () => {
    const picked = await showOrderRefundReasonPicker({
      title: reasonName,
      reasons,
      selected: reason,
      keyPrefix: `${keyPrefix}_reason`,
      page,
    })
    if (picked) form.reason = picked
  }
  return (
    <div class={css.scroll}>
      <div class={css.form} inert={isSubmitting || evidence.isUploading} data-key={`${keyPrefix}_form`}>
        {children}
        <button
          type="button"
          class={css.card}
          data-ink=""
          data-key={`${keyPrefix}_reason_card`}
          onClick={() => void pickReason()}
        >
          <span>{reasonName}</span>
          <b
            class={css.value}
            data-missing={reason === '' || undefined}
            data-key={`${keyPrefix}_reason_value`}
          >
            {reason || '请选择'}
          </b>
          <LineIcon path="m9.5 6 6 6-6 6" size={18} />
        </button>
        <h2 class={css.title} data-key={`${keyPrefix}_description_title`}>
          详细说明：<em>（必填）</em>
        </h2>
        <OrderTextArea
          controller={form.description}
          placeholder="请输入退款情况说明"
          lines={4}
          dataKey={`${keyPrefix}_description_field`}
          counterKey={`${keyPrefix}_description_count`}
        />
        <h2 class={css.title} data-key={`${keyPrefix}_evidence_title`}>
          上传凭证：{needsEvidence ? <em>（必填）</em> : <small>（非必填）</small>}
        </h2>
        <RefundPictures
          urls={evidence.urls}
          keyPrefix={`${keyPrefix}_image_`}
          removeKeyPrefix={`${keyPrefix}_remove_`}
          onRemove={(index) => evidence.removeAt(index)}
        >
          {evidence.hasRoom && (
            <button
              type="button"
              class={css.add}
              data-ink=""
              aria-label="添加凭证"
              aria-busy={evidence.isUploading}
              disabled={evidence.isUploading}
              data-key={`${keyPrefix}_add_image`}
              onClick={() => void evidence.add(page)}
            >
              {evidence.isUploading ? <Spinner size={22} /> : <LineIcon path={camera} size={26} />}
            </button>
          )}
        </RefundPictures>
      </div>
    </div>
  )
}
