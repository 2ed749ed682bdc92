import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList, pageAfter } from '../../lib_base/controller/paged_list'
import { WalletRecordApiService } from '../../service/wallet/wallet_record_api_service'

/** Where the user's diamonds came from, and where they went. */
export class DiamondRecordLogic extends BaseLogic {
  readonly #service = new WalletRecordApiService(this.api)

  readonly records = new PagedList(
    this,
    async (page = 1, held) => {
      const answer = await this.#service.fetchDiamondRecords(page)
      return { items: answer.records, next: pageAfter(answer, held + answer.records.length) }
    },
    {
      // What is spent while one reads moves the others on by one.
      idOf: (record) => record.id || record,
      name: '钻石记录',
      fallback: { first: '收支记录加载失败', refresh: '收支记录刷新失败', more: '更多记录加载失败' },
    },
  )

  protected override onInit(): void {
    void this.records.load()
  }
}
