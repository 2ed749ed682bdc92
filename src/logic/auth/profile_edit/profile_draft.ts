import { countCharacters } from '../../../lib_base/util/characters'
import { localDateText } from '../../../lib_base/util/date_time'
import { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import { isAdult, parseBirthDate } from '../../../model/user/birth_date'
import type { UserResp } from '../../../model/user/user_resp'

export const maxPhotos = 9
export const maxNickname = 12
export const maxIntroduction = 200

/** A profile as its owner wants it to be. */
export interface ProfileDraft {
  readonly nickname: string
  readonly introduction: string
  /** A local day. */
  readonly birthDate: Date | undefined
  /** The avatar first. */
  readonly photos: readonly ProfileEditableImage[]
  readonly voice: ProfileVoiceDraft | undefined
}

export function draftOf(user: UserResp): ProfileDraft {
  const urls = new Set([user.avatar, ...user.photos].map((url) => url.trim()).filter((url) => url !== ''))
  const voiceUrl = user.voiceSignatureUrl.trim()
  return {
    nickname: user.nickname.trim(),
    introduction: user.introduction.trim(),
    birthDate: parseBirthDate(user.birthDate),
    photos: [...urls].slice(0, maxPhotos).map((url) => ProfileEditableImage.remote(url)),
    voice: voiceUrl === '' ? undefined : ProfileVoiceDraft.remote(voiceUrl),
  }
}

const dayText = (date: Date | undefined): string => (date ? localDateText(date) : '')
const mediaText = (media: readonly { readonly signature: string }[]): string =>
  media.map(({ signature }) => signature).join('|')
const voiceText = (voice: ProfileVoiceDraft | undefined): string => voice?.signature ?? ''

/** Equal for drafts that say the same: what is changed and changed back is no change. */
export const signatureOf = ({ nickname, introduction, birthDate, photos, voice }: ProfileDraft): string =>
  [nickname, introduction, dayText(birthDate), mediaText(photos), voiceText(voice)].join('::')

/** The draft, but what its owner has left as it was `before` is as it is stored now. */
export function followStored(draft: ProfileDraft, before: ProfileDraft, stored: ProfileDraft): ProfileDraft {
  const follow = <T>(partOf: (draft: ProfileDraft) => T, textOf: (part: T) => string): T =>
    partOf(textOf(partOf(draft)) === textOf(partOf(before)) ? stored : draft)
  return {
    nickname: follow(({ nickname }) => nickname, String),
    introduction: follow(({ introduction }) => introduction, String),
    birthDate: follow(({ birthDate }) => birthDate, dayText),
    // The avatar and the album are reviewed apart.
    photos: [
      ...follow(({ photos }) => photos.slice(0, 1), mediaText),
      ...follow(({ photos }) => photos.slice(1), mediaText),
    ],
    voice: follow(({ voice }) => voice, voiceText),
  }
}

/** Why it can't be published, whoever it belongs to; undefined when it can. */
export function faultOf(draft: ProfileDraft, now: number): string | undefined {
  const { nickname, introduction, birthDate, photos } = draft
  if (photos.length === 0) return '请至少上传1张照片'
  if (nickname === '') return '请输入昵称'
  if (countCharacters(nickname) > maxNickname) return `昵称最多${maxNickname}个字`
  if (!birthDate) return '请选择生日'
  if (!isAdult(birthDate, now)) return '暂未对未成年用户开放服务'
  if (countCharacters(introduction) > maxIntroduction) return `个人简介最多${maxIntroduction}字`
  return undefined
}

/** The first thing that the draft changes while the one before is still under review, as the user calls it. */
export function changeUnderReview(draft: ProfileDraft, user: UserResp): string | undefined {
  const [avatar, ...album] = draft.photos
  // As the editor shows it: the back end may list the avatar there, too.
  const storedAlbum = draftOf(user).photos.slice(1)
  const rows: readonly (readonly [label: string, isPending: boolean, isChanged: () => boolean])[] = [
    ['昵称', user.isNicknameReviewPending, () => draft.nickname !== user.nickname.trim()],
    ['头像', user.isAvatarReviewPending, () => !isStored(avatar, user.avatar)],
    ['相册', user.isPhotoReviewPending, () => mediaText(album) !== mediaText(storedAlbum)],
    ['个人简介', user.isIntroductionReviewPending, () => draft.introduction !== user.introduction.trim()],
    ['语音介绍', user.isVoiceSignatureReviewPending, () => !isStored(draft.voice, user.voiceSignatureUrl)],
  ]
  return rows.find(([, isPending, isChanged]) => isPending && isChanged())?.[0]
}

/** Whether this is what is stored at the address. With a blank address: whether there is nothing. */
export const isStored = (
  media: Pick<ProfileVoiceDraft, 'hasLocalFile' | 'remoteUrl'> | undefined,
  url = '',
): boolean => !media?.hasLocalFile && (media?.remoteUrl ?? '') === url.trim()
