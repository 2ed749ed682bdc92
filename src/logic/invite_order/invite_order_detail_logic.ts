import { batch } from '@preact/signals'
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { openPage, openPageInstead } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { Unsent } from '../../lib_base/util/unsent'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import {
  InviteOrderImNotificationCoordinator,
  type InviteOrderRealtimeEvent,
} from '../../manager/invite_order/invite_order_im_notification_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import type { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import type {
  InviteOrderBidResp,
  InviteOrderCancelReason,
  InviteOrderDetailResp,
} from '../../model/invite_order/invite_order_models'
import type { InviteOrderDetailRouteArgs } from '../../model/invite_order/invite_order_route_args'
import type { UserResp } from '../../model/user/user_resp'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { AppInviteOrderApiService } from '../../service/invite_order/app_invite_order_api_service'
import { showProfileEditVoiceSheet } from '../../service/media/voice/profile_voice_sheet'
import { AppOrderCenterApiService } from '../../service/order/order_center_api_service'
import { AppUploadService } from '../../service/upload/app_upload_service'
import { VoiceClipPlayer } from '../common/voice/voice_clip_player'
import { deleteRecording } from '../common/voice/voice_recording'
import { InviteBidding } from './invite_bidding'
import { InviteDeadlines } from './invite_deadlines'
import { asSelected } from './invite_outcome'

export interface InviteOrderDetailOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'user'>
  readonly uploads?: Pick<AppUploadService, 'uploadLocalFile'>
}

const pollMs = 5000

/** Outlives the page: who leaves it with a bid on its way reads when that fails, and comes back. */
const unsentRecordings = new Unsent<ProfileVoiceDraft>(({ localPath }) => void deleteRecording(localPath))

/** One invite order: its publisher watches the bids come in and takes one, companions bid. */
export class InviteOrderDetailLogic extends BaseLogic {
  @reactive accessor detail: InviteOrderDetailResp | undefined
  /** By the server's clock. When it is over, the page goes. */
  @reactive accessor deadline = 0
  /** The bid that is being taken; '' for none. */
  @reactive accessor selectingBidId = ''
  @reactive accessor cancelling = false
  readonly bidding: InviteBidding
  readonly voice: VoiceClipPlayer
  readonly #id: string
  readonly #route: Route
  readonly #service = new AppInviteOrderApiService(this.api)
  readonly #users: Pick<UserManager, 'user'>
  readonly #deadlines = new InviteDeadlines()
  readonly #loads = new SingleFlight<void>()
  readonly #attempts = new Attempts(this)
  #stopPolling: (() => void) | undefined
  #cancelEnd = () => {}

  constructor(
    { inviteOrderId }: InviteOrderDetailRouteArgs,
    route: Route,
    { users, uploads, ...options }: InviteOrderDetailOptions = {},
  ) {
    super(options)
    this.#id = inviteOrderId.trim()
    this.#route = route
    this.#users = users ?? registry.find(UserManager)
    this.voice = this.own(
      new VoiceClipPlayer({ name: '约单抢单语音', failure: '语音播放失败' }, { clock: this.clock }),
    )
    this.bidding = new InviteBidding({
      inviteOrderId: this.#id,
      service: this.#service,
      uploads: uploads ?? new AppUploadService({ api: this.api }),
      page: this,
      refresh: (options) => this.#load({ isFresh: true, ...options }),
    })
  }

