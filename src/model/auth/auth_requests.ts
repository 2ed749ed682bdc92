import { localDateText } from '../../lib_base/util/date_time'
import { record } from '../../lib_base/util/record'
import { Gender } from '../user/user_enums'

interface UpdateBasicInfoFields {
  readonly nickname?: string
  readonly gender?: Gender
  /** Only the local calendar day counts. */
  readonly birthDate?: Date
}

/** Changes what is given and leaves the rest. */
export class UpdateBasicInfoReq extends record<UpdateBasicInfoFields>() {
  toJson(): object {
    const { nickname, gender, birthDate } = this
    return {
      ...(nickname !== undefined && { nickname }),
      ...(gender && { gender: Gender[gender] }),
      ...(birthDate && { birthDate: localDateText(birthDate) }),
    }
  }
}

export interface UpdateAvatarReq {
  /** The address that its upload gave. */
  readonly avatar: string
}

export interface UpdateInterestSkillsReq {
  readonly interestSkillIds: readonly string[]
}

interface EditProfileFields {
  /** The avatar first, then the album. */
  readonly photoUrls: readonly string[]
  readonly nickname: string
  /** Only the local calendar day counts. */
  readonly birthDate: Date
  readonly introduction: string
  /** '' for none. */
  readonly voiceSignatureUrl: string
  /** Told only for a newly recorded clip. */
  readonly voiceDurationSeconds?: number
}

/** The whole profile as others are to see it. */
export class EditProfileReq extends record<EditProfileFields>() {
  toJson(): object {
    return {
      photoUrls: this.photoUrls,
      nickname: this.nickname,
      birthDate: localDateText(this.birthDate),
      introduction: this.introduction,
      voiceSignatureUrl: this.voiceSignatureUrl,
      voiceDurationSeconds: this.voiceDurationSeconds ?? null,
    }
  }
}
