import { computed, type ReadonlySignal } from '@preact/signals'
import type { UserManager } from '../../manager/user/user_manager'
import type { AvatarFrameSnapshot } from '../../model/decoration/avatar_frame_snapshot'
import { noInsets } from '../../model/decoration/edge_insets'
import { ChatAvatarPresentationModel } from '../../model/im/chat_avatar_presentation_model'
import { avatarFrameInsets } from '../../service/decoration/avatar_frame_insets'
import type { ChatPeer } from './chat_peer'

const avatarSide = 40

interface Source {
  readonly avatar: string
  readonly avatarFrame: string
  readonly avatarFrameSnapshot?: AvatarFrameSnapshot
}

/** How the two people's avatars are drawn beside their messages. */
export class ChatAvatars {
  readonly #self: ReadonlySignal<ChatAvatarPresentationModel>
  readonly #peer: ReadonlySignal<ChatAvatarPresentationModel>

  constructor(users: UserManager, peer: ChatPeer) {
    this.#self = steady(() => presentationOf(users.user, users.user.displayName.trim() || '我'))
    this.#peer = steady(() => presentationOf(peer.profile, peer.title))
  }

  get self(): ChatAvatarPresentationModel {
    return this.#self.value
  }
  get peer(): ChatAvatarPresentationModel {
    return this.#peer.value
  }
}

function presentationOf(person: Source | undefined, fallbackText: string): ChatAvatarPresentationModel {
  const avatarFrameUrl = person?.avatarFrameSnapshot?.displayImageUrl || person?.avatarFrame.trim() || ''
  return new ChatAvatarPresentationModel({
    avatarUrl: person?.avatar.trim() ?? '',
    fallbackText,
    avatarFrameUrl,
    frameInsets: avatarFrameUrl === '' ? noInsets : avatarFrameInsets(avatarFrameUrl, avatarSide),
  })
}

/** The same object for as long as it would say the same, so that views rest. */
function steady(build: () => ChatAvatarPresentationModel): ReadonlySignal<ChatAvatarPresentationModel> {
  let last: ChatAvatarPresentationModel | undefined
  return computed(() => {
    const next = build()
    if (!last?.equals(next)) last = next
    return last
  })
}
