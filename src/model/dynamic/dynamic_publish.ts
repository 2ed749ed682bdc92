import { jsonRecord, text, truth } from '../../lib_base/util/json_record'

/** A skill of one's own that a post can lead to. */
export class DynamicPublishSkillOption extends jsonRecord({
  /** The id of the companion's own offer, not of the skill in the catalogue. */
  id: text(),
  catalogSkillId: text(),
  skillName: text(),
  iconUrl: text(),
  priceText: text(),
}) {
  get isSelectable(): boolean {
    return this.id !== '' && this.skillName !== ''
  }

  get selectionDisplayText(): string {
    return this.skillName && `${this.skillName} ${this.priceText}`.trim()
  }
}

export interface DynamicPublishImageReq {
  readonly url: string
  /** 0 when the picture can't be measured; so is the ratio. */
  readonly width: number
  readonly height: number
  readonly aspectRatio: number
}

export interface DynamicPublishVideoReq {
  readonly videoUrl: string
  readonly coverUrl: string
  readonly width?: number
  readonly height?: number
  readonly aspectRatio: number
  readonly durationSeconds?: number
}

/** Either pictures or a video, or words alone. */
export interface DynamicPublishReq {
  readonly content: string
  readonly images: readonly DynamicPublishImageReq[]
  readonly video?: DynamicPublishVideoReq
  readonly relatedCompanionSkillId: string | null
}

/** What the back end says of a new post. */
export class DynamicPublishResp extends jsonRecord({
  postId: text(),
  /** Everybody sees it at once. */
  feedVisible: truth(),
  /** For the user. */
  reviewMessage: text(),
}) {}
