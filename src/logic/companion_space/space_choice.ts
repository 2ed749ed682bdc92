import { reactive } from '../../lib_base/controller/reactive'
import type {
  CompanionSpaceRouteArgs,
  CompanionSpaceTab,
} from '../../model/companion_space/companion_space_route_args'
import type {
  CompanionSpaceServiceItem,
  CompanionSpaceSkill,
} from '../../model/companion_space/companion_space_skill'
import type { CompanionSpaceLogic } from './companion_space_logic'

/** What the visitor has chosen on one page of a space. Pages of the same space share all else. */
export class SpaceChoice {
  @reactive private accessor tab: CompanionSpaceTab = 'profile'
  /** What was asked for; it counts while the space has it. */
  @reactive private accessor skillId = ''
  @reactive private accessor serviceItemId = ''

  /** Can be made before the space is there. */
  constructor(
    private readonly logic: Pick<CompanionSpaceLogic, 'posts' | 'skills' | 'space'>,
    {
      initialTab = 'profile',
      initialCompanionSkillId,
      initialServiceItemId,
    }: Partial<CompanionSpaceRouteArgs>,
  ) {
    this.#choose(initialCompanionSkillId, initialServiceItemId)
    this.selectTab(initialTab)
  }

  /** The tab that can be shown: who offers nothing has no skills to show. */
  get shownTab(): CompanionSpaceTab {
    const hasSkills = (this.logic.space?.skills.length ?? 0) > 0
    return this.tab === 'skill' && !hasSkills ? 'profile' : this.tab
  }

  get selectedSkill(): CompanionSpaceSkill | undefined {
    const { space } = this.logic
    return space?.skillById(this.skillId) ?? space?.firstOrderableSkill ?? space?.sortedSkills[0]
  }

  /** What an order would be for. Only the selected skill's own services count. */
  get selectedServiceItem(): CompanionSpaceServiceItem | undefined {
    return this.serviceItemFor(this.selectedSkill?.id ?? '')
  }

  /** The chosen one, if it can be ordered and belongs to the skill; else the skill's default. */
  serviceItemFor(skillId: string): CompanionSpaceServiceItem | undefined {
    const { space } = this.logic
    const items = space?.orderableServiceItemsForSkill(skillId) ?? []
    return items.find(({ id }) => id === this.serviceItemId) ?? space?.defaultServiceItemForSkill(skillId)
  }

  selectTab = (tab: CompanionSpaceTab): void => {
    this.tab = tab
    this.loadTab()
  }

  /** What the tab shows, if that is loaded on its own and isn't there. */
  loadTab(): void {
    if (this.tab === 'dynamics') void this.logic.posts.list.loadIfNeeded()
    if (this.tab === 'skill') void this.logic.skills.load()
  }

  /** With its default service. */
  selectSkill = (skillId: string): void => {
    this.#choose(skillId)
    this.selectTab('skill')
  }

  /**
   * For a swipe, which leaves every skill's service as it is: browsers before Chromium 120 turn the pages back when one of
   * them changes its height under the finger.
   */
  turnToSkill = (skillId: string): void => {
    this.skillId = skillId
    this.selectTab('skill')
  }

  selectServiceItem({ companionSkillId, id }: CompanionSpaceServiceItem): void {
    this.#choose(companionSkillId, id)
  }

  #choose(skillId = '', serviceItemId = ''): void {
    this.skillId = skillId.trim()
    this.serviceItemId = serviceItemId.trim()
  }
}
