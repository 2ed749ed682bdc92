import { untracked } from '@preact/signals'
import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CallRouteArgs, CallSessionEntrySource } from '../../model/call/call_route_args'
import type { MediaFloatingOverlayService } from '../media/media_floating_overlay_service'
import type { CallSession } from './call_session'
import { callMiniOverlayData } from './call_texts'

export interface CallWindowParts {
  readonly floating: MediaFloatingOverlayService
  readonly openPage: (args: CallRouteArgs) => Route
}

/** Where a call shows: on its page, or on the small card above all others. */
export class CallWindow extends Lifetime {
  @reactive accessor isMinimized = false
  #page: Route | undefined

  constructor(
    private readonly call: CallSession,
    private readonly parts: CallWindowParts,
  ) {
    super()
    this.own(() => parts.floating.hide('call'))
    this.effect(() => {
      if (!this.isMinimized) return
      const data = callMiniOverlayData(call)
      untracked(() => parts.floating.updateCall(data))
    })
  }

  show(entrySource: CallSessionEntrySource): void {
    const { mediaMode, peerProfile: profile, peerUserId: targetUserId } = this.call
    this.isMinimized = false
    this.parts.floating.hide('call')
    const page = this.own(this.parts.openPage({ targetUserId, profile, mediaMode, entrySource }))
    this.#page = page
    void page.closed.then(() => {
      // A page that replaced all others has closed the call's, too: without it nobody could hang up.
      if (this.isAlive && this.#page === page) this.show(entrySource)
    })
  }

  /** Something else stands above the call's page. */
  get isCovered(): boolean {
    return this.#page?.isOnTop === false
  }

  minimize = (): void => {
    if (!this.isAlive || this.isMinimized) return
    const { floating } = this.parts
    if (!floating.showCall(callMiniOverlayData(this.call), this.restore)) {
      AppToast.show('暂时无法最小化通话')
      return
    }
    this.isMinimized = true
    const page = this.#page
    this.#page = undefined
    this.disown(page)
  }

  restore = (): void => {
    if (this.isAlive && this.isMinimized) this.show('miniOverlay')
  }
}
