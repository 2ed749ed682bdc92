import { EventStream } from '../../lib_base/util/event_stream'
import { asMap, type JsonMap, readText } from '../../lib_base/util/record_reader'
import { fetchEngine } from '../http/http_engine'
import type { OverApp, Shown } from '../outside_app/outside_app'
import { OperatorPage } from './operator_page'
import type { QuickLoginSdk } from './quick_login_sdk'

/** The kit against the sandbox's operator, with the authorisation page drawn here from its configuration. */
export function localQuickLogin(over: OverApp): QuickLoginSdk {
  const events = new EventStream<unknown>()
  let uiConfig: JsonMap = {}
  let number: JsonMap = {}
  let page: Shown | undefined
  let timeoutMs = 0
  const askOperator = async (what: string, body: JsonMap = {}): Promise<JsonMap> => {
    const reply = await fetchEngine.send({
      method: 'POST',
      url: `/api/outside/operator/${what}`,
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      timeoutMs,
    })
    const { code, msg, data } = JSON.parse(reply.body)
    return code === 0 ? { success: true, ...asMap(data) } : { success: false, msg }
  }
  return {
    events,
    async init({ businessId, timeout }) {
      timeoutMs = timeout * 1000
      return { success: businessId !== '' }
    },
    verifyEnable: async () => ({ success: true }),
    async preFetchNumber() {
      number = await askOperator('number')
      return number
    },
    setUiConfig: async (options) => {
      uiConfig = options.uiConfig
    },
    async onePassLogin() {
      const authorise = async () => {
        // The token that was fetched ahead may be used up or too old by now.
        const { token } = await askOperator('number')
        return { ...(await askOperator('authorise', { token })), ydToken: token }
      }
      const confirm = async () => page?.close(await authorise().catch((error) => error))
      const view = () => (
        <OperatorPage
          config={uiConfig}
          maskedNumber={readText(number.maskNumber)}
          onConfirm={confirm}
          onAction={(action) => events.emit({ type: 'widget', action })}
          openLink={over.openLink}
        />
      )
      page = over.show(view, 'sheet')
      const answer = await page?.closed
      if (answer instanceof Error) throw answer
      if (answer === undefined) events.emit({ type: 'login', cancel: true })
      return answer === undefined ? undefined : asMap(answer)
    },
    closeAuthView: async () => page?.close(),
  }
}
