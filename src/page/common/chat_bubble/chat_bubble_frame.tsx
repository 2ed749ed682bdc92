/*
 * Puts ChatBubbleShell into a chat between two: it picks the class for the user's own side or the
 * peer's, and names the shell's parts after the message. The shell does all the drawing.
 */
import type { ComponentChildren } from 'preact'
import type { ChatBubbleSnapshot } from '../../../model/decoration/chat_bubble_snapshot'
import css from './chat_bubble_frame.module.css'
import { type ChatBubblePart, ChatBubbleShell } from './chat_bubble_shell'

interface ChatBubbleFrameProps {
  readonly messageId: string
  readonly bubble?: ChatBubbleSnapshot
  readonly isOwn?: boolean
  readonly children: ComponentChildren
}

/** The bubble of a chat between two. */
export const ChatBubbleFrame = ({ messageId, bubble, isOwn, children }: ChatBubbleFrameProps) => (
  <ChatBubbleShell
    bubble={bubble}
    class={`${css.frame} ${isOwn ? css.own : css.peer}`}
    keyOf={(part) => keyOf(part, messageId)}
  >
    {children}
  </ChatBubbleShell>
)

/**
 * The position ends a corner's key, since one message can have several corners. The surface of
 * message 42 becomes chat_message_bubble_surface_42.
 */
function keyOf(part: ChatBubblePart, messageId: string): string | undefined {
  if (part === 'plain') return undefined
  if (part === 'surface') return `chat_message_bubble_surface_${messageId}`
  if (part === 'material') return `chat_message_bubble_frame_image_${messageId}`
  return `chat_message_bubble_corner_image_${messageId}_${part}`
}
