import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { OrderRefundReasons } from '../../../service/order/order_center_api_service'
import { OrderRefundMediaHelper, type OrderRefundMediaParts } from './order_refund_media_helper'

export interface OrderRefundFormOptions extends OrderRefundMediaParts {
  readonly reasonName: '退款理由' | '拒绝理由'
  /** It doesn't go without pictures. */
  readonly needsEvidence: boolean
}

/** Why somebody wants a refund, or refuses one. */
export class OrderRefundForm {
  @reactive accessor reason = ''
  readonly description = new TextController()
  readonly evidence: OrderRefundMediaHelper

  constructor(readonly options: OrderRefundFormOptions) {
    this.evidence = new OrderRefundMediaHelper(options)
  }

  /** The first thing that is missing. */
  get fault(): string | undefined {
    const { reasonName, needsEvidence } = this.options
    if (this.reason === '') return `请选择${reasonName}`
    if (this.description.text.trim() === '') return '请填写退款情况说明'
    return needsEvidence && this.evidence.images.length === 0 ? '请上传退款凭证' : undefined
  }

  get answers(): OrderRefundReasons {
    return { reason: this.reason, description: this.description.text, evidenceUrls: this.evidence.urls }
  }
}
