import { useLayoutEffect, useState } from 'preact/hooks'
import { ReversedListController } from '../../../lib_base/controller/reversed_list_controller'
import { useEachFrame } from '../../../lib_base/controller/use_each_frame'
import { oneLine } from '../../../lib_base/util/characters'
import { ReversedList } from '../../../lib_base/widgets/list/reversed_list'
import type { LiveRoomMessageItem } from '../../../model/live_room/room/live_room_records'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { AnnouncementCard, FeaturedMessageCard, FeedLine } from './feed_cards'
import css from './live_room_message_feed.module.css'

export interface LiveRoomMessageFeedProps {
  /** The room as it is now; the same room for as long as the view lives. */
  readonly readRoom: () => LiveRoomViewData
  readonly scale: number
  /** The user is in this room. Who comes back to a room finds its newest line. */
  readonly isCurrentRoom: boolean
  readonly showsAnnouncement: boolean
  readonly onSenderTap?: (line: LiveRoomMessageItem) => void
}

const longestSummary = 66

/** A room's public screen. It fills its box, and follows what is said until one scrolls up to read. */
export function LiveRoomMessageFeed({ readRoom, scale, isCurrentRoom, ...props }: LiveRoomMessageFeedProps) {
  const [list] = useState(() => new ReversedListController())
  useLayoutEffect(() => {
    if (isCurrentRoom) list.toEnd({ glides: false })
  }, [isCurrentRoom])
  const room = useEachFrame(readRoom)
  const { roomId } = room.summary
  const feed = room.messageFeed
  const summary = props.showsAnnouncement ? announcementSummary(room.announcement) : ''
  const { featuredMessage } = room
  const isFeatured =
    featuredMessage.message.trim() !== '' &&
    (featuredMessage.avatar.trim() !== '' ||
      featuredMessage.avatarFrameUrl.trim() !== '' ||
      featuredMessage.avatarFrame !== undefined)
  if (summary === '' && !isFeatured && feed.length === 0) return null
  return (
    <div class={css.feed}>
      <ReversedList
        // Rows are drawn once, so another scale needs a new list: avatars grow with the page.
        key={scale}
        controller={list}
        rows={feed}
        keyOf={({ id }) => id}
        render={(line) => <FeedLine line={line} scale={scale} onSenderTap={props.onSenderTap} />}
        header={
          <div class={css.header}>
            {summary !== '' && <AnnouncementCard id={roomId} text={summary} />}
            {isFeatured && <FeaturedMessageCard roomId={roomId} message={featuredMessage} scale={scale} />}
          </div>
        }
        startsAtTop
        nearEnd={24 * scale}
        class={css.list}
        dataKey={`live_room_message_feed_${roomId}`}
      />
      {list.newRowCount > 0 && (
        <button
          type="button"
          class={css.tip}
          data-key={`live_room_new_message_tip_${roomId}`}
          onClick={() => list.toEnd()}
        >
          {list.newRowCount} 条新消息
        </button>
      )}
    </div>
  )
}

function announcementSummary(announcement: string): string {
  const text = oneLine(announcement)
  if (text.length <= longestSummary) return text
  // Half an emoji would be a question mark.
  return `${text.slice(0, longestSummary).replace(/[\uD800-\uDBFF]$/, '')}…`
}
