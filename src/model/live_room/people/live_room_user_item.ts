import { record } from '../../../lib_base/util/record'

interface LiveRoomUserItemFields {
  readonly userId: string
  readonly nickname: string
  readonly avatar: string
}

/** Somebody whom this device remembers as kicked out of a room or as barred from it. */
export class LiveRoomUserItem extends record<LiveRoomUserItemFields>() {
  get displayName(): string {
    return this.nickname.trim() || '匿名用户'
  }
}
