import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { appNavigator } from '../../lib_base/routers/navigator'
import type { CallMiniOverlayData } from '../../model/call/call_mini_overlay_data'
import type { LiveRoomMiniEntryData } from '../../model/live_room/live_room_route_args'

export type MediaFloatingKind = 'liveRoom' | 'call'

interface FloatingLiveRoom {
  readonly kind: 'liveRoom'
  /** New for each window, and the same while one window only shows other data. */
  readonly id: number
  readonly data: LiveRoomMiniEntryData
  readonly onClose: () => void
  readonly onRestore: () => void
}

interface FloatingCall {
  readonly kind: 'call'
  readonly id: number
  readonly data: CallMiniOverlayData
  readonly onTap: () => void
}

/** The one small window above all pages: a minimised voice room or a minimised call. */
export class MediaFloatingOverlayService {
  @reactive accessor shown: FloatingLiveRoom | FloatingCall | undefined
  #lastId = 0

  constructor(private readonly hasScreen: () => boolean = () => appNavigator.topPage !== undefined) {}

  get visibleKind(): MediaFloatingKind | undefined {
    return this.shown?.kind
  }

  /** Takes the place of whatever is shown. False when there is no screen to show it on. */
  showLiveRoom(data: LiveRoomMiniEntryData, onClose: () => void, onRestore: () => void): boolean {
    this.hide()
    if (!this.hasScreen()) {
      logger.warning(`语音房悬浮球展示失败: overlay 不可用 roomId=${data.roomId}`)
      return false
    }
    this.shown = { kind: 'liveRoom', id: ++this.#lastId, data, onClose, onRestore }
    logger.info(`语音房悬浮球展示成功: roomId=${data.roomId}`)
    return true
  }

  /** A card that is shown already only gets the new data. */
  showCall(data: CallMiniOverlayData, onTap: () => void): boolean {
    if (!this.hasScreen()) {
      logger.warning(`通话悬浮卡展示失败: overlay 不可用 displayName=${data.displayName}`)
      return false
    }
    if (this.visibleKind === 'call') {
      this.updateCall(data)
      return true
    }
    this.hide()
    this.shown = { kind: 'call', id: ++this.#lastId, data, onTap }
    logger.info(`通话悬浮卡展示成功: displayName=${data.displayName} mediaMode=${data.mediaMode}`)
    return true
  }

  updateLiveRoom(data: LiveRoomMiniEntryData): void {
    if (this.shown?.kind === 'liveRoom') this.shown = { ...this.shown, data }
  }

  updateCall(data: CallMiniOverlayData): void {
    if (this.shown?.kind === 'call') this.shown = { ...this.shown, data }
  }

  /** With a kind, only when that kind is shown. */
  hide(kind?: MediaFloatingKind): void {
    if (!this.shown || (kind && kind !== this.shown.kind)) return
    this.shown = undefined
    logger.info('媒体悬浮层已关闭')
  }

  close(): void {
    this.hide()
  }
}
