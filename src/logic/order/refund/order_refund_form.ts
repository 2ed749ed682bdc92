/*
 * Holds what a user fills in to ask for a refund or to refuse one: a reason, a description and up
 * to three pictures. The owner asks `fault` before sending and then passes on `answers`. Running
 * uploads are no fault here, so the owner has to check `evidence.isUploading` itself.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { errorToastText } from '../../../lib_base/net/exception_handle'
import type { OrderRefundReasons } from '../../../service/order/order_center_api_service'
import { type PictureUploadParts, PictureUploads } from '../../common/pictures/picture_uploads'

export interface OrderRefundFormOptions extends PictureUploadParts {
  readonly reasonName: '退款理由' | '拒绝理由'
  /** The form can't be sent without pictures. */
  readonly needsEvidence: boolean
}

/** Why somebody wants a refund, or refuses one. */
export class OrderRefundForm {
  @reactive accessor reason = ''
  readonly description = new TextController()
  readonly evidence: PictureUploads

  constructor(readonly options: OrderRefundFormOptions) {
    this.evidence = new PictureUploads({
      picker: options.picker,
      uploads: options.uploads,
      scene: 'orderRefundEvidence',
      maxCount: 3,
      name: '退款凭证',
      pickingFailed: '选择凭证失败',
      uploadFailed: (error) => errorToastText(error, '凭证上传失败，请重试'),
    })
  }

  /** The first thing that is missing. */
  get fault(): string | undefined {
    const { reasonName, needsEvidence } = this.options
    // One fault at a time, in the order reason, description, pictures. A description of spaces
    // alone counts as missing.
    if (this.reason === '') return `请选择${reasonName}`
    if (this.description.text.trim() === '') return '请填写退款情况说明'
    return needsEvidence && this.evidence.pictures.length === 0 ? '请上传退款凭证' : undefined
  }

  get answers(): OrderRefundReasons {
    // The description goes out as the controller holds it; `fault` trims it only for its own
    // check.
    return { reason: this.reason, description: this.description.text, evidenceUrls: this.evidence.urls }
  }
}
