import { record } from '../../lib_base/util/record'
import { type EdgeInsets, isSameInsets } from '../decoration/edge_insets'

interface ChatAvatarPresentationFields {
  readonly avatarUrl: string
  /** Stands there while there is no picture. */
  readonly fallbackText: string
  readonly avatarFrameUrl: string
  /** How far the avatar sits inside its frame. */
  readonly frameInsets: EdgeInsets
}

/** How an avatar is drawn beside messages and in the message tab. */
export class ChatAvatarPresentationModel extends record<ChatAvatarPresentationFields>() {
  equals(other: ChatAvatarPresentationModel | undefined): boolean {
    return (
      other !== undefined &&
      this.avatarUrl === other.avatarUrl &&
      this.fallbackText === other.fallbackText &&
      this.avatarFrameUrl === other.avatarFrameUrl &&
      isSameInsets(this.frameInsets, other.frameInsets)
    )
  }
}