  protected override onInit(): void {
    super.onInit()
    this.listen(registry.find(InviteOrderImNotificationCoordinator).events, (event) => this.#hear(event))
    void this.loadDetail()
  }

  get user(): UserResp {
    return this.#users.user
  }

  loadDetail = (): Promise<void> => {
    this.setBusy()
    return this.#load()
  }

  // What the publisher does

  selectBid = async (bid: InviteOrderBidResp): Promise<void> => {
    if (this.selectingBidId !== '') return
    if (bid.id === '') return AppToast.show('抢单记录无效')
    const about = `inviteOrderId=${this.#id} bidId=${bid.id}`
    this.selectingBidId = bid.id
    logger.info(`约单选人开始: ${about} companionUserId=${bid.companionUserId}`)
    try {
      const { id: bidId, companionUserId } = bid
      await this.#service.selectBid({ inviteOrderId: this.#id, bidId, companionUserId })
      logger.info(`约单选人成功: ${about}`)
      this.#tellOrderLists()
      if (!this.isAlive) return
      AppToast.show(`已选中 ${bid.nickname || '该陪玩师'}`)
      await this.#load({ isFresh: true })
    } catch (error) {
      logger.error(`约单选人失败: ${about}`, { error })
      if (this.isAlive) AppToast.show(BaseLogic.resolveErrorMessage(error, '选中陪玩师失败'))
      this.#lookAgain()
    } finally {
      this.selectingBidId = ''
      this.#keepTime()
    }
  }

  cancelOrder = async (reason: InviteOrderCancelReason): Promise<void> => {
    if (this.cancelling) return
    const about = `inviteOrderId=${this.#id}`
    this.cancelling = true
    logger.info(`约单取消开始: ${about} reason=${reason}`)
    try {
      await this.#service.cancel(this.#id, reason)
      logger.info(`约单取消成功: ${about}`)
      this.#tellOrderLists()
      if (!this.isAlive) return
      AppToast.show('约单已取消')
      await this.#load({ isFresh: true })
    } catch (error) {
      logger.error(`约单取消失败: ${about} reason=${reason}`, { error })
      // Who has left meanwhile is told, too: they take it that their diamonds come back.
      AppToast.show(BaseLogic.resolveErrorMessage(error, '取消约单失败'))
      this.#lookAgain()
    } finally {
      this.cancelling = false
    }
  }

  // What companions do

  /** A recording that couldn't be sent is there again. */
  bidByVoice = async (): Promise<void> => {
    const bid = this.#ownBid
    const { media } = this.voice
    const before = unsentRecordings.find(bid)
    const result = await showProfileEditVoiceSheet(this.#route, { draft: before, media })
    if (!result?.confirmed) return
    const { draft } = result
    if (!draft) return unsentRecordings.forget(before)
    unsentRecordings.keep(bid, draft)
    if (this.isAlive && (await this.bidding.submitVoice(draft))) unsentRecordings.forget(draft)
  }

  get #ownBid(): readonly string[] {
    return [this.user.userId, this.#id]
  }

  /** The chat finds out by itself whatever isn't known of the publisher yet. */
  openRequesterChat = async (): Promise<void> => {
    const targetUserId = this.detail?.summary.requesterUserId ?? ''
    if (targetUserId === '') return AppToast.show('缺少聊天对象，暂时无法打开会话')
    const profile = registry.tryFind(ImProfileStore)?.getCachedProfile(targetUserId)
    await openPage('/chat/detail', new ImChatRouteArgs({ targetUserId, profile }))
  }

  // What both do

  toggleVoice = ({ id: key, voiceUrl: source = '', voiceDurationSeconds }: InviteOrderBidResp): void => {
    if (source === '') AppToast.show('语音介绍不存在')
    else void this.voice.toggle({ key, source, seconds: voiceDurationSeconds })
  }

  openServiceOrder = async (): Promise<void> => {
    const serviceOrderId = this.detail?.normalizedServiceOrderId
    if (!serviceOrderId) return
    await openPage('/orders/detail', { serviceOrderId })
    // The order may have been completed or paid back on that page.
    if (this.isAlive) void this.#load({ isSilent: true })
  }

  publishAgain = async (): Promise<void> => {
    const { skillId, levelOneId, levelTwoId } = this.detail?.summary ?? {}
    const chosen = { initialSkillId: skillId, initialLevelOneId: levelOneId, initialLevelTwoId: levelTwoId }
    await openPageInstead(
      '/invite-order/create',
      { ...chosen, source: 'invite-order-detail:republish' },
      this.#route,
    )
  }

  // Keeping up with the order

  #hear({ type, inviteOrderId, serviceOrderId }: InviteOrderRealtimeEvent): void {
    if (inviteOrderId.trim() !== this.#id) return
    logger.info(`约单详情收到约单实时事件，触发刷新: inviteOrderId=${this.#id} type=${type}`)
    const isSelected = type === 'bidSelected'
    if (isSelected && this.detail) {
      // An answer that is on its way may not know of it.
      this.#attempts.cancel()
      this.#show(asSelected(this.detail, serviceOrderId))
    }
    void this.#load({ isSilent: true, isFresh: isSelected })
  }

  /** One answer at a time serves all who ask. With `isFresh` one that was asked for earlier isn't enough. */
  async #load({ isSilent = false, isFresh = false } = {}): Promise<void> {
    try {
      if (isFresh && this.#loads.isRunning()) await this.#loads.run(this.#fetch).catch(() => {})
      await this.#loads.run(this.#fetch)
    } catch (error) {
      if (isSilent || !this.isAlive) return
      this.setFailed(error, '加载约单详情失败')
    }
  }

  readonly #fetch = async (): Promise<void> => {
    const attempt = this.#attempts.begin()
    const detail = await this.#service.fetchDetail(this.#id)
    if (attempt.isCurrent) this.#show(detail)
  }

  #show(answer: InviteOrderDetailResp): void {
    const { bids, myBid, summary } = answer
    const isOwn = ({ companionUserId }: InviteOrderBidResp) => companionUserId === this.user.userId
    // What isn't listed any more has been taken back, unless there are more than the list holds.
    const change = summary.bidCount > bids.length ? {} : ({ status: 'canceled' } as const)
    const before = this.detail?.bids.map((bid) => bid.copyWith(change)) ?? []
    const detail = answer.copyWith(
      summary.isOpen
        ? { bids: inPlace([...before, ...bids]) }
        : // A companion's own bid may stand only among the others.
          { myBid: myBid ?? bids.find(isOwn) },
    )
    const canNeverBid = detail.myBid !== undefined || !detail.summary.isOpen
    if (canNeverBid) unsentRecordings.forget(unsentRecordings.find(this.#ownBid))
    batch(() => {
      this.detail = detail
      this.deadline = this.#deadlines.of(detail, this.serverNow)
      this.setIdle()
    })
    this.#keepTime()
  }

  /** While the order is open it is looked after, and its time runs. */
  #keepTime(): void {
    this.#cancelEnd()
    if (!this.isAlive) return
    if (!this.detail?.summary.isOpen) {
      this.#stopPolling?.()
      this.#stopPolling = undefined
      return
    }
    this.#stopPolling ??= this.every(pollMs, () => void this.#load({ isSilent: true }))
    const left = this.detail.remainingSeconds < 1 ? 0 : Math.max(0, this.deadline - this.serverNow)
    this.#cancelEnd = this.after(left, () => {
      // Who takes a bid in the last second sees what comes of it.
      if (this.selectingBidId !== '') return
      this.#route.close()
      AppToast.show('抢单时间已结束')
    })
  }

  /** The pages below this one hear of each order that the back end tells of. */
  #tellOrderLists(): void {
    void new AppOrderCenterApiService(this.api).fetchDetail(this.#id).catch(() => {})
  }

  /** After a failure: another phone may have been first, or only the answer was lost. */
  #lookAgain(): void {
    this.#tellOrderLists()
    if (this.isAlive) void this.#load({ isSilent: true, isFresh: true })
  }
}

/** Each bid stays where it first stood, whatever comes or goes: a tap takes the companion whom the user has seen there. */
const inPlace = (bids: readonly InviteOrderBidResp[]): readonly InviteOrderBidResp[] => [
  ...new Map(bids.map((bid) => [bid.id, bid])).values(),
]
