import { emptySeat } from '../../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { nameOnSeat, seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomRights, LiveRoomSeats } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'
import type { RoomActions } from './room_actions'
import { editRoom, type Undo } from './room_edit'
import type { RoomFeed } from './room_feed'

/** Who sits where, as far as moderators decide it; and the way off one's own seat. */
export class RoomSeats implements LiveRoomSeats {
  constructor(
    private readonly room: LiveRoomContext,
    private readonly rights: Pick<LiveRoomRights, 'isSelfSeat' | 'canToggleSeatMute'>,
    private readonly actions: Pick<RoomActions, 'run'>,
    private readonly feed: Pick<RoomFeed, 'addOwnNotice'>,
  ) {}

  async downSeat(seat: LiveRoomSeatData): Promise<boolean> {
    const { room, rights } = this
    const isOwn = rights.isSelfSeat(seat)
    if (!isOwn && !rights.canToggleSeatMute(seat)) return false
    return this.actions.run({
      key: keyOf('down', seat),
      edit: () => this.#tell(this.#empty(seat), seat, isOwn ? '' : '已被抱下麦'),
      command: () => room.session.commands.downSeat(seat),
      fallback: isOwn ? '当前环境未开启下麦链路' : '当前环境未开启抱下麦链路',
    })
  }

  async toggleSeatMute(seat: LiveRoomSeatData): Promise<boolean> {
    const { commands } = this.room.session
    if (!this.rights.canToggleSeatMute(seat)) return false
    const isMuted = seat.status === 'muted'
    const status = isMuted ? 'occupied' : 'muted'
    const edit = () =>
      editRoom(this.room, (room) =>
        seatsOf(room).some(isAt(seat))
          ? { room: room.changeSeats((other) => (isAt(seat)(other) ? { ...other, status } : other)) }
          : undefined,
      )
    return this.actions.run({
      key: keyOf('mute', seat),
      edit: () => this.#tell(edit(), seat, isMuted ? '已被管理员开麦' : '已被管理员闭麦'),
      command: () => (isMuted ? commands.unmuteSeat(seat) : commands.muteSeat(seat)),
      fallback: '当前环境未开启麦位静音链路',
    })
  }

  #empty(target: LiveRoomSeatData): Undo | undefined {
    const isOwn = this.rights.isSelfSeat(target)
    return editRoom(this.room, (room, { selfRole }) => {
      if (!seatsOf(room).some(isAt(target))) return undefined
      return {
        room: room.changeSeats((seat) => (isAt(target)(seat) ? emptied(seat) : seat)),
        ...(isOwn && {
          clearSelfSeatIndex: true,
          selfMicApplyStatus: '',
          selfRole: selfRole === 'speaker' ? 'audience' : selfRole,
        }),
      }
    })
  }

  #tell(undo: Undo | undefined, seat: LiveRoomSeatData, what: string): Undo | undefined {
    if (!undo || what === '') return undo
    const name = nameOf(seat)
    const takeBack = this.feed.addOwnNotice(`${name} ${what}`, name, this.room.state.roomId)
    return () => {
      takeBack()
      undo()
    }
  }
}

const keyOf = (action: string, { seatIndex, userId }: LiveRoomSeatData) =>
  `${action}:${seatIndex}:${userId.trim()}`

const isAt =
  ({ seatIndex }: LiveRoomSeatData) =>
  (seat: LiveRoomSeatData) =>
    seat.seatIndex === seatIndex

const nameOf = (seat: LiveRoomSeatData): string =>
  nameOnSeat(seat) || (seat.isHost ? '主持位' : `${seat.seatIndex}号麦`)

const emptied = ({ seatId, seatIndex, isHost, showMoonDecoration }: LiveRoomSeatData): LiveRoomSeatData => ({
  ...emptySeat,
  seatId,
  seatIndex,
  isHost,
  showMoonDecoration,
  heatText: '0',
})
