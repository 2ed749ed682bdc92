/*
 * Loads the user and three summaries for the mine tab, and posts changes of identity and of the
 * companion's two statuses. The reads don't depend on one another. Both status changes go through
 * one private method and come back as a companion overview, and an identity change comes back as a
 * user, so a caller can take the new state from the answer.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { asRecord } from '../../lib_base/util/json_record'
import { requireMap } from '../../lib_base/util/record_reader'
import { CompanionManageOverviewResp } from '../../model/companion/companion_manage_overview_resp'
import {
  CompanionAcceptOrderStatus,
  CompanionOnlineVisibilityStatus,
} from '../../model/companion/companion_status'
import { CouponSummaryResp } from '../../model/coupon/coupon_summary_resp'
import { VisitRecordSummaryResp } from '../../model/social/visit_record_summary_resp'
import { UserIdentity } from '../../model/user/user_enums'
import type { UserResp } from '../../model/user/user_resp'
import { IncomeWalletPageResp } from '../../model/wallet/income_wallet_page_resp'
import { loadCurrentUserProfileFromServer, readUser } from '../user/current_user_api_service'

const readOverview = asRecord(CompanionManageOverviewResp)

/** What the mine tab shows and changes. Each request fails with a text for the user. */
export class HomeProfileApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * The public methods are arrow fields, so each keeps its `this` when it is handed on as a bare
   * callback.
   */
  fetchUser = (): Promise<UserResp> => loadCurrentUserProfileFromServer(this.api)

  fetchCouponSummary = () =>
    answerOf(this.api, {
      name: '我的页优惠券摘要请求',
      trace: 'home_coupon_summary',
      path: ApiPaths.coupons.summary,
      parser: (data) => CouponSummaryResp.fromJson(requireMap(data)),
      describe: ({ availableCount }) => `available=${availableCount}`,
      fallback: '优惠券摘要读取失败',
    })

  fetchIncomeSummary = () =>
    answerOf(this.api, {
      name: '我的页收入摘要请求',
      trace: 'home_income_summary',
      path: ApiPaths.wallet.incomeInfo,
      parser: (data) => IncomeWalletPageResp.fromJson(requireMap(data)),
      describe: ({ availableIncomeAmount }) => `availableIncomeAmount=${availableIncomeAmount}`,
      fallback: '收入摘要读取失败',
    })

  fetchVisitSummary = () =>
    answerOf(this.api, {
      name: '我的页访问记录摘要请求',
      trace: 'home_visit_summary',
      path: ApiPaths.social.visitSummary,
      parser: (data) => VisitRecordSummaryResp.fromJson(data),
      describe: ({ viewedTotal, visitorTotal }) => `viewed=${viewedTotal} visitor=${visitorTotal}`,
      fallback: '访问记录摘要读取失败',
    })

  /**
   * For a numeric enum, indexing it with its own value gives the member's name, so the request
   * carries a name while `about` shows the plain value. Renaming a member would then change what
   * is sent.
   */
  switchIdentity = (target: UserIdentity) =>
    answerOf(this.api, {
      method: 'post',
      name: '我的页身份切换请求',
      trace: 'home_identity_switch_request',
      about: `target=${target}`,
      path: ApiPaths.users.switchIdentity,
      data: { targetIdentity: UserIdentity[target] },
      parser: readUser,
      // This identity comes from the answer and the one in `about` from the call, so the two show
      // whether the switch took effect.
      describe: ({ currentIdentity }) => `currentIdentity=${currentIdentity}`,
      fallback: '身份切换失败，请重试',
    })

  changeAcceptOrderStatus = (status: CompanionAcceptOrderStatus) =>
    this.#changeStatus(
      { name: '我的页陪玩接单状态请求', trace: 'home_companion_accept_request' },
      ApiPaths.companions.acceptOrderStatus,
      { acceptOrderStatus: CompanionAcceptOrderStatus[status] },
    )

  changeOnlineVisibility = (status: CompanionOnlineVisibilityStatus) =>
    this.#changeStatus(
      { name: '我的页陪玩在线状态请求', trace: 'home_companion_visibility_request' },
      ApiPaths.companions.onlineVisibility,
      { onlineVisibilityStatus: CompanionOnlineVisibilityStatus[status] },
    )

  /**
   * `data` holds one field, and its value doubles as the text for `about`: { acceptOrderStatus:
   * 'X' } gives `status=X`. A second field would be joined to it with a comma, as in `status=X,Y`.
   */
  #changeStatus(log: { readonly name: string; readonly trace: string }, path: string, data: object) {
    return answerOf(this.api, {
      ...log,
      method: 'post',
      about: `status=${Object.values(data)}`,
      path,
      data,
      parser: readOverview,
      fallback: '状态更新失败，请重试',
    })
  }
}
