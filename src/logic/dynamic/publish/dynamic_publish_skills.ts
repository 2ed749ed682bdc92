import { reactive } from '../../../lib_base/controller/reactive'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import type { DynamicPublishSkillOption } from '../../../model/dynamic/dynamic_publish'
import type { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'

interface Page {
  readonly isAlive: boolean
}

/** The skills that a companion's post can lead to, and the one that it does. */
export class DynamicPublishSkills {
  @reactive accessor options: readonly DynamicPublishSkillOption[] = []
  @reactive accessor selected: DynamicPublishSkillOption | undefined
  @reactive accessor isLoading = false
  #isLoaded = false

  constructor(
    private readonly page: Page,
    private readonly api: DynamicPostApiService,
  ) {}

  get selectedSkillDisplayText(): string {
    return this.selected?.selectionDisplayText || '关联技能'
  }

  /** What failed is tried again the next time. */
  async ensureLoaded(): Promise<void> {
    if (this.isLoading || this.#isLoaded) return
    this.isLoading = true
    try {
      this.options = await this.api.fetchPublishSkillOptions()
      this.#isLoaded = true
    } catch (error) {
      if (this.page.isAlive) toastError(error, '关联技能加载失败')
    } finally {
      this.isLoading = false
    }
  }
}
