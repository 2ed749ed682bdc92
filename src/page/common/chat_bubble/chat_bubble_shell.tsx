import type { ComponentChildren, CSSProperties } from 'preact'
import { useMemo, useState } from 'preact/hooks'
import type { ChatBubbleCornerPosition } from '../../../model/decoration/chat_bubble_layout'
import {
  type ChatBubbleSnapshot,
  resolveChatBubbleTextColor,
} from '../../../model/decoration/chat_bubble_snapshot'
import { type ChatBubbleDesign, chatBubbleDesign } from '../../../service/decoration/chat_bubble_designs'
import css from './chat_bubble_shell.module.css'

export type ChatBubblePart = 'surface' | 'material' | 'plain' | ChatBubbleCornerPosition

interface ChatBubbleShellProps {
  /** What the sender wears; without it, or when its pictures can't be had, the bubble is plain. */
  readonly bubble?: ChatBubbleSnapshot
  /** Gives the plain bubble's --bubble-color, --bubble-radius and --bubble-padding, and the text's colour there. */
  readonly class: string
  readonly keyOf?: (part: ChatBubblePart) => string | undefined
  readonly children: ComponentChildren
}

/** The bubble that a message stands in, wherever people chat. */
export function ChatBubbleShell({ bubble, class: look, keyOf, children }: ChatBubbleShellProps) {
  const state = useMemo(() => (bubble?.canRender ? chatBubbleDesign(bubble) : undefined), [bubble])?.value
  const design = typeof state === 'object' ? state : undefined
  // A bubble that was already seen plain changes softly.
  const [isLate] = useState(!design)
  return (
    <div
      class={`${css.bubble} ${look}`}
      data-key={keyOf?.('surface')}
      // While its pictures are on their way the bubble has the room that it needs then, so that no text moves.
      data-worn={(state !== undefined && state !== 'failed') || undefined}
      style={design && { color: resolveChatBubbleTextColor(bubble, '') }}
    >
      {(isLate || !design) && (
        <span class={css.plain} data-gone={!!design || undefined} data-key={keyOf?.('plain')} />
      )}
      {design && <Decoration design={design} keyOf={keyOf} />}
      <div class={css.content}>{children}</div>
    </div>
  )
}

const Decoration = ({
  design,
  keyOf,
}: Pick<ChatBubbleShellProps, 'keyOf'> & { design: ChatBubbleDesign }) => (
  <>
    <span class={css.material} data-key={keyOf?.('material')} style={materialStyle(design.material)} />
    {design.corners.map(({ corner, src, shift }) => (
      <img
        key={corner}
        class={css.corner}
        src={src}
        alt=""
        data-corner={corner}
        data-key={keyOf?.(corner)}
        style={{ translate: `${shift.x * 100}% ${shift.y * 100}%` }}
      />
    ))}
  </>
)

function materialStyle({ src, ninePatch }: ChatBubbleDesign['material']): CSSProperties {
  if (!ninePatch) return { background: `url(${src}) center / contain no-repeat` }
  const { cuts, caps } = ninePatch
  // In a bubble that is too small for two opposite caps, they share its width or height.
  const width = (cap: number, opposite: number) => `min(${cap}px, ${(100 * cap) / (cap + opposite || 1)}%)`
  const slice = `${cuts.top} ${cuts.right} ${cuts.bottom} ${cuts.left} fill`
  const widths = [
    width(caps.top, caps.bottom),
    width(caps.right, caps.left),
    width(caps.bottom, caps.top),
    width(caps.left, caps.right),
  ]
  return { borderImage: `url(${src}) ${slice} / ${widths.join(' ')}` }
}
