import { TextController } from '../../lib_base/controller/text_controller'
import type { Route } from '../../lib_base/routers/route'
import { countCharacters } from '../../lib_base/util/characters'
import type { FeedbackSubmitResp } from '../../model/feedback/feedback_submit'
import { FeedbackApiService } from '../../service/feedback/feedback_api_service'
import { PictureFormLogic, type PictureFormOptions } from '../common/pictures/picture_form_logic'

export const maxFeedbackLength = 140

/** What the user wants to tell the makers of the app. */
export class FeedbackLogic extends PictureFormLogic<FeedbackSubmitResp> {
  readonly content = new TextController()
  readonly #service = new FeedbackApiService(this.api)

  constructor(route: Route, options: PictureFormOptions = {}) {
    const texts = { done: '反馈已提交，感谢你的建议', failed: '提交反馈失败' }
    super(route, { name: '反馈', scene: 'feedbackImage', maxPictures: 3, ...texts }, options)
  }

  protected get fault(): string | undefined {
    const length = countCharacters(this.content.text.trim())
    if (length === 0) return '请输入反馈内容'
    return length > maxFeedbackLength ? `反馈内容最多${maxFeedbackLength}字` : undefined
  }

  protected send = () =>
    this.#service.submit({ content: this.content.text.trim(), imageUrls: this.pictures.urls })
}
