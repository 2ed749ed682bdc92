import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { requireMap } from '../../lib_base/util/record_reader'
import {
  InviteOrderListResp,
  InviteOrderStatus,
  type InviteOrderSummaryResp,
} from '../../model/invite_order/invite_order_models'

/** What users publish for companions to bid on. It fails with a text for the user. */
export class AppInviteOrderApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** The newest twenty of the signed-in user's own that stand so; of all when no status is named. */
  async fetchMyList(wanted: readonly InviteOrderStatus[]): Promise<readonly InviteOrderSummaryResp[]> {
    const names = new Set(wanted.filter((status) => status !== 'unknown'))
    const statuses = [...names].map((status) => InviteOrderStatus[status])
    const { items } = await answerOf(this.api, {
      method: 'post',
      name: '我的约单列表请求',
      about: `statuses=${statuses.join()}`,
      path: ApiPaths.inviteOrders.list,
      data: { page: 1, pageSize: 20, ...(statuses.length > 0 && { statuses }) },
      parser: (data) => InviteOrderListResp.fromJson(requireMap(data)),
      describe: (answer) => `count=${answer.items.length}`,
      level: 'error',
      fallback: '加载约单列表失败',
    })
    return items
  }
}
