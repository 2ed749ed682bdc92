/*
 * Reads comments, pages of comments and the answer to a like. In a page, `nextCursor` and
 * `hasMore` accompany the items, and authors are read with the same snapshot as for posts.
 */
import { by, child, from, int, jsonRecord, text, truthBy } from '../../lib_base/util/json_record'
import {
  byText,
  readOptionalText,
  readRecords,
  requireList,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { DynamicAuthorSnapshot, readPostTime } from './dynamic_post'

/** What somebody wrote below a post, perhaps to somebody else there. */
export class DynamicCommentItem extends jsonRecord({
  id: text(),
  userId: text(),
  userSnapshot: from((json) => DynamicAuthorSnapshot.fromJson(json.userSnapshot)),
  content: text(),
  parentCommentId: text(),
  replyToUserId: text(),
  replyToUserSnapshot: child(DynamicAuthorSnapshot),
  createdAt: by(readPostTime),
}) {
  /**
   * All three parts are needed: the ids alone give no name to show, and a snapshot alone doesn't
   * say which comment is answered.
   */
  get hasReplyTarget(): boolean {
    return this.parentCommentId !== '' && this.replyToUserId !== '' && this.replyToUserSnapshot !== undefined
  }
}

export class DynamicCommentListResp extends jsonRecord({
  items: from((json) => readRecords(requireList(json.items), (item) => DynamicCommentItem.fromJson(item))),
  nextCursor: by(readOptionalText),
  hasMore: truthBy(byText(strictTruth)),
}) {}

/** What a like, or taking it back, has come to. */
export class DynamicLikeResp extends jsonRecord({
  liked: truthBy(byText(strictTruth)),
  likeCount: int(),
}) {}
