import type { Sandbox } from '../../sandbox/core/sandbox'
import { Orders } from '../../sandbox/orders/orders'
import { Diamonds } from '../../sandbox/wallet/diamonds'

/** What tells buyers that they have one more, for each kind of payment. */
const tellings = {
  INVITE_ORDER: /约单已?发布成功/,
  SERVICE_ORDER: /下单成功/,
  GIFT: /已送出|今日打赏金额已较高/,
}
type Scene = keyof typeof tellings

interface Purchase {
  readonly id: string
  readonly scene: string
  /** Whoever pays for the same again, not knowing of the first, pays twice. */
  readonly title: string
  readonly noticedAt: number
  isTold: boolean
  isSeen: boolean
}

/** After that long, whoever orders the same again wants it once more. The app counts ten minutes from the first tap. */
const repeatMs = 8 * 60_000

/** What somebody has paid diamonds for, and whether they know it. */
export class Purchases {
  readonly #all: Purchase[] = []

  constructor(
    private readonly userId: string,
    private readonly sandbox: Sandbox,
  ) {}

  /** Takes in what is new, and gives what was paid twice. */
  look(): readonly string[] {
    const { sandbox, userId } = this
    const noticedAt = sandbox.now()
    const entries = sandbox.service(Diamonds).entriesOf(userId)
    const payments = entries.filter(({ amount, bizId }) => amount < 0 && !this.#isOfWish(bizId))
    return payments.slice(this.#all.length).flatMap(({ bizId: id, scene, title }) => {
      const missed = this.#all.find(
        (each) =>
          each.title === title &&
          !each.isTold &&
          !each.isSeen &&
          noticedAt - each.noticedAt < repeatMs &&
          !this.#isPaidBack(each),
      )
      this.#all.push({ id, scene, title, noticedAt, isTold: false, isSeen: false })
      return missed ? [`pays for ${id} without knowing of ${missed.id}`] : []
    })
  }

  /** Who takes a bid pays with what was set aside for the wish. */
  #isOfWish(id: string): boolean {
    return id.startsWith('order') && this.sandbox.service(Orders).find(id, this.userId).invite !== undefined
  }

  #isPaidBack({ id }: Purchase): boolean {
    return this.sandbox
      .service(Diamonds)
      .entriesFor(id)
      .some(({ amount }) => amount > 0)
  }

  /** They read what the app tells them. */
  read(text: string): readonly string[] {
    const wrong = this.look()
    const scene = Object.keys(tellings).find((each) => tellings[each as Scene].test(text))
    if (!scene) return wrong
    const news = this.#all.findLast((each) => each.scene === scene && !each.isTold)
    if (news) news.isTold = true
    return news || text.startsWith('上次') ? wrong : [...wrong, `reads "${text}" and has no more than before`]
  }

  /** They look through all that they have of a kind. */
  see(scene: Scene): void {
    for (const purchase of this.#all) if (purchase.scene === scene) purchase.isSeen = true
  }
}
