import { definePage } from '../../lib_base/routers/page_entry'
import { XTextField } from '../../lib_base/widgets/text_field/x_text_field'
import { FeedbackLogic, maxFeedbackLength } from '../../logic/feedback/feedback_logic'
import { PictureFormPage } from '../common/picture_form/picture_form_page'
import css from './feedback_page.module.css'

export const feedbackPage = definePage({
  create: (route) => new FeedbackLogic(route),
  view: ({ logic }) => (
    <PictureFormPage logic={logic} name="feedback" title="意见与反馈" submitText="提交反馈">
      <h2 data-key="feedback_desc">你遇到了什么问题？告诉我们吧！</h2>
      <div class={css.editor} data-key="feedback_editor">
        <XTextField
          controller={logic.content}
          lines="fill"
          label="反馈内容"
          placeholder="请输入你的意见或遇到的问题"
          maxLength={maxFeedbackLength}
          counterKey="feedback_counter"
          dataKey="feedback_text_input"
        />
      </div>
      <h2 data-key="feedback_upload_title">
        上传凭证<small class={css.optional}>（非必填）</small>
      </h2>
    </PictureFormPage>
  ),
})
