import { Device } from '../lib_base/service/device'
import { hostOf } from '../lib_base/util/url'
import { backEndOrigin } from '../platform/host/back_end_origin'
import { ApiPaths } from './api_paths'

const defaultAppId = 'com.norv.veltrano'

/** Tells web pages inside the app who is signed in. */
export const webAuthCookieName = 'vt_app_token'

/** An id as one segment of a path, unchanged but for its encoding. */
function segment(id: string): string {
  // A URL parser would take a segment of dots, encoded once or not at all, as a step up or none.
  if (id === '.' || id === '..') return id.replaceAll('.', '%252E')
  return encodeURIComponent(wellFormed(id))
}

function queryValue(text: string): string {
  return encodeURIComponent(wellFormed(text))
    .replace(/[!*'()]/g, (mark) => `%${mark.charCodeAt(0).toString(16).toUpperCase()}`)
    .replaceAll('%20', '+')
}

/** Half a surrogate pair can't be encoded. */
const wellFormed = (text: string) => text.replace(/\p{Surrogate}/gu, '\uFFFD')

const withId = (path: string, id: string) => `${path}/${segment(id)}`
const withTrimmedId = (path: string, id: string) => withId(path, id.trim())
const withOptionalQuery = (path: string, name: string, id = '') =>
  id.trim() === '' ? path : `${path}?${name}=${queryValue(id.trim())}`

const room = (rest: string) => (roomId: string) => withTrimmedId(ApiPaths.liveRooms.all, roomId) + rest
const order = (rest: string) => (orderId: string) => withTrimmedId(ApiPaths.orders.all, orderId) + rest
const refund = (rest: string) => (orderId: string, refundId: string) =>
  withTrimmedId(order('/refunds')(orderId), refundId) + rest
const inviteOrder = (rest: string) => (id: string) => withTrimmedId(ApiPaths.inviteOrders.all, id) + rest
const post = (rest: string) => (postId: string) => withId(ApiPaths.dynamics.all, postId) + rest
const logTask = (rest: string) => (taskId: string) =>
  withTrimmedId(ApiPaths.userLogUpload.tasks, taskId) + rest

/** A page that belongs to the installed app. */
const forApp = (path: string, appId: string) => (appId.trim() === '' ? path : withTrimmedId(path, appId))

/** Where the back end is, and the paths that carry ids. */
export class AppApiConfig {
  static readonly apiOrigin = backEndOrigin

  static resolveUri(path: string): URL {
    const origin = AppApiConfig.apiOrigin.trim()
    return new URL(path.replace(/^\//, ''), origin.endsWith('/') ? origin : `${origin}/`)
  }
  static resolveUrl(path: string): string {
    return AppApiConfig.resolveUri(path).href
  }

  /** The hosts that get the signed-in user's cookie when the page opens: its own and the back end's. */
  static resolveWebAuthCookieDomainsForUrl(url: string): readonly string[] {
    const hosts = [hostOf(url), hostOf(AppApiConfig.apiOrigin)]
    return [...new Set(hosts)].filter((host) => host !== '')
  }

  /** By which the back end knows the app. */
  static get currentAppId(): string {
    return Device.getPackageName || defaultAppId
  }

  static get appConfigPath(): string {
    return forApp(ApiPaths.app.config, AppApiConfig.currentAppId)
  }

  // Agreement pages
  static privacyPolicyPathForAppId = (appId: string) => forApp('/privacyPolicy', appId)
  static userAgreementPathForAppId = (appId: string) => forApp('/userAgreement', appId)
  static payAgreementPathForAppId = (appId: string) => forApp('/payAgreement', appId)
  static companionCodeOfConductPathForAppId = (appId: string) => forApp('/companionCodeOfConduct', appId)
  static get privacyPolicyPath(): string {
    return AppApiConfig.privacyPolicyPathForAppId(AppApiConfig.currentAppId)
  }
  static get userAgreementPath(): string {
    return AppApiConfig.userAgreementPathForAppId(AppApiConfig.currentAppId)
  }
  static get payAgreementPath(): string {
    return AppApiConfig.payAgreementPathForAppId(AppApiConfig.currentAppId)
  }
  static get companionCodeOfConductPath(): string {
    return AppApiConfig.companionCodeOfConductPathForAppId(AppApiConfig.currentAppId)
  }
  static get privacyPolicyUrl(): string {
    return AppApiConfig.resolveUrl(AppApiConfig.privacyPolicyPath)
  }
  static get userAgreementUrl(): string {
    return AppApiConfig.resolveUrl(AppApiConfig.userAgreementPath)
  }
  static get payAgreementUrl(): string {
    return AppApiConfig.resolveUrl(AppApiConfig.payAgreementPath)
  }
  static get companionCodeOfConductUrl(): string {
    return AppApiConfig.resolveUrl(AppApiConfig.companionCodeOfConductPath)
  }

  // Voice rooms
  static liveRoomSnapshotPath = room('')
  static liveRoomJoinPath = room('/join')
  static liveRoomLeavePath = room('/leave')
  static liveRoomHeartbeatPath = room('/heartbeat')
  static liveRoomRtcTokenPath = room('/rtc/token')
  static liveRoomRankingPath = room('/rankings')
  static liveRoomMessagePath = room('/messages')
  static liveRoomGiftSendPath = room('/gifts/send')
  static liveRoomMicApplyPath = room('/mic/apply')
  static liveRoomMicApplyCancelPath = room('/mic/apply/cancel')
  static liveRoomMicApprovePath = room('/mic/apply/approve')
  static liveRoomMicRejectPath = room('/mic/apply/reject')
  static liveRoomSeatUpPath = room('/seat/up')
  static liveRoomSeatDownPath = room('/seat/down')
  static liveRoomSeatMutePath = room('/seat/mute')
  static liveRoomSeatUnmutePath = room('/seat/unmute')
  static liveRoomUserKickPath = room('/users/kick')
  static liveRoomUserBlacklistPath = room('/users/blacklist')
  static liveRoomOpenPath = room('/open')
  static liveRoomClosePath = room('/close')
  static liveRoomSettingsPath = room('/settings')

  // Service orders
  static orderDetailPath = order('')
  static orderAcceptPath = order('/accept')
  static orderCancelPath = order('/cancel')
  static orderCompleteRequestPath = order('/complete-request')
  static orderConfirmCompletePath = order('/confirm-complete')
  static orderReviewsPath = order('/reviews')
  static orderBuyerReviewPath = order('/reviews/buyer')
  static orderRefundsPath = order('/refunds')
  static orderRefundApprovePath = refund('/approve')
  static orderRefundRejectPath = refund('/reject')
  static orderRefundSupportPath = refund('/support')
  static orderReviewTagOptionsPath = (skillId?: string) =>
    withOptionalQuery(ApiPaths.orders.reviewTagOptions, 'skillId', skillId)

  // Invite orders
  static inviteOrderDetailPath = inviteOrder('')
  static inviteOrderBidPath = inviteOrder('/bids')
  static inviteOrderCancelPath = inviteOrder('/cancel')
  static inviteOrderSelectCompanionPath = inviteOrder('/select-companion')

  // Companions
  static companionSpacePath = (userId: string) => `${withTrimmedId(ApiPaths.users.all, userId)}/space`
  static companionSpaceSkillsPath = (userId: string) => `${AppApiConfig.companionSpacePath(userId)}/skills`
  static companionManageSkillPath = (companionSkillId: string) =>
    withTrimmedId(ApiPaths.companions.skills, companionSkillId)
  static companionManageSkillSubmitPath = (companionSkillId: string) =>
    `${AppApiConfig.companionManageSkillPath(companionSkillId)}/submit`
  static companionManageSkillTemplatePath = (catalogSkillId: string) =>
    `${ApiPaths.companions.skills}/template?catalogSkillId=${queryValue(catalogSkillId.trim())}`
  static companionManageScorePath = (companionSkillId?: string) =>
    withOptionalQuery(ApiPaths.companions.score, 'companionSkillId', companionSkillId)
  static companionOnboardingQuestionCheckPath = (questionId: string) =>
    `${withId(ApiPaths.companions.onboardingQuestions, questionId)}/check`

  // Posts and social relations
  static dynamicDetailPath = post('')
  static dynamicCommentsPath = post('/comments')
  static dynamicLikePath = post('/like')
  static userDynamicsPath = (userId: string) => withTrimmedId(`${ApiPaths.dynamics.all}/users`, userId)
  static socialFollowUserPath = (userId: string) => withTrimmedId(ApiPaths.social.follows, userId)
  static blacklistItemPath = (userId: string) => withId(ApiPaths.social.blacklist, userId)

  // Chat and verification
  static imChatInfoPath = (targetId: string) =>
    `${ApiPaths.im.chatInfo}?targetId=${queryValue(targetId)}&targetChannelType=PERSON`
  static imSimpleInfoPath = (targetId: string) => `${ApiPaths.im.simpleInfo}?targetId=${queryValue(targetId)}`
  static realPersonFaceAuthResultPath = (certifyId: string) =>
    `${ApiPaths.safety.faceResult}?certifyId=${queryValue(certifyId)}`

  // Wallet
  static walletDiamondRechargeOrderStatusPath = (orderNumber: string) =>
    withTrimmedId(ApiPaths.wallet.rechargeOrder, orderNumber)
  static walletWithdrawAccountItemPath = (accountId: string) =>
    withId(ApiPaths.wallet.withdrawAccount, accountId)
  static walletWithdrawAccountDefaultPath = (accountId: string) =>
    `${withTrimmedId(ApiPaths.wallet.withdrawAccount, accountId)}/default`
  static walletWithdrawAccountRefreshPath = (id: string) =>
    withId(`${ApiPaths.wallet.withdrawAccount}/refresh`, id)

  // User-log upload
  static userLogUploadTaskPath = logTask('')
  static userLogUploadTaskStartPath = logTask('/start')
  static userLogUploadTaskCompletePath = logTask('/complete')
  static userLogUploadTaskFailPath = logTask('/fail')
}
