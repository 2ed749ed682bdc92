import { randomBytes } from 'node:crypto'
import { OutsideLogins } from '../accounts/outside_logins'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import { RealPeople } from '../verification/real_people'

const MAX_ACCOUNTS = 3
export const accountTypes = { ALIPAY: '支付宝', BANK: '银行卡', WECHAT: '微信' } as const
type AccountType = keyof typeof accountTypes

/** Who somebody is, as their first signature proved. Photos aren't kept. */
interface Identity {
  readonly realName: string
  readonly mobile: string
  /** All but its ends is hidden. */
  readonly idCard: string
}

export interface WithdrawAccount {
  readonly id: string
  readonly userId: string
  readonly type: AccountType
  readonly realName: string
  readonly accountNo: string
  readonly status: 'PENDING' | 'ACTIVE'
  /** Who knows it may sign the agreement. */
  readonly signToken: string
  readonly isSigned: boolean
}

export interface NewAccount {
  readonly type: string
  readonly realName: string
  readonly accountNo: string
  readonly bankName: string
  readonly mobile: string
  readonly idCard: string
  /** Base64. */
  readonly photos: readonly string[]
  readonly isDefault: boolean
}

/** Where people want their income to go. The first account is signed for; later ones rest on that signature. */
export class WithdrawAccounts {
  readonly #sandbox: Sandbox
  readonly #accounts: Table<WithdrawAccount>
  readonly #accountsOf
  readonly #identities: Table<Identity>
  readonly #defaults: Table<string>

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.world.table('withdraw_accounts')
    this.#accountsOf = this.#accounts.index(({ userId }) => userId)
    this.#identities = sandbox.world.table('withdraw_identities')
    this.#defaults = sandbox.world.table('default_withdraw_accounts')
  }

  of(userId: string): readonly WithdrawAccount[] {
    return this.#accountsOf(userId)
  }

  find(userId: string, id: string): WithdrawAccount {
    const account = this.#accounts.get(id)
    if (account?.userId !== userId) throw new ApiError(404, '提现账户不存在')
    return account
  }

  hasRoom(userId: string): boolean {
    return this.of(userId).length < MAX_ACCOUNTS
  }

  isDefault({ userId, id }: WithdrawAccount): boolean {
    return this.#defaults.get(userId) === id
  }

  /** Undefined until somebody has signed. */
  identityOf(userId: string): Identity | undefined {
    return this.of(userId).some(({ isSigned }) => isSigned) ? this.#identities.get(userId) : undefined
  }

  add(userId: string, wish: NewAccount): WithdrawAccount {
    if (!Object.hasOwn(accountTypes, wish.type)) throw new ApiError(400, '不支持该账户类型')
    if (!this.hasRoom(userId)) throw new ApiError(409, `最多添加 ${MAX_ACCOUNTS} 个提现账户`)
    if (wish.realName === '' || (wish.type === 'BANK' && wish.bankName === '')) {
      throw new ApiError(400, '账户信息不完整')
    }
    const identity = this.identityOf(userId)
    if (!identity) this.#identities.set(userId, identityIn(wish))
    const isOwn = identity
      ? identity.realName === wish.realName
      : this.#sandbox.service(RealPeople).isOwnIdentity(userId, wish.realName, wish.idCard)
    if (!isOwn) throw new ApiError(409, '提现账户必须为本人账户')
    const type = wish.type as AccountType
    const accountNo = type === 'WECHAT' ? this.#wechatOf(wish.accountNo) : wish.accountNo
    if (accountNo === '') throw new ApiError(400, '账户信息不完整')
    const isSame = (other: WithdrawAccount) => other.type === type && other.accountNo === accountNo
    if (this.of(userId).some(isSame)) throw new ApiError(409, '该账户已添加')

    const id = `W${this.#accounts.nextNumber()}`
    this.#accounts.set(id, {
      id,
      userId,
      type,
      realName: wish.realName,
      accountNo,
      status: identity ? 'ACTIVE' : 'PENDING',
      signToken: randomBytes(16).toString('hex'),
      isSigned: identity !== undefined,
    })
    if (wish.isDefault) this.#defaults.set(userId, id)
    return this.#accounts.get(id)!
  }

  findByToken(token: string): WithdrawAccount | undefined {
    return this.#accounts.all().find(({ signToken }) => signToken === token)
  }

  /** The user has signed at the signing service. The account can be used once the app has asked how it stands. */
  sign(token: string): void {
    const account = this.findByToken(token)
    if (!account) throw new ApiError(404, '签约链接已失效')
    this.#accounts.update(account.id, { isSigned: true })
  }

  refresh(userId: string, id: string): WithdrawAccount {
    const { isSigned } = this.find(userId, id)
    return this.#accounts.update(id, { status: isSigned ? 'ACTIVE' : 'PENDING' })
  }

  delete(userId: string, id: string): void {
    const account = this.find(userId, id)
    if (this.isDefault(account)) this.#defaults.delete(userId)
    this.#accounts.delete(id)
  }

  setDefault(userId: string, id: string): void {
    if (this.find(userId, id).status !== 'ACTIVE') throw new ApiError(409, '仅可将可用账户设为默认账户')
    this.#defaults.set(userId, id)
  }

  /** The code of an authorisation stands for somebody's account there, once. */
  #wechatOf(code: string): string {
    const person = this.#sandbox.service(OutsideLogins).redeem('wechat', code)
    if (!person) throw new ApiError(400, '微信授权已失效，请重新授权')
    return person.nickname
  }
}

function identityIn({ realName, mobile, idCard, photos }: NewAccount): Identity {
  if (!/^1\d{10}$/.test(mobile) || !/^\d{17}[\dXx]$/.test(idCard)) throw new ApiError(400, '身份信息不正确')
  if (photos.length !== 2 || !photos.every(isPhoto)) throw new ApiError(400, '请上传身份证正反面照片')
  return { realName, mobile, idCard: `${idCard.slice(0, 4)}**********${idCard.slice(-4)}` }
}

/** By its first bytes: JPEG, PNG or WebP. */
const isPhoto = (base64: string): boolean => /^(\/9j\/|iVBORw0KGgo|UklGR)/.test(base64)
