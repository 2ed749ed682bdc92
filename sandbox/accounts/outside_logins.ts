import { randomBytes } from 'node:crypto'
import type { Sandbox } from '../core/sandbox'
import { Accounts } from './accounts'
import { people } from './people'

export type OutsidePlatform = 'wechat' | 'qq' | 'douyin'

/** Somebody's account with another platform. */
export interface OutsidePerson {
  readonly id: string
  readonly nickname: string
  readonly avatar: string
}

/** The field in which an account here keeps the id of its owner's account on the other platform. */
export const linkKeys = { wechat: 'wechatUnionId', qq: 'qqOpenId', douyin: 'douyinOpenId' } as const

const validMs = 5 * 60_000
const newcomers = ['小林不熬夜', '山野来信', '半糖去冰', '今天也要赢'].map((nickname, at) => ({
  nickname,
  avatar: `/media/avatars/${at + 1}.webp`,
}))

/** What WeChat, QQ and Douyin know: who has an account with them, and whom they have given a grant for. */
export class OutsideLogins {
  readonly #grants = new Map<string, { platform: OutsidePlatform; person: OutsidePerson; until: number }>()
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
  }

  /** The accounts that the user can choose there: two belong to residents, the others would be new here. */
  accountsAt(platform: OutsidePlatform): readonly (OutsidePerson & { readonly isKnown: boolean })[] {
    const accounts = this.#sandbox.service(Accounts)
    return [...people.slice(0, 2), ...newcomers].map(({ nickname = '', avatar = '' }, at) => {
      const id = `${platform}-${at + 1}`
      return { id, nickname, avatar, isKnown: accounts.findBy(linkKeys[platform], id) !== undefined }
    })
  }

  /** A grant serves once, within five minutes. */
  grant(platform: OutsidePlatform, person: OutsidePerson): string {
    const code = randomBytes(20).toString('hex')
    this.#grants.set(code, { platform, person, until: this.#sandbox.now() + validMs })
    return code
  }

  redeem(platform: OutsidePlatform, code: string): OutsidePerson | undefined {
    const grant = this.#grants.get(code)
    this.#grants.delete(code)
    return grant?.platform === platform && grant.until > this.#sandbox.now() ? grant.person : undefined
  }
}
