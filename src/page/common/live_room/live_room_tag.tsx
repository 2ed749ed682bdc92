import css from './live_room_tag.module.css'

interface LiveRoomTagProps {
  readonly text?: string
  readonly barsKey?: string
}

/** Marks the card of a voice room, with what goes on there if that is known. */
export const LiveRoomTag = ({ text = '语音厅', barsKey }: LiveRoomTagProps) => (
  <span class={css.tag}>
    <i class={css.bars} data-key={barsKey} />
    {text}
  </span>
)
