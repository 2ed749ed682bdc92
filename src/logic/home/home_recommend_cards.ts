import {
  HomeHotActivityItem,
  HomeHotBannerItem,
  HomeHotCompanionItem,
  HomeHotDynamicItem,
  HomeHotVoiceRoomItem,
} from '../../model/home/home_hot_feed_items'
import type { HomeHotFeedItem } from '../../model/home/home_hot_feed_models'

interface Card<Kind extends string, Item> {
  readonly kind: Kind
  /** The id of the feed item. */
  readonly id: string
  readonly item: Item
  readonly onTap: () => unknown
}

export type CompanionListingCardData = Card<'companionListing', HomeHotCompanionItem>
export type ImagePostCardData = Card<'imagePost', HomeHotDynamicItem>
export type TextPostCardData = Card<'textPost', HomeHotDynamicItem>
export type VoiceRoomCardData = Card<'voiceRoom', HomeHotVoiceRoomItem>
export type PromoCardData = Card<'promo', HomeHotActivityItem>
export type GamePosterCardData = Card<'gamePoster', HomeHotBannerItem>

/** A card of the home feed. */
export type HomeRecommendCardData =
  | CompanionListingCardData
  | ImagePostCardData
  | TextPostCardData
  | VoiceRoomCardData
  | PromoCardData
  | GamePosterCardData

/** Where the cards lead. */
export interface RecommendCardTaps {
  openCompanionSpace(userId: string, companionSkillId: string): unknown
  openDynamicAuthorSpace(dynamicId: string, authorUserId: string): unknown
  openVoiceRoom(room: HomeHotVoiceRoomItem): unknown
  openWebLink(link: string, injectAppTokenCookie: boolean, title: string): unknown
}

/** Undefined for an item that has nothing to show. */
export function recommendCardOf(
  { id, type, payload }: HomeHotFeedItem,
  taps: RecommendCardTaps,
): HomeRecommendCardData | undefined {
  switch (type) {
    case 'companion': {
      const item = HomeHotCompanionItem.fromJson(id, payload)
      const onTap = () => taps.openCompanionSpace(item.userId, item.companionSkillId)
      return { kind: 'companionListing', id, item, onTap }
    }
    case 'dynamic': {
      const item = HomeHotDynamicItem.fromJson(id, payload)
      const onTap = () => taps.openDynamicAuthorSpace(item.dynamicId, item.authorUserId)
      return { kind: item.hasImage ? 'imagePost' : 'textPost', id, item, onTap }
    }
    case 'voiceRoom': {
      const item = HomeHotVoiceRoomItem.fromJson(id, payload)
      return { kind: 'voiceRoom', id, item, onTap: () => taps.openVoiceRoom(item) }
    }
    case 'activity': {
      const item = HomeHotActivityItem.fromJson(id, payload)
      const onTap = () => taps.openWebLink(item.actionUrl, item.injectAppTokenCookie, item.title)
      return { kind: 'promo', id, item, onTap }
    }
    case 'banner': {
      const item = HomeHotBannerItem.fromJson(id, payload)
      if (item.slides.length === 0) return undefined
      // A banner without a link of its own leads where its first slide with one does.
      const slide = item.actionUrl === '' ? item.slides.find(({ linkUrl }) => linkUrl !== '') : undefined
      const { injectAppTokenCookie } = slide ?? item
      const onTap = () => taps.openWebLink(slide?.linkUrl ?? item.actionUrl, injectAppTokenCookie, item.title)
      return { kind: 'gamePoster', id, item, onTap }
    }
  }
}
