import { reactive } from '../../lib_base/controller/reactive'
import type { ViewState } from '../../lib_base/controller/view_state'
import { Attempts } from '../../lib_base/util/attempts'
import type { DecorationMallPageData } from '../../model/decoration/decoration_mall_page_data'
import {
  type DecorationMallProduct,
  decorationStatuses,
} from '../../model/decoration/decoration_mall_product'
import type { DecorationMallTabType } from '../../model/decoration/decoration_mall_tabs'

/** One tab of the mall: what the back end sells there, and which of it the user looks at. */
export class DecorationMallTab {
  /** Busy until its first page is there, also before anybody has looked at it. */
  @reactive accessor viewState: ViewState = 'busy'
  @reactive accessor errorText = ''
  @reactive accessor data: DecorationMallPageData | undefined
  @reactive private accessor selectedItemId = ''
  readonly loads: Attempts
  isLoading = false

  constructor(
    readonly type: DecorationMallTabType,
    owner: { readonly isAlive: boolean },
  ) {
    this.loads = new Attempts(owner)
  }

  get products(): readonly DecorationMallProduct[] {
    return this.data?.products ?? []
  }

  get selectedProduct(): DecorationMallProduct | undefined {
    const { products, selectedItemId } = this
    return selectedItemId === '' ? undefined : products.find(({ itemId }) => itemId === selectedItemId)
  }

  /** The tab needs no load: what is there can be looked at, even if that is nothing. */
  get isUsable(): boolean {
    return this.viewState === 'idle' || this.viewState === 'empty'
  }

  select(product: DecorationMallProduct | undefined): void {
    this.selectedItemId = product?.itemId ?? ''
  }

  /** What is gone from the new page isn't selected any more. */
  show(data: DecorationMallPageData): void {
    this.data = data.copyWith({ products: inMallOrder(data.products) })
    this.viewState = data.products.length > 0 ? 'idle' : 'empty'
    this.errorText = ''
  }

  fail(message: string): void {
    this.viewState = 'error'
    this.errorText = message
  }

  /** The user wears this one now, and nothing else of its type. */
  putOn(product: DecorationMallProduct, ownedAt?: number): void {
    this.#change(product, (each) => {
      if (each.itemId === product.itemId) return product.copyWith({ ...using, ownedAt })
      return each.status === 'using' ? each.copyWith(owned) : each
    })
  }

  /** The user has this one, and wears what they wore. */
  own(product: DecorationMallProduct, ownedAt?: number): void {
    this.#change(product, (each) =>
      each.itemId === product.itemId ? product.copyWith({ ...owned, ownedAt }) : each,
    )
  }

  takeOff(product: DecorationMallProduct): void {
    this.own(product)
    this.data = this.data?.copyWith({ preview: this.data.preview.withoutEquippedDecoration(this.type) })
    this.select(undefined)
  }

  #change(
    product: DecorationMallProduct,
    change: (product: DecorationMallProduct) => DecorationMallProduct,
  ): void {
    if (this.data) this.show(this.data.copyWith({ products: this.data.products.map(change) }))
    this.select(product)
  }
}

const using = { status: 'using', statusLabel: '使用中' } as const
const owned = { status: 'owned', statusLabel: '已拥有' } as const

/** What the user has stands first, the newest before the others; the rest stays as the back end sorts it. */
function inMallOrder(products: readonly DecorationMallProduct[]): readonly DecorationMallProduct[] {
  const rank = ({ status, ownedAt }: DecorationMallProduct) =>
    decorationStatuses[status].isOwned ? (ownedAt ?? 0) : -Infinity
  return products.toSorted((a, b) => (rank(a) === rank(b) ? 0 : rank(b) - rank(a)))
}
