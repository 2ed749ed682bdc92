import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import type { DynamicPublishSkillOption } from '../../../model/dynamic/dynamic_publish'
import type { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'

/** The skills that a companion's post can lead to, and the one that it does. */
export class DynamicPublishSkills {
  @reactive accessor options: readonly DynamicPublishSkillOption[] = []
  @reactive accessor selected: DynamicPublishSkillOption | undefined
  readonly loading: UserAction
  #isLoaded = false

  constructor(
    page: { readonly isAlive: boolean },
    private readonly api: DynamicPostApiService,
  ) {
    this.loading = new UserAction(page, { fallback: '关联技能加载失败', afterClose: 'keepQuiet' })
  }

  get selectedSkillDisplayText(): string {
    return this.selected?.selectionDisplayText || '关联技能'
  }

  /** What failed is tried again the next time. */
  async ensureLoaded(): Promise<void> {
    if (this.#isLoaded) return
    await this.loading.run(async () => {
      this.options = await this.api.fetchPublishSkillOptions()
      this.#isLoaded = true
    })
  }
}
