/*
 * Lists a post's comments in a virtual list of one column, with a button for further pages and a
 * message when there are no rows. Comments are first turned into rows with unique ids, and the
 * list gets a height for each row estimated from its text. A tap makes a comment the reply target
 * in the shared `PostComments`, where the comment bar finds it.
 */
import { useEffect, useMemo, useRef } from 'preact/hooks'
import { minuteText } from '../../../lib_base/util/date_time'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import type { PostComments } from '../../../logic/dynamic/detail/post_comments'
import type { DynamicCommentItem } from '../../../model/dynamic/dynamic_comment'
import { DynamicPostAvatar } from '../../common/post/dynamic_post_card'
import css from './comments_panel.module.css'

interface CommentsPanelProps {
  readonly comments: PostComments
  readonly scroller: () => HTMLElement | null
  readonly onReply: () => void
}

export function CommentsPanel({ comments, scroller, onReply }: CommentsPanelProps) {
  const { list, written } = comments
  const title = useRef<HTMLHeadingElement>(null)
  // Worked out again only when `items` is another array. A change made inside the same array would
  // leave the old rows on screen.
  const rows = useMemo(() => rowsOf(list.items), [list.items])
  // The user's new comment stands on top, which may be out of sight.
  useEffect(() => {
    // Runs only when `written` changes, so loading more pages doesn't move the reader. With
    // 'nearest', nothing scrolls if the title is already in view.
    if (written) title.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }, [written])
  const answer = (comment: DynamicCommentItem) => {
    // Set before `onReply`, so the caller's handler already finds the new target in place.
    comments.replyTarget = comment
    onReply()
  }
  return (
    <section class={css.panel}>
      <h2 ref={title} class={css.title}>
        评论区
      </h2>
      {rows.length === 0 ? (
        <NoComments comments={comments} />
      ) : (
        <VirtualMasonry
          items={rows}
          columns={1}
          rowGap={0}
          columnGap={0}
          scroller={scroller}
          estimateHeight={estimateHeight}
          render={({ comment }) => <Comment comment={comment} onTap={() => answer(comment)} />}
        />
      )}
      {rows.length > 0 && list.hasMore && (
        <button
          type="button"
          class={css.action}
          data-key="dynamic_comments_more"
          disabled={list.isLoading}
          onClick={() => void list.loadMore()}
        >
          {list.isLoading ? '加载中...' : '查看更多评论'}
        </button>
      )}
    </section>
  )
}

function NoComments({ comments: { list } }: Pick<CommentsPanelProps, 'comments'>) {
  // A message that isn't empty replaces the invitation to comment and brings the button to load
  // again. `load` is called apart from `list`, so it must not rely on being called as a method.
  const { errorMessage, isLoading, load } = list
  return (
    <div class={css.empty} data-key="dynamic_comments_empty">
      <p>{errorMessage || '还没有评论，来抢个沙发吧'}</p>
      {errorMessage && (
        <button type="button" class={css.action} disabled={isLoading} onClick={() => void load()}>
          重新加载
        </button>
      )}
    </div>
  )
}

interface Row {
  readonly id: string
  readonly comment: DynamicCommentItem
}

/** A comment may come again on a later page. Each row still needs an id of its own. */
function rowsOf(comments: readonly DynamicCommentItem[]): readonly Row[] {
  const times = new Map<string, number>()
  return comments.map((comment) => {
    // Ids a, b, a become 'a 0', 'b 0', 'a 1'. Counting runs from the top, so a page added at the
    // end leaves the ids of earlier rows as they were.
    const time = times.get(comment.id) ?? 0
    times.set(comment.id, time + 1)
    return { id: `${comment.id} ${time}`, comment }
  })
}

interface CommentProps {
  readonly comment: DynamicCommentItem
  readonly onTap: () => void
}

function Comment({ comment, onTap }: CommentProps) {
  // The answered user may be missing even when there is a reply target. The name is then left
  // blank, and the rest of the prefix stays.
  const { userSnapshot: author, replyToUserSnapshot: answered, content, createdAt } = comment
  return (
    <button
      type="button"
      class={css.comment}
      data-ink=""
      data-key={`dynamic_comment_${comment.id}`}
      onClick={onTap}
    >
      <DynamicPostAvatar author={author} />
      <span class={css.words}>
        <b>{author.nickname}</b>
        <time>{minuteText(createdAt)}</time>
        <span class={css.text}>
          {comment.hasReplyTarget && <strong>{`回复 ${answered?.nickname ?? ''}：`}</strong>}
          {content}
        </span>
      </span>
    </button>
  )
}

function estimateHeight({ comment: { content } }: Row, width: number): number {
  // Allows 14 of width for each character and 22 of height for each line, on top of a fixed 42.
  // For 30 characters at a width of 396 that is 420 / 350, rounded up to 2 lines, so 86. Empty
  // content gives 42. The width must be above 46, or the division makes no sense.
  return 42 + 22 * Math.ceil((14 * content.length) / (width - 46))
}
