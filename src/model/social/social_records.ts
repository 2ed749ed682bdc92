import { by, from, int, type JsonClass, jsonRecord, readAs, text } from '../../lib_base/util/json_record'
import {
  asList,
  asMap,
  byText,
  type JsonMap,
  pick,
  plainTruth,
  readInt,
  readOptionalTime,
  readTruth,
} from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from '../decoration/avatar_frame_snapshot'

/** Somebody whom the user has to do with. */
export class SocialUser extends jsonRecord({
  userId: text(),
  nickname: text(),
  avatarUrl: text(),
  avatarFrameUrl: by(AvatarFrameSnapshot.readDisplayUrl),
}) {
  get displayName(): string {
    return this.nickname || this.userId || '未知用户'
  }
}

/** What a record says of a person, in a map of its own or beside the rest. */
export const socialUser = from((json) => {
  const user = asMap(json.user)
  const keys = ['userId', 'nickname', 'avatarUrl', 'avatarFrameUrl']
  return SocialUser.fromJson(
    Object.fromEntries(
      keys.map((key) => [key, pick({ nested: user[key], own: json[key] }, 'nested', 'own')]),
    ),
  )
})

/** A time in epoch milliseconds, read from such a number or from a text. */
export const moment = (key: string) =>
  by((value) => (typeof value === 'number' ? Math.trunc(value) : readOptionalTime(value)), key)

/** One page of a list of records. */
export const socialPage = <Item>(Class: JsonClass<Item>) =>
  jsonRecord({
    records: from((json): readonly Item[] => asList(json.records).map((each) => readAs(Class, asMap(each)))),
    page: int().or(1),
    total: from(totalOf),
    noMore: from((json) =>
      Object.hasOwn(json, 'noMore')
        ? readTruth(json.noMore, false, byText(plainTruth))
        : readInt(json.page, 1) * readInt(json.pageSize, 20) >= totalOf(json),
    ),
  })

function totalOf({ total, records }: JsonMap): number {
  return readInt(total, asList(records).length)
}
