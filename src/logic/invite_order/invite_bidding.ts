import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import { InviteBidType, type InviteOrderBidCreateReq } from '../../model/invite_order/invite_order_models'
import type { AppInviteOrderApiService } from '../../service/invite_order/app_invite_order_api_service'
import type { AppUploadService } from '../../service/upload/app_upload_service'

interface BiddingParts {
  readonly inviteOrderId: string
  readonly service: Pick<AppInviteOrderApiService, 'bid'>
  readonly uploads: Pick<AppUploadService, 'uploadLocalFile'>
  readonly page: { readonly isAlive: boolean }
  /** Shows what became of the order. */
  readonly refresh: (options?: { readonly isSilent: boolean }) => Promise<void>
}

/** How a companion offers to do what an order asks for: one bid at a time. */
export class InviteBidding {
  /** What is being sent. */
  @reactive accessor submitting: InviteBidType | undefined
  /** What was written, for another try when it couldn't be sent. */
  text = ''

  constructor(private readonly parts: BiddingParts) {}

  /** The back end says for the companion what their skill's introduction says. */
  submitQuick = async (): Promise<void> => {
    await this.#submit('quick', async () => ({}))
  }

  async submitText(text: string): Promise<void> {
    const message = text.trim()
    this.text = message
    if (message === '') AppToast.show('请输入抢单内容')
    else await this.#submit('text', async () => ({ message }))
  }

  /** True when the bid is there, and nobody needs the recording any more. */
  async submitVoice(draft: ProfileVoiceDraft): Promise<boolean> {
    if (!draft.hasValue) {
      AppToast.show('请先录制抢单语音')
      return false
    }
    return this.#submit('voice', async () => ({
      voiceUrl: draft.remoteUrl.trim() || (await this.#upload(draft)),
      voiceDurationSeconds: draft.durationSeconds,
    }))
  }

  /** What a bid says may take a while to prepare; no other is sent meanwhile. */
  async #submit(
    bidType: InviteBidType,
    prepare: () => Promise<Omit<InviteOrderBidCreateReq, 'bidType'>>,
  ): Promise<boolean> {
    const { inviteOrderId, service, page, refresh } = this.parts
    if (this.submitting) return false
    this.submitting = bidType
    try {
      await service.bid(inviteOrderId, { bidType, ...(await prepare()) })
      if (page.isAlive) {
        AppToast.show('抢单成功')
        await refresh()
      }
      return true
    } catch (error) {
      logger.error(`约单详情抢单失败: inviteOrderId=${inviteOrderId} bidType=${InviteBidType[bidType]}`, {
        error,
      })
      // Who has left meanwhile is told, too: they take it that they have bid.
      AppToast.show(resolveErrorMessage(error, '抢单失败'))
      // The order may have ended meanwhile, or only the answer was lost.
      if (page.isAlive) void refresh({ isSilent: true })
      return false
    } finally {
      this.submitting = undefined
    }
  }

  async #upload({ localPath, mimeType }: ProfileVoiceDraft): Promise<string> {
    const { inviteOrderId, uploads } = this.parts
    const options = { mimeType, traceId: `${inviteOrderId}_invite_bid_voice` }
    const { accessUrl } = await uploads.uploadLocalFile(localPath, 'voiceSignature', options)
    if (accessUrl.trim() === '') throw new Error('语音上传失败，请重新录制')
    return accessUrl.trim()
  }
}
