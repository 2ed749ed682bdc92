import { Companions } from '../../sandbox/companions/companions'
import type { Dice } from '../../sandbox/core/dice'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { learn, wishFor } from './invite_wish'

const always = {
  name: '夜谈',
  birthDate: '2000-01-01',
  themeId: 'night',
  rating: 5,
  aspectRatio: 1,
  giftId: 'rose',
  itemId: 'banner-rose',
  optionId: 'week',
  type: 'ENTRY_BANNER',
  targetType: 'USER',
  scene: 'USER_SPACE',
  reason: 'OTHER_VIOLATION',
  catalogSkillId: 'sing',
  interestSkillIds: ['sing'],
  voiceDurationSeconds: 9,
  visible: true,
  acceptOrderStatus: 'AVAILABLE',
  onlineVisibilityStatus: 'ONLINE',
}

export interface Sender {
  readonly sandbox: Sandbox
  readonly userId: string
  /** To whom they mostly do things. */
  readonly otherId: string
  /** From whom they order. */
  readonly companionIds: readonly string[]
  readonly pictures: readonly string[]
  readonly dice: Dice
}

export type Fields = Readonly<Record<string, () => unknown>>

/**
 * What requests hold, by the names of their fields, so that the back end does what they ask for. `within` gives the
 * fields of what stands in a list.
 */
export function usualFields(sender: Sender, within: (name: string) => unknown): Fields {
  const { sandbox, userId, otherId, companionIds, pictures, dice } = sender
  const companions = sandbox.service(Companions)
  learn(sandbox, userId, 'canyon')
  const own = companions.publishedSkillsOf(userId)[0]?.published
  const offers = companions.publishedSkills().filter((skill) => companionIds.includes(skill.userId))
  let offer = offers[0]
  const picture = () => dice.pick(pictures)
  const somePictures = () => [picture()]
  const words = () => `晚安${dice.roll(1, 1_000_000)}`
  const manyWords = () => `${words()}，一起玩吧`.repeat(4)
  const other = () => otherId
  const fixed = Object.entries({ ...always, ...wishFor('canyon') }).map(([name, value]) => [
    name,
    () => value,
  ])
  return {
    ...Object.fromEntries(fixed),
    content: words,
    text: words,
    message: words,
    nickname: words,
    announcement: words,
    remark: words,
    clientRequestId: words,
    description: manyWords,
    introduction: manyWords,
    avatar: picture,
    coverUrl: picture,
    url: picture,
    photoUrls: somePictures,
    imageUrls: somePictures,
    evidenceUrls: somePictures,
    evidenceImageUrls: somePictures,
    levelScreenshotUrls: somePictures,
    images: () => [{ url: within('url'), aspectRatio: within('aspectRatio') }],
    targetId: other,
    targetUserId: other,
    receiverId: other,
    receiverUserIds: () => [otherId],
    seatIndex: () => dice.roll(0, 10),
    bidType: () => dice.pick(['QUICK', 'TEXT']),
    companionSkillId() {
      offer = dice.pick(offers)
      return offer?.id
    },
    serviceItemId: () => offer?.published.serviceItems[0]?.id,
    skillLevelId: () => own?.levelId,
    voiceIntroUrl: () => own?.voiceUrl,
    serviceItems: () =>
      own?.serviceItems.map(({ id, priceTierId, unitId }) => ({
        id,
        name: within('name'),
        description: within('description'),
        skillPriceOptionId: priceTierId,
        unitTemplateId: unitId,
      })),
  }
}
