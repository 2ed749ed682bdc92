/*
 * Lays out people in a list: MemberList is the frame with an optional line for when nobody is
 * there, and MemberRow shows one person with avatar, name and note. Both only draw what they are
 * given.
 */
import type { ComponentChild } from 'preact'
import type { AvatarFrameSnapshot } from '../../../model/decoration/avatar_frame_snapshot'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './member_list.module.css'

interface MemberListProps {
  readonly children: ComponentChild
  /** The text for an empty list; false while there is somebody. */
  readonly empty: string | false
  readonly emptyKey?: string
}

/**
 * Only `false` hides the extra line. An empty string would still draw a blank one, so the caller
 * has to pass `false` once there are rows.
 */
export const MemberList = ({ children, empty, emptyKey }: MemberListProps) => (
  <ul class={css.list}>
    {children}
    {empty !== false && (
      <li class={css.empty} data-key={emptyKey}>
        {empty}
      </li>
    )}
  </ul>
)

interface MemberRowProps {
  readonly member: {
    readonly displayName: string
    readonly avatarAsset: string
    readonly avatarFrameUrl: string
    readonly avatarFrameSnapshot?: AvatarFrameSnapshot
  }
  /**
   * Also sets the height of the row: exactly 60 gives 90px, any other size 82px.
   */
  readonly avatarSize: number
  /** Stands below the name. */
  readonly note: ComponentChild
  /**
   * Comes last in the row, after the name and note.
   */
  readonly children?: ComponentChild
  readonly dataKey?: string
}

/** Somebody who has a part in running the room, or could have. */
export const MemberRow = ({ member, avatarSize, note, children, dataKey }: MemberRowProps) => (
  <li class={css.row} style={{ height: `${avatarSize === 60 ? 90 : 82}px` }} data-key={dataKey}>
    <LiveRoomAvatar
      size={avatarSize}
      avatar={member.avatarAsset}
      avatarFrameUrl={member.avatarFrameUrl}
      avatarFrame={member.avatarFrameSnapshot}
      name={member.displayName}
      scene="listLarge"
    />
    <span class={css.person}>
      <strong>{member.displayName}</strong>
      {note}
    </span>
    {children}
  </li>
)
