/*
 * Keeps the comments below a post together with the draft of a new one. The list loads page by
 * page; submit sends the draft and puts the result on top. As an answer can get lost after the
 * comment was written, sending goes through SentOnce, which can look in the list for a comment
 * that matches the draft. Only a success clears the draft, so a failed one can be sent again as it
 * stands.
 */
import { PagedList } from '../../../lib_base/controller/paged_list'
import { reactive } from '../../../lib_base/controller/reactive'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { SentOnce } from '../../../lib_base/net/sent_once'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { UserManager } from '../../../manager/user/user_manager'
import type { DynamicCommentItem } from '../../../model/dynamic/dynamic_comment'
import type { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'
import { serverInstant } from '../../../service/system/server_time'

/** The list tells its times in whole seconds, and the server's clock is known no better than that. */
const doubtMs = 3_000

interface PostCommentsParts {
  readonly owner: { readonly isAlive: boolean }
  readonly postId: string
  readonly service: DynamicPostApiService
  readonly users: Pick<UserManager, 'userId'>
  /**
   * Milliseconds by the server's clock; the phone's own may be wrong by any amount.
   */
  readonly serverNow: () => number
}

/** What people say below a post, and what the user is about to say. */
export class PostComments {
  /** The comment that the user answers. */
  @reactive accessor replyTarget: DynamicCommentItem | undefined
  /** What the user has written last here. */
  @reactive accessor written: DynamicCommentItem | undefined
  readonly text = new TextController()
  readonly list: PagedList<DynamicCommentItem, string>
  readonly submitting: UserAction
  readonly #sending = new SentOnce<DynamicCommentItem>()

  constructor(private readonly parts: PostCommentsParts) {
    const { owner, postId, service } = parts
    this.submitting = new UserAction(owner, {
      fallback: '评论失败，请稍后重试',
      afterClose: 'keepQuiet',
      tell: (error, fallback) => AppToast.show(resolveErrorMessage(error, fallback)),
    })
    this.list = new PagedList(
      owner,
      async (cursor) => {
        const { items, hasMore, nextCursor = '' } = await service.fetchComments(postId, cursor)
        // An undefined next marks the last page, whatever cursor came with it.
        return { items, next: hasMore ? nextCursor : undefined }
      },
      { name: '动态评论', about: () => `dynamicId=${postId}`, fallback: '获取评论失败' },
    )
  }

  /**
   * Does nothing while an earlier submit runs. Failures are shown by the action and leave field
   * and reply target alone.
   */
  submit = async (): Promise<void> => {
    if (this.submitting.isRunning) return
    const content = this.text.text.trim()
    if (content === '') return AppToast.show('请输入评论内容')
    await this.submitting.run(async () => {
      const comment = await this.#send(content, this.replyTarget?.id ?? '')
      if (!this.parts.owner.isAlive) return
      // A comment recovered after a lost answer may have reached the list by a reload; dropping
      // that entry keeps its id from standing there twice.
      const others = this.list.items.filter(({ id }) => id !== comment.id)
      this.list.items = [comment, ...others]
      this.written = comment
      this.text.text = ''
      this.replyTarget = undefined
      AppToast.show('评论成功')
    })
  }

  #send(content: string, answered: string): Promise<DynamicCommentItem> {
    const { postId, service, users, serverNow } = this.parts
    // Comments already listed can't be the one being sent, so the same words may be posted again
    // on purpose.
    const known = new Set(this.list.items.map(({ id }) => id))
    // Sent at 12:00:05.500, a comment may be listed as 12:00:05; the limit of 12:00:02.500 still
    // lets it through.
    const since = serverNow() - doubtMs
    // All five conditions are needed: words alone would also match an older comment, another
    // user's, or one that answers somebody else.
    const isMine = (comment: DynamicCommentItem) =>
      !known.has(comment.id) &&
      serverInstant(comment.createdAt) > since &&
      comment.userId === users.userId &&
      comment.content === content &&
      comment.parentCommentId === answered
    // Words and answered comment together identify the attempt. The look-up reads the first page
    // only, where a new comment is expected.
    return this.#sending.send(
      [content, answered],
      () => service.createComment(postId, content, answered),
      async () => (await service.fetchComments(postId)).items.find(isMine),
    )
  }
}
