/*
 * Keeps two tabs, people the user has viewed and people who viewed the user, each a paged list
 * that `peopleList` fills from `fetchVisits`. Opening loads the current tab only. The time of a
 * visit is put into words when the text is asked for, against `serverNow`, so it isn't stored with
 * the item.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { ListTabs } from '../../lib_base/controller/list_tabs'
import { formatVisitRecordRelativeTime, type VisitRecordItem } from '../../model/social/visit_record_models'
import type { VisitRecordRouteArgs, VisitRecordTab } from '../../model/social/visit_record_route_args'
import { openCompanionSpace } from '../../service/companion/open_companion_pages'
import { SocialApiService } from '../../service/social/social_api_service'
import { peopleList } from './people_list'

/**
 * These texts also name the lists in their failure messages, as in "最近访客加载失败".
 */
const labels: Readonly<Record<VisitRecordTab, string>> = { viewed: '我看过的人', visitors: '最近访客' }
const verbs: Readonly<Record<VisitRecordTab, string>> = { viewed: '你看过Ta', visitors: 'Ta看过你' }

/** Whom the user has looked at, and who has looked at the user. */
export class VisitRecordLogic extends BaseLogic {
  readonly labels = labels
  readonly tabs: ListTabs<VisitRecordTab, VisitRecordItem>

  constructor({ initialTab }: VisitRecordRouteArgs, options: BaseLogicOptions = {}) {
    super({ viewState: 'idle', ...options })
    // Made after `super`, which provides `this.api`, and shared by both lists.
    const service = new SocialApiService(this.api)
    const listOf = (tab: VisitRecordTab) =>
      peopleList(this, labels[tab], (page) => service.fetchVisits(tab, page))
    this.tabs = new ListTabs(initialTab, { viewed: listOf('viewed'), visitors: listOf('visitors') })
  }

  protected override onInit(): void {
    void this.tabs.list.loadIfNeeded()
  }

  /** "3分钟前 Ta看过你" */
  actionTextOf = (tab: VisitRecordTab, { visitTime }: VisitRecordItem): string =>
    `${formatVisitRecordRelativeTime(visitTime, this.serverNow)} ${verbs[tab]}`

  openSpace = ({ user: { userId } }: VisitRecordItem): Promise<void> =>
    openCompanionSpace({ userId, initialTab: 'profile' })
}
