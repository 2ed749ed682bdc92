/*
 * Drives a two-tab list of gift records, with one paged list for gifts sent and one for gifts
 * received. The route arguments are parsed once in the constructor; they pick the first tab and
 * supply the two scene values that go with each page request. Both lists are built up front in the
 * same way, but opening the page asks only the tabs' current list to load.
 */
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { ListTabs } from '../../lib_base/controller/list_tabs'
import { PagedList, pageAfter } from '../../lib_base/controller/paged_list'
import type { GiftRecordItem } from '../../model/gift/gift_record_models'
import { GiftRecordRouteArgs, type GiftRecordTab } from '../../model/gift/gift_record_route_args'
import { GiftRecordApiService } from '../../service/gift/gift_record_api_service'

const verbs: Readonly<Record<GiftRecordTab, string>> = { sent: '送礼', received: '收礼' }

/** What the user gave, and what they got. */
export class GiftRecordLogic extends BaseLogic {
  readonly tabs: ListTabs<GiftRecordTab, GiftRecordItem>
  readonly #service: Pick<GiftRecordApiService, 'fetchPage'>
  readonly #args: GiftRecordRouteArgs

  constructor(args: unknown, service: Pick<GiftRecordApiService, 'fetchPage'> = new GiftRecordApiService()) {
    super({ viewState: 'idle' })
    // Must be set before the lists are built, since #listOf reads the scenes from it at once.
    this.#args = GiftRecordRouteArgs.tryParse(args)
    this.#service = service
    this.tabs = new ListTabs(this.#args.initialTab, {
      sent: this.#listOf('sent'),
      received: this.#listOf('received'),
    })
  }

  protected override onInit(): void {
    void this.tabs.list.loadIfNeeded()
  }

  #listOf(tab: GiftRecordTab): PagedList<GiftRecordItem> {
    const { sourceScene, giftScene } = this.#args
    const failed = `${verbs[tab]}记录加载失败`
    return new PagedList(
      this,
      async (page = 1, held) => {
        const answer = await this.#service.fetchPage(tab, { page, sourceScene, giftScene })
        // The count includes the page that just came: with held at 20 and 20 records in the
        // answer, pageAfter is given 40.
        return { items: answer.list, next: pageAfter(answer, held + answer.list.length) }
      },
      {
        // A gift that comes while one reads moves the others on by one.
        idOf: (record) => record.id || record,
        name: '礼物记录',
        about: () => `tab=${tab}`,
        fallback: { first: failed, refresh: failed, more: `更多${failed}` },
      },
    )
  }
}
