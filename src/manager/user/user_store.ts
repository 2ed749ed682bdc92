import { logger } from '../../lib_base/log/x_log'
import { parseJson } from '../../lib_base/util/json'
import { isMap } from '../../lib_base/util/record_reader'
import { Turns } from '../../lib_base/util/turns'
import { AvatarFrameSnapshot } from '../../model/decoration/avatar_frame_snapshot'
import { UserResp } from '../../model/user/user_resp'
import {
  browserPreferences,
  inTurnWithWindows,
  type Preferences,
} from '../../platform/preferences/preferences'
import { secureStore } from '../../platform/secure_store/browser_secure_store'
import type { SecureStore } from '../../platform/secure_store/secure_store'

const userKey = 'veltrano_user_resp_v1'
const tokenKey = 'veltrano_user_token_v1'
const imTokenKey = 'veltrano_user_im_token_v1'

/**
 * The signed-in user between two runs: the record among the preferences, its two tokens apart from it, encrypted.
 * Reads, writes and removals run one after the other, in all windows, so a logout is never undone by a save before it,
 * and nobody gets another one's tokens.
 */
export class UserStore {
  readonly #preferences: Preferences
  readonly #secrets: SecureStore
  readonly #turns = new Turns()
  /** Whom this window has found or stored. Another one may have signed them out since, or somebody else in. */
  #own: UserResp | undefined

  constructor(options: { readonly preferences?: Preferences; readonly secrets?: SecureStore } = {}) {
    this.#preferences = options.preferences ?? browserPreferences
    this.#secrets = options.secrets ?? secureStore
  }

  /** The stored user, or the anonymous one. What can't be read stays stored. */
  async read(): Promise<UserResp> {
    const user = (await this.#queue(() => this.#find(), 'user cache reload failed')) ?? UserResp.anonymous
    this.#own ??= user
    return user
  }

  async #find(): Promise<UserResp> {
    const text = this.#preferences.get(userKey)?.trim() ?? ''
    if (text === '') {
      logger.info('user cache reload: empty cache')
      return UserResp.anonymous
    }
    const json = parseJson(text)
    if (!isMap(json)) return UserResp.anonymous
    const user = new UserResp({
      ...UserResp.fromJson(json),
      avatarFrameSnapshot: AvatarFrameSnapshot.fromDynamic(json.avatarFrameSnapshot),
    }).copyWith({
      token: (await this.#secrets.read(tokenKey)) || undefined,
      imToken: (await this.#secrets.read(imTokenKey)) || undefined,
    })
    logger.info(
      `user cache reload success: userId=${user.userId}, hasToken=${user.token.trim() !== ''}, realNameStatus=${user.realNameStatus}`,
    )
    return user
  }

  /** Writes nothing when, as its turn comes, the user isn't the current one any more, here or in another window. */
  async write(user: UserResp, isCurrent: () => boolean): Promise<void> {
    await this.#queue(async () => {
      if (!isCurrent()) return
      const isSignIn = user.userId !== this.#own?.userId
      const isSignedOut = this.#preferences.get(userKey) === undefined
      if (!isSignIn && (isSignedOut || (await this.#isReplaced()))) return
      // The sign-in's own token comes last: if a step after it failed, the next save would take it for
      // another window's.
      await this.#keepSecret(imTokenKey, user.imToken)
      await this.#keepSecret(tokenKey, user.token)
      this.#own = user
      this.#preferences.set(userKey, JSON.stringify({ ...user.toJson(), token: '', imToken: '' }))
    }, 'user cache write failed')
  }

  /** A user who has signed in in another window since stays stored. */
  async erase(): Promise<void> {
    await this.#queue(async () => {
      const isReplaced = await this.#isReplaced()
      this.#own = UserResp.anonymous
      if (isReplaced) return
      this.#preferences.remove(userKey)
      await Promise.all([this.#secrets.delete(tokenKey), this.#secrets.delete(imTokenKey)])
    }, 'user cache removal failed')
  }

  /** Another window has stored another sign-in. One that can't be read is nobody's: a logout must work. */
  async #isReplaced(): Promise<boolean> {
    const token = await this.#secrets.read(tokenKey).catch(() => undefined)
    return token !== undefined && token !== this.#own?.token
  }

  /** Another window of the app has stored or erased a user. */
  onChangeElsewhere(listener: () => void): void {
    this.#preferences.onChangeElsewhere(userKey, listener)
  }

  #keepSecret(key: string, secret: string): Promise<void> {
    return secret === '' ? this.#secrets.delete(key) : this.#secrets.write(key, secret)
  }

  /** A failure is logged and holds up nothing that comes after it. */
  #queue<T>(work: () => Promise<T>, onFailure: string): Promise<T | undefined> {
    return this.#turns
      .run(() => inTurnWithWindows(userKey, work))
      .catch((error: unknown) => {
        logger.error(onFailure, { error })
        return undefined
      })
  }
}
