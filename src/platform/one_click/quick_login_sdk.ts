import type { EventStream } from '../../lib_base/util/event_stream'
import type { JsonMap } from '../../lib_base/util/record_reader'

/** The kit of the operators' one-click sign-in. Its answers are maps whose keys vary, so they stay unread here. */
export interface QuickLoginSdk {
  /** What happens on the authorisation page. */
  readonly events: EventStream<unknown>
  init(options: { businessId: string; timeout: number; debug: boolean }): Promise<JsonMap | undefined>
  verifyEnable(): Promise<JsonMap | undefined>
  preFetchNumber(): Promise<JsonMap | undefined>
  setUiConfig(options: { readonly uiConfig: JsonMap }): Promise<void>
  /** Shows the authorisation page. Answers once the user has confirmed. */
  onePassLogin(options: { readonly animated: boolean }): Promise<JsonMap | undefined>
  closeAuthView(): Promise<void>
}
