/*
 * Turns the engine's map of a gift message into a typed message and back. Decoding finds the
 * payload as text or as a map and keeps the parsed gift on the message, where
 * giftMessageContentForMessage reads it without parsing again. Encoding writes that gift as JSON
 * text under content.
 */
import { logger } from '../../lib_base/log/x_log'
import { parseJson } from '../../lib_base/util/json'
import { type JsonMap, pick, readText } from '../../lib_base/util/record_reader'
import type { ImUserCustomMessage } from '../../platform/im/im_message'
import { ImGiftMessageContent } from './im_gift_message_content'
import { ImMessageIdentifier } from './im_identifiers'
import { decodePayload } from './im_message_payload'

/** A gift message as the app's own decoder makes it. */
export interface ImGiftCustomMessage extends ImUserCustomMessage {
  readonly giftContent?: ImGiftMessageContent
}

/** The codec that the IM engine gets for gifts. */
export const ImGiftCustomMessage = {
  decodeFromMap(map: JsonMap): ImGiftCustomMessage {
    const text = readText(pick(map, 'rawData', 'content', 'data'))
    return {
      ...(map as unknown as ImUserCustomMessage),
      messageType: 'userCustom',
      objectName: ImMessageIdentifier.gift,
      giftContent: giftFromSource(text || pick(map, 'rawData', 'fields', 'content', 'data')),
    }
  },

  toJson(message: ImGiftCustomMessage): JsonMap {
    const { giftContent, ...fields } = message
    // giftContent itself isn't written as a key. Its JSON text replaces any content among the
    // fields, and is '{}' without a gift.
    return { ...fields, content: JSON.stringify(giftContent?.toJson() ?? {}) }
  },
}

function giftFromSource(source: unknown): ImGiftMessageContent | undefined {
  const text = typeof source === 'string' ? source.trim() : ''
  try {
    // The result is dropped: this parse only lets broken text be logged, by length alone, before
    // decodePayload sees it.
    if (text !== '') parseJson(text)
  } catch (error) {
    logger.error(`IM 礼物自定义消息解析失败: sourceType=String length=${text.length}`, { error })
    return undefined
  }
  const payload = decodePayload(source)
  return payload && ImGiftMessageContent.fromJson(payload)
}
