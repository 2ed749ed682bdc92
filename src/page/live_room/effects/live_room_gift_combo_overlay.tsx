import { useLayoutEffect, useState } from 'preact/hooks'
import { useEachFrame } from '../../../lib_base/controller/use_each_frame'
import { type GiftCombo, GiftCombos } from '../../../logic/live_room/gift_combos'
import { receiversInWords } from '../../../model/live_room/events/live_room_gift_message_parts'
import type { LiveRoomMessageItem } from '../../../model/live_room/room/live_room_records'
import { hasAvatarFrame } from '../feed/feed_cards'
import { LiveRoomGiftIcon } from '../feed/live_room_gift_icon'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './room_effects.module.css'

interface LiveRoomGiftComboOverlayProps {
  readonly roomId: string
  /** Reads the lines of one room, the same for as long as the view lives. */
  readonly readFeed: () => readonly LiveRoomMessageItem[]
  readonly scale: number
}

/** Who has just given what to whom. The same gift again counts up. */
export function LiveRoomGiftComboOverlay({ roomId, readFeed, scale }: LiveRoomGiftComboOverlayProps) {
  const [combos] = useState(() => new GiftCombos(readFeed))
  useLayoutEffect(() => () => combos.close(), [])
  const shown = useEachFrame(() => combos.shown)
  return (
    <div class={css.combos} data-key={`live_room_gift_combo_overlay_${roomId}`}>
      {shown.map((combo) => (
        <div key={combo.line.id} data-key={`live_room_gift_combo_${combo.line.id}`}>
          <LiveRoomGiftComboToast combo={combo} scale={scale} />
        </div>
      ))}
    </div>
  )
}

interface LiveRoomGiftComboToastProps {
  readonly combo: GiftCombo
  readonly scale: number
}

function LiveRoomGiftComboToast({ combo, scale }: LiveRoomGiftComboToastProps) {
  const { line, receiverName, quantity, revision, isLeaving } = combo
  const keyOf = (part: string) => `live_room_gift_combo_${part}_${line.id}`
  const isFramed = hasAvatarFrame(line)
  const senderName = line.senderNickname.trim() || combo.senderName
  return (
    <div class={css.combo} data-leaving={isLeaving || undefined} data-key={keyOf('toast')}>
      <span class={css.face} data-framed={isFramed || undefined} data-key={keyOf('avatar')}>
        <LiveRoomAvatar
          size={(isFramed ? 40 : 34) * scale}
          avatar={line.senderAvatar}
          avatarFrameUrl={line.senderAvatarFrameUrl}
          avatarFrame={line.senderAvatarFrame}
          name={senderName}
          scene="chatBubbleFullFrame"
        />
      </span>
      <p class={css.names}>
        <span data-key={keyOf('sender')}>
          <b>{senderName}</b>
          <small>送给</small>
        </span>
        <strong data-key={keyOf('receiver')}>{receiversInWords(receiverName)}</strong>
      </p>
      <LiveRoomGiftIcon icon={line.giftIconAsset} class={css.gift} keyOf={keyOf} />
      <span key={revision} class={css.quantity} data-key={`${keyOf('quantity')}_${revision}`}>
        <span data-key={keyOf('quantity')}>x{quantity}</span>
      </span>
    </div>
  )
}
