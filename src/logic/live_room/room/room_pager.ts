import { reactive } from '../../../lib_base/controller/reactive'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import { buildLiveRoomEntryPreviewRoom } from '../../../model/live_room/room/live_room_entry_preview'
import { LiveRoomMockData } from '../../../model/live_room/room/live_room_mock_data'
import { LiveRoomTypeRegistry } from '../../../model/live_room/room/live_room_type'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import type { LiveRoomPager } from '../live_room'
import type { LiveRoomStateChange, LiveRoomStateFollower } from '../live_room_context'
import { isTerminalEntryError } from './room_entry'

/** The rooms that one has been to since entering the first, and the way from one to another. */
export class RoomPager implements LiveRoomPager, LiveRoomStateFollower {
  @reactive accessor rooms: readonly LiveRoomViewData[]
  @reactive accessor currentIndex = 0
  @reactive accessor isJump = true
  @reactive accessor isSwitchPanelOpen = false
  /** Rooms of which the back end has told nothing yet. */
  readonly #previews = new Set<string>()
  /** A jump that leads back if the other room lets nobody in. */
  #jump: { readonly sourceRoomId: string; readonly targetRoomId: string } | undefined

  constructor(
    { roomId, initialRoomType = 'unknown', initialPreviewRoom }: LiveRoomRouteArgs,
    /** Another room is on the screen now, and has to be entered. */
    private readonly onRoomChanged: () => void,
    /** The rooms that are there without a back end. */
    rooms: readonly LiveRoomViewData[] = [],
  ) {
    const tagText =
      initialRoomType === 'unknown' ? '连接中' : LiveRoomTypeRegistry.resolve(initialRoomType).displayName
    const known = {
      roomId,
      roomName: '语音厅',
      roomType: initialRoomType,
      coverUrl: '',
      heatText: '0',
      tagText,
    }
    const isThis = ({ summary }: LiveRoomViewData) => summary.roomId === roomId
    const room = rooms.find(isThis) ?? initialPreviewRoom ?? buildLiveRoomEntryPreviewRoom(known)
    this.rooms = rooms.some(isThis) ? rooms : [...rooms, room]
    this.currentIndex = this.rooms.indexOf(room)
    this.#previews.add(room.summary.roomId)
  }

  get currentRoom(): LiveRoomViewData {
    return this.rooms[this.currentIndex]!
  }

  isPreview(roomId: string): boolean {
    return this.#previews.has(roomId)
  }

  roomOf(roomId: string): LiveRoomViewData | undefined {
    return this.rooms.find(({ summary }) => summary.roomId === roomId)
  }

  /** A room that one hasn't been to isn't kept. */
  keep(room: LiveRoomViewData, { isWhole = false } = {}): void {
    const { roomId } = room.summary
    if (isWhole) this.#previews.delete(roomId)
    this.rooms = this.rooms.map((other) => (other.summary.roomId === roomId ? room : other))
  }

  onVerticalPageChanged(index: number): void {
    if (!this.rooms[index]) return
    this.isSwitchPanelOpen = false
    this.isJump = false
    this.currentIndex = index
    this.onRoomChanged()
  }

  async openRoom(roomId: string): Promise<void> {
    this.isSwitchPanelOpen = false
    const sourceRoomId = this.currentRoom.summary.roomId
    if (roomId === sourceRoomId) return
    this.#jump = { sourceRoomId, targetRoomId: roomId }
    const isNew = !this.roomOf(roomId)
    if (isNew) this.#add(roomId)
    this.isJump = isNew
    this.currentIndex = this.rooms.findIndex(({ summary }) => summary.roomId === roomId)
    this.onRoomChanged()
  }

  #add(roomId: string): void {
    const { recentRooms, recommendedRooms } = this.currentRoom.switchPanelData
    const summary = [...recentRooms, ...recommendedRooms].find((known) => known.roomId === roomId)
    if (summary) this.#previews.add(roomId)
    const room = summary
      ? buildLiveRoomEntryPreviewRoom({ ...summary, roomType: summary.preferredType })
      : LiveRoomMockData.buildUnavailableRoom(
          roomId,
          this.rooms.map((room) => room.summary),
        )
    this.rooms = [...this.rooms, room]
  }

  toggleSwitchPanel(): void {
    this.isSwitchPanelOpen = !this.isSwitchPanelOpen
  }

  closeSwitchPanel(): void {
    this.isSwitchPanelOpen = false
  }

  beforeRoom({ next }: LiveRoomStateChange): boolean {
    const jump = this.#jump
    const enteredId = next.snapshot?.roomId
    if (enteredId !== undefined) {
      if (enteredId === jump?.targetRoomId) this.#jump = undefined
      return false
    }
    const error = next.lastErrorMessage.trim()
    const isRefused = jump?.targetRoomId === this.currentRoom.summary.roomId && isTerminalEntryError(error)
    if (!jump || !isRefused) return false
    this.#jump = undefined
    this.isSwitchPanelOpen = false
    this.isJump = true
    this.currentIndex = this.rooms.findIndex(({ summary }) => summary.roomId === jump.sourceRoomId)
    const isClosed = error.includes('已关播') || error.includes('房间不存在')
    AppToast.show(isClosed ? '房间已关播，暂时无法进入' : error)
    this.onRoomChanged()
    return true
  }
}
