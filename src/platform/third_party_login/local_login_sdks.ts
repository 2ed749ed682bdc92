import { EventStream } from '../../lib_base/util/event_stream'
import { openOutsideApp, type ShowOver } from '../outside_app/outside_app'
import type {
  AuthorisationRequest,
  DouyinResponse,
  DouyinSdk,
  QqResponse,
  QqSdk,
  WechatResponse,
  WechatSdk,
} from './login_sdks'

/** The three kits against the sandbox's own pages, which answer with the same events as the real apps. */
export function localLoginSdks(show: ShowOver) {
  return { wechat: localWechat(show), qq: localQq(show), douyin: localDouyin(show) }
}

/** Who comes back without an answer has cancelled. */
function authorise<Response>(
  show: ShowOver,
  app: string,
  appId: string,
  { scope, state }: AuthorisationRequest,
  responses: EventStream<Response>,
  cancelled: Response,
): void {
  void openOutsideApp(show, app, { appId, scope, state }).then((answer) =>
    responses.emit((answer as Response | undefined) ?? cancelled),
  )
}

function localWechat(show: ShowOver): WechatSdk {
  const responses = new EventStream<WechatResponse>()
  let registered = ''
  return {
    responses,
    async registerApp(appId) {
      registered = appId
      return true
    },
    isInstalled: async () => true,
    async sendAuth(request) {
      const cancelled = { type: 'auth', state: request.state, errCode: -4 } as const
      authorise(show, 'wechat', registered, request, responses, cancelled)
      return true
    },
  }
}

function localQq(show: ShowOver): QqSdk {
  const responses = new EventStream<QqResponse>()
  let registered = ''
  return {
    responses,
    async setIsPermissionGranted() {},
    async registerApp(appId) {
      registered = appId
    },
    isQqInstalled: async () => true,
    isTimInstalled: async () => false,
    async login(request) {
      const cancelled = { type: 'login', state: request.state, ret: -2 } as const
      authorise(show, 'qq', registered, request, responses, cancelled)
    },
  }
}

function localDouyin(show: ShowOver): DouyinSdk {
  const responses = new EventStream<DouyinResponse>()
  let registered = ''
  return {
    responses,
    async registerApp(appId) {
      registered = appId
    },
    async authorize(request) {
      authorise(show, 'douyin', registered, request, responses, { state: request.state, code: -2 })
    },
  }
}
