/*
 * Lets the user pick which people on the seats get the gift. GiftReceiverChoice owns both the
 * seats and the picks; this code only draws them and passes taps back by `userId`. Without seats a
 * hint takes the place of the buttons, and the button for everyone appears from two seats on.
 */
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { GiftReceiverChoice } from '../../../logic/gift/gift_receiver_choice'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import css from './gift_receiver_selector.module.css'

interface GiftReceiverSelectorProps {
  readonly receivers: GiftReceiverChoice
}

/** Who on a voice room's seats gets the gift. */
export const GiftReceiverSelector = ({ receivers }: GiftReceiverSelectorProps) => (
  <div class={css.selector} data-key="live_room_gift_receiver_selector">
    <span class={css.label}>送给:</span>
    {receivers.seats.length === 0 ? (
      <p class={css.hint} data-key="live_room_gift_receiver_empty_hint">
        当前麦上暂无可送对象
      </p>
    ) : (
      <div class={css.people}>
        {receivers.seats.map((seat) => (
          <Receiver
            key={seat.userId}
            seat={seat}
            isSelected={receivers.has(seat.userId)}
            onTap={() => receivers.toggle(seat.userId)}
          />
        ))}
      </div>
    )}
    {receivers.seats.length > 1 && (
      <button
        type="button"
        class={css.all}
        data-ink=""
        data-key="live_room_gift_receiver_all_button"
        aria-pressed={receivers.isEveryone}
        onClick={() => receivers.toggleAll()}
      >
        全选
      </button>
    )}
  </div>
)

/**
 * The receiver doesn't know the choice it is part of; it gets its own state and reports a tap
 * without saying whose it is, as the parent has bound the `userId`.
 */
interface ReceiverProps {
  readonly seat: LiveRoomSeatData
  readonly isSelected: boolean
  readonly onTap: () => void
}

/**
 * Seat 0 is labelled as the host's, the others by number: index 3 gives `3号麦`. The person's name
 * isn't drawn but set as the `aria-label`, which a screen reader reads in place of the seat's
 * label. An avatar of nothing but spaces counts as missing, and a failed load ends in the same
 * figure.
 */
const Receiver = ({ seat, isSelected, onTap }: ReceiverProps) => (
  <button
    type="button"
    class={css.receiver}
    data-key={`live_room_gift_receiver_${seat.userId}`}
    aria-label={seat.displayName}
    aria-pressed={isSelected}
    onClick={() => onTap()}
  >
    <span class={css.ring}>
      {seat.avatar.trim() === '' ? (
        <Faceless />
      ) : (
        <LoadImage
          url={seat.avatar.trim()}
          width={32}
          height={32}
          fit="cover"
          circle
          errorBuilder={() => <Faceless />}
        />
      )}
    </span>
    {seat.seatIndex === 0 ? '主持位' : `${seat.seatIndex}号麦`}
  </button>
)

/**
 * Drawn at 32 by 32 like the avatar it stands for. It is hidden from screen readers, as the button
 * around it already has a name.
 */
const Faceless = () => (
  <svg class={css.faceless} width="32" height="32" viewBox="0 0 32 32" aria-hidden="true">
    <circle cx="16" cy="12.5" r="5" />
    <path d="M6.5 27c.8-5.3 4.6-8 9.5-8s8.7 2.7 9.5 8Z" />
  </svg>
)
