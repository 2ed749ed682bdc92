import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import {
  type ChatGiftItem,
  ChatGiftListResp,
  ChatGiftScene,
  type SendChatGiftReq,
  SendChatGiftResp,
} from '../../model/gift/chat_gift_models'

const sendFailed = '送礼失败，请稍后重试'

/** The gifts of a scene, and sending one outside voice rooms. Each call fails with a text for the user. */
export class AppChatGiftApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  async fetchGiftList(scene: string): Promise<readonly ChatGiftItem[]> {
    const giftScene = ChatGiftScene.normalize(scene)
    logger.info(`聊天礼物列表加载开始: giftScene=${giftScene}`)
    const queryParameters = { scene: giftScene }
    const result = await this.api.getTyped(ApiPaths.gifts.list, ChatGiftListResp.fromJson, {
      queryParameters,
    })
    if (result.code !== 0 || !result.data) {
      logger.error(`聊天礼物列表加载失败: giftScene=${giftScene}`)
      throw new ApiFailure(result.code, resolveErrorMessage(result.msg ?? '', '加载礼物失败'))
    }
    const { gifts } = result.data
    logger.info(`聊天礼物列表加载成功: giftScene=${giftScene} count=${gifts.length}`)
    return gifts
  }

  async sendGift(request: SendChatGiftReq): Promise<SendChatGiftResp> {
    const { giftId, receiverId, quantity, giftScene } = request
    const facts = `giftId=${giftId} receiverId=${receiverId} quantity=${quantity}`
    logger.info(`聊天送礼开始: ${facts} giftScene=${giftScene}`)
    const result = await this.api.postTyped(ApiPaths.gifts.send, SendChatGiftResp.fromJson, {
      data: request.toJson(),
    })
    const { code, data, msg } = result
    if (code !== 0 || !data) {
      logger.error(`聊天送礼失败: ${facts}`)
      throw new ApiFailure(code, resolveErrorMessage(msg ?? '', sendFailed))
    }
    if (!data.success) {
      logger.error(`聊天送礼业务失败: ${facts}`)
      throw new ApiFailure(code, sendFailed)
    }
    logger.info(`聊天送礼成功: ${facts} remainingDiamonds=${data.remainingDiamonds ?? '-'}`)
    return data
  }
}
