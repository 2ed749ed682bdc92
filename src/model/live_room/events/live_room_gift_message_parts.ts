import { oneLine } from '../../../lib_base/util/characters'

export interface LiveRoomGiftMessageParts {
  readonly senderName: string
  readonly receiverName: string
  readonly giftName: string
  readonly quantityText: string
}

// Single blanks only: with runs of them a text that fails late would take seconds. Of several receivers, those before
// the last may have blanks in their names.
const giftMessagePattern = /^(.+?) ?送给 ((?:.+、)?.+?) (.+?) ?[×xX*] ?(\d+)$/

/** Reads "小北 送给 月亮 玫瑰 ×3"; undefined for any other text. */
export function parseLiveRoomGiftMessage(text: string): LiveRoomGiftMessageParts | undefined {
  const [, senderName = '', receiverName = '', giftName = '', quantityText = ''] =
    giftMessagePattern.exec(oneLine(text)) ?? []
  return senderName === '' ? undefined : { senderName, receiverName, giftName, quantityText }
}

/** Names who got a gift, without listing a whole room. */
export function receiversInWords(receiverName: string): string {
  const names = receiverName.split('、')
  return names.length > 3 ? `${names[0]}等${names.length}人` : receiverName
}
