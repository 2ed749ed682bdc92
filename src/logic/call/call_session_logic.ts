import { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import type { Route } from '../../lib_base/routers/route'
import { CallSessionManager } from '../../manager/call/call_session_manager'

/** The page of the call that is on when it opens. */
export class CallSessionLogic extends BaseLogic {
  readonly call = registry.find(CallSessionManager).call

  constructor(private readonly route: Route) {
    super({ viewState: 'idle' })
    this.own(route.interceptBack(this.goBack))
  }

  /** The call may have ended while its page was on its way. */
  protected override onReady(): void {
    if (!this.call?.isAlive) this.route.close()
  }

  /** A call that rings is refused; any other goes on beside what the user does next. */
  readonly goBack = (): boolean => {
    const { call } = this
    if (!call?.isAlive) return false
    if (call.phase === 'incoming') call.hangUp()
    else call.window.minimize()
    return true
  }
}
