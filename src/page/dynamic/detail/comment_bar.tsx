/*
 * Draws the field and button for writing a comment and, during an answer, a line saying whom it is
 * to. Text, reply target and sending all live in the shared `PostComments`. The comments panel
 * sets the target there; this bar shows it and can clear it.
 */
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import type { PostComments } from '../../../logic/dynamic/detail/post_comments'
import css from './comment_bar.module.css'

interface CommentBarProps {
  readonly comments: PostComments
  /**
   * Hands the field's element to the owner, or null, so that it can be reached from outside the
   * bar.
   */
  readonly fieldRef: (field: HTMLElement | null) => void
}

/** Where the user writes a comment, or an answer to one. */
export function CommentBar({ comments, fieldRef }: CommentBarProps) {
  // `submit` is called apart from its object below, so it must not rely on being called as a
  // method.
  const { text, replyTarget, submit } = comments
  // Locks both the field and the button, so the text can't be changed or sent again from here
  // while it is on its way.
  const isSubmitting = comments.submitting.isRunning
  return (
    <footer class={css.bar} data-lifts="">
      {replyTarget && (
        <p class={css.reply}>
          <span>回复 {replyTarget.userSnapshot.nickname}</span>
          <button
            type="button"
            data-key="dynamic_comment_reply_cancel"
            onClick={() => {
              comments.replyTarget = undefined
            }}
          >
            取消
          </button>
        </p>
      )}
      <div class={css.row}>
        <XTextField
          controller={text}
          class={css.field}
          lines={[1, 4]}
          maxLength={140}
          placeholder={replyTarget ? '输入回复内容' : '说点什么...'}
          enterKeyHint="send"
          disabled={isSubmitting}
          onSubmit={() => void submit()}
          fieldRef={fieldRef}
          dataKey="dynamic_comment_input"
        />
        <button
          type="button"
          class={css.send}
          data-ink=""
          data-key="dynamic_comment_send"
          disabled={isSubmitting}
          onClick={() => void submit()}
        >
          {isSubmitting ? '发送中' : '发送'}
        </button>
      </div>
    </footer>
  )
}
