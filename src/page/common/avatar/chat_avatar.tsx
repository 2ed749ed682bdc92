import type { ChatAvatarPresentationModel } from '../../../model/im/chat_avatar_presentation_model'
import { AdaptiveDecoratedAvatar, type AdaptiveDecoratedAvatarProps } from './adaptive_decorated_avatar'

interface ChatAvatarProps extends Omit<AdaptiveDecoratedAvatarProps, 'scene'> {
  readonly scene?: AdaptiveDecoratedAvatarProps['scene']
  /** Who it is. It takes the place of the name, avatar and frame among the other fields. */
  readonly presentation?: ChatAvatarPresentationModel
}

/** Who one chats with, beside messages and in lists of people. */
export function ChatAvatar({ presentation, scene, ...look }: ChatAvatarProps) {
  const person = presentation
    ? {
        avatarUrl: presentation.avatarUrl,
        avatarFrameUrl: presentation.avatarFrameUrl,
        name: presentation.fallbackText,
      }
    : { name: look.name.trim() || '聊' }
  return (
    <AdaptiveDecoratedAvatar
      {...look}
      {...person}
      scene={scene ?? (look.size >= 56 ? 'listLarge' : 'bubble')}
    />
  )
}
