/*
 * Lets users fill in and edit their own profile. A handler that changes something checks its input
 * first, where the first fault throws an ApiError, then stores the result and ends in answer,
 * which also notices when the profile has become complete. The full edit hands what others see to
 * ProfileReviews, which may hold parts of it back, and writes only the birthday itself.
 */
import { isLongerThan } from '../../src/lib_base/util/characters'
import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ageAt } from '../companions/birthday'
import { ApiError, type UserCall } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { ImService } from '../im/im_service'
import { findSkill } from '../skills/catalogue'
import { Uploads } from '../uploads/uploads'
import { addProfileDesk } from './profile_desk'
import { ProfileReviews } from './profile_reviews'
import { Suggestions } from './suggestions'

const ADULT_AGE = 18
const NICKNAME_LENGTH = 12
const INTRODUCTION_LENGTH = 200
const PHOTO_COUNT = 9

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const suggestions = sandbox.service(Suggestions)

  /** The user's record as it is after a change. The profile is complete once it has all that others see of it. */
  const answer = ({ userId, session }: UserCall): object => {
    // Has to be read after the handler's own update, or the completing change would go unnoticed.
    const account = accounts.find(userId)
    // The update below clears this flag, so later calls skip the block and send no second welcome.
    if (account?.needCompleteProfile) {
      const { gender, birthDate, avatar, nickname } = account
      const isComplete = gender !== 'UNKNOWN' && [birthDate, avatar, nickname].every((text) => text !== '')
      if (isComplete) {
        accounts.update(userId, { needCompleteProfile: false, newUser: false })
        sandbox.service(ImService).sendNotice(userId, {
          content: `${nickname}，欢迎来到这里！想玩什么，就找个懂它的人一起吧。`,
          button: { text: '看看都有什么', path: '/home/all-skills' },
        })
      }
    }
    return accounts.profile(userId, session)
  }

  /** The address of a file that is there. What stands in the user's record already may stay. */
  const checkFile = (userId: string, value: unknown, name: string): string => {
    const path = readText(value)
    const { avatar, photos = [], voiceSignatureUrl } = accounts.find(userId) ?? {}
    const isKnown = suggestions.hasAvatar(path) || [avatar, voiceSignatureUrl, ...photos].includes(path)
    // Empty is refused on its own, because an account without an avatar can hold an empty string,
    // which would then count as known.
    if (path === '' || !(isKnown || sandbox.service(Uploads).has(path)))
      throw new ApiError(400, `${name}地址不正确，请重新上传`)
    return path
  }

  /** A new clip says how long it is. */
  const checkVoice = (userId: string, body: UserCall['body']): string => {
    // A profile without a voice clip is fine, and needs neither a file nor a length.
    if (readText(body.voiceSignatureUrl) === '') return ''
    const url = checkFile(userId, body.voiceSignatureUrl, '语音介绍')
    const seconds = Number(body.voiceDurationSeconds)
    const isNew = url !== accounts.find(userId)?.voiceSignatureUrl
    // The range is negated as a whole so that NaN, from a missing or unreadable length, is refused
    // too. 7 and 15 pass, 6 doesn't. A clip that the user keeps needs no length.
    if (isNew && !(seconds >= 7 && seconds <= 15)) throw new ApiError(400, '语音介绍时长需为7-15秒')
    return url
  }

  api.user('GET', '/api/v1/auth/get-register-info', () => suggestions.next())

  api.user('POST', '/api/v1/users/update-basic-info', (call) => {
    const { nickname, gender, birthDate } = call.body
    // Holds only the fields that were sent. They are stored together after the last check, so one
    // bad field leaves the record as it was.
    const changes: Record<string, string> = {}
    if (nickname !== undefined) changes.nickname = checkNickname(accounts, call.userId, nickname)
    if (gender !== undefined) changes.gender = checkGender(accounts, call.userId, gender)
    if (birthDate !== undefined) changes.birthDate = checkBirthDate(sandbox.now(), birthDate)
    accounts.update(call.userId, changes)
    return answer(call)
  })

  api.user('POST', '/api/v1/users/update-avatar', (call) => {
    accounts.update(call.userId, { avatar: checkFile(call.userId, call.body.avatar, '头像') })
    return answer(call)
  })

  api.user('POST', '/api/v1/users/edit-profile', (call) => {
    const { body, userId } = call
    const photoUrls = Array.isArray(body.photoUrls) ? body.photoUrls : []
    if (photoUrls.length === 0) throw new ApiError(400, '请至少上传1张照片')
    if (photoUrls.length > PHOTO_COUNT) throw new ApiError(400, `照片最多${PHOTO_COUNT}张`)
    // The Set drops repeated addresses and keeps the order, and the first one becomes the avatar:
    // a, b, a, c gives avatar a and photos b and c. The limit above counts before that, repeats
    // included.
    const [avatar = '', ...photos] = new Set(photoUrls.map((url) => checkFile(userId, url, '照片')))
    const birthDate = checkBirthDate(sandbox.now(), body.birthDate)
    const introduction = readText(body.introduction)
    if (isLongerThan(introduction, INTRODUCTION_LENGTH)) {
      throw new ApiError(400, `个人简介最多${INTRODUCTION_LENGTH}字`)
    }
    sandbox.service(ProfileReviews).propose(userId, {
      nickname: checkNickname(accounts, userId, body.nickname ?? ''),
      avatar,
      photos,
      introduction,
      voiceSignatureUrl: checkVoice(userId, body),
    })
    // The birthday isn't reviewed. It is stored after propose, so it stays as it was when propose
    // refuses the edit.
    accounts.update(userId, { birthDate })
    return answer(call)
  })

  api.user('POST', '/api/v1/users/update-interest-skills', (call) => {
    const { interestSkillIds: given } = call.body
    if (!Array.isArray(given)) throw new ApiError(400, '请选择兴趣技能')
    // Repeated and unknown ids are dropped without an error: sing, gone, sing leaves just sing. An
    // empty list clears the interests.
    const interestSkillIds = [...new Set(given.map(String))].filter(findSkill)
    accounts.update(call.userId, { interestSkillIds })
    return answer(call)
  })

  addProfileDesk(sandbox)
}

