/*
 * Opens pages over the app in place of other apps and turns what they answer into the kits' own
 * results. The sign-in kits made here keep the ID given to `registerApp` and send it along, so
 * registering comes first. Their answers, like that of a WeChat payment, arrive on the kit's
 * `events` once the page has closed, while the call itself has long settled. An Alipay payment
 * instead hands its answer back as the result of the call.
 */
import { EventStream } from '../../lib_base/util/event_stream'
import { localFacePlugin } from '../face_check/local_face_plugin'
import type { PhoneKits } from '../kit/shell_protocol'
import { localQuickLogin } from '../one_click/local_quick_login'
import type { AlipaySdk } from '../payment/payment_sdks'
import type {
  AuthorisationRequest,
  DouyinResponse,
  DouyinSdk,
  QqResponse,
  QqSdk,
  WechatResponse,
} from '../third_party_login/login_sdks'
import { type OverApp, openOutsideApp } from './outside_app'

/** The kits against the sandbox's own pages, which answer as the real apps do. */
export const localKits: { readonly [K in keyof PhoneKits]: (over: OverApp) => PhoneKits[K] } = {
  wechat: localWechat,
  qq: localQq,
  douyin: localDouyin,
  alipay: localAlipay,
  quickLogin: localQuickLogin,
  faceCheck: localFacePlugin,
}

/** Has the user authorise in another app. Who comes back without an answer has cancelled. */
function authorise<Response>(
  over: OverApp,
  app: string,
  appId: string,
  { scope, state }: AuthorisationRequest,
  events: EventStream<Response>,
  cancelled: Response,
): void {
  // Not awaited, so that the kit's call settles while the page is still open. A map from the page
  // is emitted as it came, so the page has to give it the shape of `Response`.
  void openOutsideApp(over, app, { appId, scope, state }).then((answer) =>
    events.emit((answer as Response | undefined) ?? cancelled),
  )
}

function localWechat(over: OverApp): PhoneKits['wechat'] {
  const events = new EventStream<WechatResponse>()
  let registered = ''
  return {
    events,
    async registerApp(appId) {
      registered = appId
      return true
    },
    isInstalled: async () => true,
    async sendAuth(request) {
      // Repeats the request's `state`, so that a listener can match the cancellation to its
      // request.
      const cancelled = { type: 'auth', state: request.state, errCode: -4 } as const
      authorise(over, 'wechat', registered, request, events, cancelled)
      return true
    },
    async pay({ prepayId, sign }) {
      void openOutsideApp(over, 'wechat-pay', { order: prepayId, sign }).then((answer) => {
        // Going back gives no map and so -2; a map without `errCode` gives undefined, which the
        // check below drops.
        const errCode = answer ? answer.errCode : -2
        // Without a code the user has stayed in the other app, and this one never hears of them.
        if (typeof errCode === 'number') events.emit({ type: 'pay', errCode })
      })
      return true
    },
  }
}

function localQq(over: OverApp): QqSdk {
  const events = new EventStream<QqResponse>()
  let registered = ''
  return {
    events,
    async setIsPermissionGranted() {},
    async registerApp(appId) {
      registered = appId
    },
    isQqInstalled: async () => true,
    isTimInstalled: async () => false,
    async login(request) {
      const cancelled = { type: 'login', state: request.state, ret: -2 } as const
      authorise(over, 'qq', registered, request, events, cancelled)
    },
  }
}

function localDouyin(over: OverApp): DouyinSdk {
  const events = new EventStream<DouyinResponse>()
  let registered = ''
  return {
    events,
    async registerApp(appId) {
      registered = appId
    },
    async authorize(request) {
      authorise(over, 'douyin', registered, request, events, { state: request.state, code: -2 })
    },
  }
}

function localAlipay(over: OverApp): AlipaySdk {
  return {
    async registerApp() {},
    async pay(orderString) {
      // "out_trade_no=7&sign=a%2Bb" gives the order "7" and the sign "a+b", which are encoded anew
      // for the page's address.
      const order = new URLSearchParams(orderString)
      const query = { order: order.get('out_trade_no') ?? '', sign: order.get('sign') ?? '' }
      return (await openOutsideApp(over, 'alipay', query)) ?? { resultStatus: '6001', memo: '' }
    },
  }
}
