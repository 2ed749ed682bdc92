import { BaseLogic } from './base_logic'
import { reactive } from './reactive'
import { RefreshController } from './refresh_controller'

/** The base of controllers of lists that refresh and load more. The pages themselves are kept by a `PagedList`. */
export abstract class BaseRefreshListLogic extends BaseLogic {
  readonly refreshController = new RefreshController()
  /** Why the last page couldn't be loaded; '' when nothing failed. */
  @reactive accessor lastLoadFailedMessage = ''

  setLastLoadFailedMessage(message: string): void {
    this.lastLoadFailedMessage = message.trim()
  }

  clearLastLoadFailedMessage(): void {
    this.lastLoadFailedMessage = ''
  }
}