function checkNickname(accounts: Accounts, userId: string, value: unknown): string {
  const nickname = String(value).trim()
  if (nickname === '') throw new ApiError(400, '请输入昵称')
  if (isLongerThan(nickname, NICKNAME_LENGTH)) throw new ApiError(400, `昵称最多${NICKNAME_LENGTH}个字`)
  if (/官方|客服|系统通知|管理员/.test(nickname)) throw new ApiError(400, '昵称不能冒充工作人员')
  // The user's own name doesn't count as taken, so an edit can send it unchanged.
  const isTaken = accounts.named(nickname).some((other) => other.userId !== userId)
  if (isTaken) throw new ApiError(400, '这个昵称已经有人用了，换一个吧')
  return nickname
}

function checkGender(accounts: Accounts, userId: string, value: unknown): string {
  const gender = String(value)
  if (gender !== 'MALE' && gender !== 'FEMALE') throw new ApiError(400, '请选择性别')
  const account = accounts.find(userId)
  // Gender is open until the profile is complete. After that, only the value already stored is
  // accepted.
  if (account && !account.needCompleteProfile && account.gender !== gender) {
    throw new ApiError(400, '注册成功后性别不可修改')
  }
  return gender
}

function checkBirthDate(now: number, value: unknown): string {
  const [text, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(String(value)) ?? []
  // Date carries days that a month lacks into the next one: 2001-02-30 becomes 2 March, and month
  // 3 isn't 2. Two digits can't carry a day as far as the same month of another year, so comparing
  // the month is enough. Text of another form gives NaN, and fails as well.
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  if (!text || date.getMonth() + 1 !== Number(month)) throw new ApiError(400, '生日不正确')
  // An age that can't be told counts as 0. On 10 March 2026, 2008-03-10 is accepted and 2008-03-11
  // refused.
  if ((ageAt(text, now) ?? 0) < ADULT_AGE) throw new ApiError(400, '暂未对未成年用户开放服务')
  return text
}
