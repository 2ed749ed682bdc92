/*
 * Draws the fields that applying for a refund and refusing one have in common. The values live in
 * the OrderRefundForm it is given: the picker writes the reason there, the text area works on its
 * description, and the picture picker on its evidence. Sending is left to the page, whose submit
 * button stands outside this form.
 */
import type { ComponentChildren } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import type { OrderRefundForm } from '../../../logic/order/refund/order_refund_form'
import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import { PicturePicker } from '../../common/photos/uploaded_pictures'
import { showOrderRefundReasonPicker } from '../sheets/order_reason_sheet'
import { OrderTextArea } from '../sheets/order_text_area'
import css from './refund_form.module.css'

interface RefundFormProps {
  readonly form: OrderRefundForm
  readonly reasons: readonly string[]
  readonly page: Route
  /**
   * Starts every key in the form, which keeps the fields of the two uses apart.
   */
  readonly keyPrefix: 'order_refund_apply' | 'order_refund_reject'
  /** The form is being sent. */
  readonly isSubmitting: boolean
  /** Stands above the form's fields. */
  readonly children?: ComponentChildren
}

/** What both sides say of a refund: the reason, what happened, and pictures of it. */
export function RefundForm({ form, reasons, page, keyPrefix, isSubmitting, children }: RefundFormProps) {
  const { evidence, reason } = form
  // reasonName is both the row's label and the picker's title. needsEvidence only switches the
  // mark beside the pictures between required and optional; nothing here checks that there are
  // any.
  const { reasonName, needsEvidence } = form.options
  const pickReason = async () => {
    const picked = await showOrderRefundReasonPicker({
      title: reasonName,
      reasons,
      selected: reason,
      keyPrefix: `${keyPrefix}_reason`,
      page,
    })
    // Leaving the picker without a choice gives nothing, and the earlier reason stays.
    if (picked) form.reason = picked
  }
  // While the form is sent or pictures upload, inert blocks taps and focus for everything inside,
  // including the children passed in, such as the quantity stepper. The page's submit button isn't
  // covered and needs its own disabled state.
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
          <span class={css.choice} data-key={`${keyPrefix}_reason_field`}>
            <b
              class={css.value}
              data-missing={reason === '' || undefined}
              data-key={`${keyPrefix}_reason_value`}
            >
              {reason || '请选择'}
            </b>
            <LineIcon path={forwardPath} size={18} />
          </span>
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
        <PicturePicker
          uploads={evidence}
          keyPrefix={`${keyPrefix}_image_`}
          removeKeyPrefix={`${keyPrefix}_remove_`}
          addKey={`${keyPrefix}_add_image`}
          onAdd={() => void evidence.add(page)}
        />
      </div>
    </div>
  )
}
