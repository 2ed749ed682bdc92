/*
 * Reads the diamond records, the income page and the income records, each with one request that
 * answerOf carries out. The two lists are posted a page at a time with a fixed size, and their
 * answers bring the records along with a total. The class keeps no place in a list, so the caller
 * counts the pages.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { DiamondTxnPageResp } from '../../model/wallet/diamond_record_models'
import { type IncomeRecordPageReq, IncomeRecordPageResp } from '../../model/wallet/income_record_models'
import { IncomeRecordFilter } from '../../model/wallet/income_record_route_args'
import { IncomeWalletPageResp } from '../../model/wallet/income_wallet_page_resp'

/**
 * Shared by the two record lists; the income page has a text of its own.
 */
const fallback = '收支记录读取失败'

/** What came and went, the newest first, and what there is of income. Pages are counted from 1. */
export class WalletRecordApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * With 50 to a page, page 3 stands for records 101 to 150.
   */
  fetchDiamondRecords = (page: number): Promise<DiamondTxnPageResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '钻石记录请求',
      trace: 'diamond_records',
      about: `page=${page}`,
      path: ApiPaths.wallet.diamondRecords,
      data: { page, pageSize: 50 },
      parser: asRecord(DiamondTxnPageResp),
      describe: ({ records, total }) => `recordCount=${records.length} total=${total}`,
      fallback,
    })

  fetchIncomeInfo = (): Promise<IncomeWalletPageResp> =>
    answerOf(this.api, {
      name: '收入钱包页面信息请求',
      trace: 'income_wallet_page',
      path: ApiPaths.wallet.incomeInfo,
      parser: asRecord(IncomeWalletPageResp),
      describe: ({ availableIncomeAmount }) => `available=${availableIncomeAmount}`,
      fallback: '收入页读取失败',
    })

  /**
   * The caller names a filter by its key, and IncomeRecordFilter turns that into the value to
   * send; `about` shows the key. A missing month becomes an empty text in `about` alone, while the
   * body gets monthKey as it came. With 20 to a page, page 3 stands for records 41 to 60.
   */
  fetchIncomeRecords = ({ filter, page, monthKey }: IncomeRecordPageReq): Promise<IncomeRecordPageResp> =>
    answerOf(this.api, {
      method: 'post',
      name: '收入记录请求',
      trace: 'income_records',
      about: `page=${page} filter=${filter} month=${monthKey ?? ''}`,
      path: ApiPaths.wallet.incomeRecords,
      data: { page, pageSize: 20, filter: IncomeRecordFilter[filter], monthKey },
      parser: asRecord(IncomeRecordPageResp),
      describe: ({ list, total, noMore }) => `recordCount=${list.length} total=${total} noMore=${noMore}`,
      fallback,
    })
}
