/*
 * Loads the gifts on offer in a scene and sends a gift to another user. Both calls go through
 * answerOf, but sending has a second check, because an answer can arrive in order and still say
 * that the gift was not sent.
 */
import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure } from '../../lib_base/net/api_result'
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
    // The normalized scene is both queried and logged: ' voice_room ' becomes VOICE_ROOM, and a
    // blank one OUTSIDE_ROOM.
    const giftScene = ChatGiftScene.normalize(scene)
    const { gifts } = await answerOf(this.api, {
      name: '聊天礼物列表加载',
      about: `giftScene=${giftScene}`,
      path: ApiPaths.gifts.list,
      queryParameters: { scene: giftScene },
      parser: ChatGiftListResp.fromJson,
      describe: (answer) => `count=${answer.gifts.length}`,
      level: 'error',
      fallback: '加载礼物失败',
    })
    return gifts
  }

  async sendGift(request: SendChatGiftReq): Promise<SendChatGiftResp> {
    const { giftId, receiverId, quantity, giftScene } = request
    // Built once, so the request and the error line below describe the gift in the same words.
    const about = `giftId=${giftId} receiverId=${receiverId} quantity=${quantity} giftScene=${giftScene}`
    const answer = await answerOf(this.api, {
      method: 'post',
      name: '聊天送礼',
      about,
      path: ApiPaths.gifts.send,
      data: request.toJson(),
      parser: SendChatGiftResp.fromJson,
      describe: ({ remainingDiamonds }) => `remainingDiamonds=${remainingDiamonds ?? '-'}`,
      level: 'error',
      fallback: sendFailed,
    })
    if (answer.success) return answer
    logger.error(`聊天送礼业务失败: ${about}`)
    // Turns an unsuccessful answer into a rejection, so callers need not look at `success`. The
    // code is 0 because the request itself went through.
    throw new ApiFailure(0, sendFailed)
  }
}
