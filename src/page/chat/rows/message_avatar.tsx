import type { ComponentChildren } from 'preact'
import { ChatAvatar } from '../../common/avatar/chat_avatar'
import type { MessageProps } from './chat_message_bubble'
import css from './message_avatar.module.css'

const size = 40

export function MessageAvatar({ chat, message }: MessageProps) {
  const { isOutgoing, stableKey, sysNotifyContent } = message
  const { actions, isSystemConversation } = chat
  if (!isOutgoing && (isSystemConversation || sysNotifyContent)) return <NoticeAvatar id={stableKey} />
  const whose = isOutgoing ? 'self' : 'peer'
  return (
    <TapTarget
      dataKey={`chat_message_${whose}_avatar_tap_${stableKey}`}
      label={isOutgoing ? '查看我的空间' : spaceLabel(chat.peerProfile?.displayName ?? chat.pageTitle)}
      onTap={
        isSystemConversation
          ? undefined
          : () => void (isOutgoing ? actions.openMySpace() : actions.openCompanionSpace('profile'))
      }
    >
      <ChatAvatar
        scene="chatBubbleFullFrame"
        size={size}
        presentation={isOutgoing ? chat.selfAvatarPresentation : chat.peerAvatarPresentation}
        name=""
        avatarAssetPath={isOutgoing ? 'assets/chat/figma_self_avatar.webp' : undefined}
        initialBackgroundColor={isOutgoing ? '#12713a' : '#e4e8ed'}
        initialTextColor={isOutgoing ? '#ffffff' : '#7d8691'}
        dataKey={`chat_message_${whose}_avatar_${stableKey}`}
      />
    </TapTarget>
  )
}

const spaceLabel = (name: string) => (name.trim() === '' ? '查看对方空间' : `查看${name.trim()}的空间`)

interface TapTargetProps {
  readonly dataKey: string
  readonly label: string
  readonly onTap?: () => void
  readonly children: ComponentChildren
}

const TapTarget = ({ dataKey, label, onTap, children }: TapTargetProps) =>
  onTap ? (
    <button type="button" class={css.avatar} data-key={dataKey} aria-label={label} onClick={() => onTap()}>
      {children}
    </button>
  ) : (
    <span class={css.avatar}>{children}</span>
  )

const NoticeAvatar = ({ id }: { id: string }) => (
  <span class={`${css.avatar} ${css.notice}`} data-key={`chat_message_system_avatar_${id}`}>
    <svg
      width="22"
      height="22"
      viewBox="0 0 24 24"
      aria-hidden="true"
      data-key={`chat_message_system_avatar_icon_${id}`}
    >
      <path d="M12 3a6 6 0 0 0-6 6v3.6l-1.6 2.9A1 1 0 0 0 5.3 17h13.4a1 1 0 0 0 .9-1.5L18 12.6V9a6 6 0 0 0-6-6ZM9.6 18.6a2.5 2.5 0 0 0 4.8 0Z" />
    </svg>
  </span>
)
