/*
 * Makes up nicknames with avatars, and tells whether an address is one of its avatars. Nothing is
 * reserved: a suggested name can be gone by the time it is sent in.
 */
import { randomInt } from 'node:crypto'
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'

const AVATAR_COUNT = 20
const BATCH = 5

/**
 * The longest mood, the longest being and two digits make 5 + 4 + 2 = 11 characters, within the 12
 * that a nickname may have.
 */
const moods = [
  '爱笑的',
  '不熬夜的',
  '慢吞吞的',
  '会发光的',
  '想上分的',
  '戴耳机的',
  '爱晒太阳的',
  '半糖的',
  '追风的',
  '早睡的',
  '元气',
  '温柔的',
]
const beings = [
  '薄荷糖',
  '小海豚',
  '向日葵',
  '北极星',
  '柠檬茶',
  '小刺猬',
  '云朵',
  '橘子汽水',
  '小火箭',
  '蒲公英',
  '企鹅',
  '拿铁',
  '小狮子',
  '萤火虫',
]

/** Names and avatars for those who don't want to think of any. */
export class Suggestions {
  readonly #accounts: Accounts

  constructor(sandbox: Sandbox) {
    this.#accounts = sandbox.service(Accounts)
  }

  hasAvatar(path: string): boolean {
    // Without a match the number is NaN, which fails both comparisons.
    const [, number] = /^\/media\/avatars\/(\d{1,2})\.webp$/.exec(path) ?? []
    return Number(number) >= 1 && Number(number) <= AVATAR_COUNT
  }

  /** New ones each time, with names that nobody has. */
  next(): readonly { readonly nickname: string; readonly avatar: string }[] {
    const taken = new Set<string>()
    const isTaken = (name: string) => taken.has(name) || this.#accounts.named(name).length > 0
    const avatars = new Set<string>()
    // Repeats don't grow the Set, so this ends only while BATCH is at most AVATAR_COUNT.
    while (avatars.size < BATCH) avatars.add(`/media/avatars/${randomInt(AVATAR_COUNT) + 1}.webp`)
    return [...avatars].map((avatar) => {
      let nickname = randomName()
      // The number runs from 10 to 98, as randomInt leaves out its upper bound.
      while (isTaken(nickname)) nickname = `${randomName()}${randomInt(10, 99)}`
      // Accounts don't know the names of this batch yet.
      taken.add(nickname)
      return { nickname, avatar }
    })
  }
}

const randomName = () => `${moods[randomInt(moods.length)]}${beings[randomInt(beings.length)]}`
