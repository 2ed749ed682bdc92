import { createHmac, randomBytes } from 'node:crypto'
import { Accounts } from '../accounts/accounts'
import { residents } from '../accounts/people'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import type { Table } from '../core/table'
import type { Value } from '../core/world'
import { checkIdentity } from './identity'

/** What is kept of somebody's identity: texts that show only in part, and a digest that gives nothing away. */
interface RealPerson {
  readonly realName: string
  readonly idCard: string
  /** Tells whether somebody has another account already. */
  readonly digest: string
  /** When the face was found to belong to the name, in epoch milliseconds; 0 before. */
  readonly provedAt: number
}

const nobody: RealPerson = { realName: '', idCard: '', digest: '', provedAt: 0 }

/** Who has given their real name, and who has shown the face that belongs to it. */
export class RealPeople {
  readonly #people: Table<RealPerson>
  readonly #usersWith
  readonly #key: Value<string>
  readonly #accounts: Accounts
  readonly #now: () => number

  constructor(sandbox: Sandbox) {
    this.#people = sandbox.world.table('real_people', nobody)
    this.#usersWith = this.#people.keyIndex(({ digest }) => digest)
    this.#key = sandbox.world.value('identity_key', () => randomBytes(32).toString('hex'))
    this.#accounts = sandbox.service(Accounts)
    this.#now = sandbox.now
    if (this.#people.isNew) this.#settle()
  }

  /** Undefined for who hasn't given their name. */
  find(userId: string): RealPerson | undefined {
    return this.#people.get(userId)
  }

  /** Whether the face has been shown, too. */
  has(userId: string): boolean {
    return (this.find(userId)?.provedAt ?? 0) > 0
  }

  /** Whether a name and a number are the user's, as far as these are known. */
  isOwnIdentity(userId: string, name: string, idNumber: string): boolean {
    const person = this.find(userId)
    if (!person?.digest) return true
    // Only the first letter of the name is kept, and its length: people leave out dots and spaces.
    return this.#ownersOf(idNumber).includes(userId) && initialOf(name) === initialOf(person.realName)
  }

  /** The name can't be changed afterwards. */
  register(userId: string, name: string, idNumber: string): void {
    if (this.find(userId)) throw new ApiError(1013, '您已完成实名认证，无需重复认证')
    checkIdentity(name, idNumber, this.#now())
    if (this.#ownersOf(idNumber).length > 0) throw new ApiError(409, '该身份信息已认证其他账号')
    const [firstLetter = '', ...letters] = name
    this.#keep(userId, {
      ...nobody,
      realName: firstLetter + '*'.repeat(letters.length),
      idCard: `${idNumber.slice(0, 4)}${'*'.repeat(idNumber.length - 8)}${idNumber.slice(-4)}`,
      digest: this.#digest(personOf(idNumber)),
    })
  }

  prove(userId: string): void {
    this.#keep(userId, { ...nobody, ...this.find(userId), provedAt: this.#now() })
  }

  /** The account has ended: its owner may come back with another. */
  forget(userId: string): void {
    this.#people.delete(userId)
  }

  /** Every resident can be booked from the start, and nobody can who hasn't been checked. */
  #settle(): void {
    for (const { mobile } of residents) {
      const account = this.#accounts.findBy('mobile', mobile)
      if (account) this.prove(account.userId)
    }
  }

  #ownersOf = (idNumber: string): readonly string[] =>
    formsOf(personOf(idNumber)).flatMap((form) => this.#usersWith(this.#digest(form)))

  #digest(text: string): string {
    return createHmac('sha256', this.#key.value).update(text).digest('hex')
  }

  #keep(userId: string, person: RealPerson): void {
    this.#people.set(userId, person)
    this.#accounts.update(userId, { realNameStatus: true })
  }
}

const initialOf = ([letter = '']: string): string => letter.normalize('NFKC').toUpperCase()

/** What two numbers of one person have in common. Older ones lack the century, and the check digit at the end. */
const personOf = (idNumber: string): string =>
  idNumber.length === 15 ? `${idNumber.slice(0, 6)}19${idNumber.slice(6)}` : idNumber.slice(0, 17)

/** All that may have been kept of somebody: it was the whole number once. */
const formsOf = (person: string): readonly string[] => [
  person,
  ...[...'0123456789X'].map((checkDigit) => person + checkDigit),
  ...(person.startsWith('19', 6) ? [person.slice(0, 6) + person.slice(8)] : []),
]
