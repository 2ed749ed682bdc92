import { asRecords, by, int, jsonRecord, text } from '../../lib_base/util/json_record'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'
import type { HomeHotCompanionItem } from '../home/home_hot_feed_items'

/** Somebody whom a search has found. */
export class SearchUserSummary extends jsonRecord({
  userId: text('userId', 'uid', 'id'),
  nickname: text('nickname', 'nickName', 'name'),
  avatarUrl: text('avatarUrl', 'avatar', 'portrait'),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl, 'avatarFrame', 'avatarFrameUrl', 'avatar_frame'),
}) {
  get id(): string {
    return this.userId
  }

  get displayName(): string {
    return this.nickname || this.userId
  }

  get displayIdText(): string {
    return this.userId && `ID: ${this.userId}`
  }
}

/** A companion to look at while nobody has been found. */
export class SearchRecommendedUser extends SearchUserSummary {
  static fromHomeHotCompanionItem(item: HomeHotCompanionItem): SearchRecommendedUser {
    const { userId, authorName: nickname, authorAvatarUrl: avatarUrl } = item
    return new SearchRecommendedUser({ userId, nickname, avatarUrl, avatarFrameUrl: '' })
  }
}

export class SearchUserPageResp extends jsonRecord({
  users: by(
    (value) => asRecords(SearchUserSummary)(value).filter(({ userId }) => userId !== ''),
    'records',
    'items',
    'list',
  ),
  page: int('page', 'current').or(1),
  total: int(),
}) {}
