import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import type { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import { nextMicros } from '../../platform/clock/clock'

const mostOptions = 12

export interface InterestChoiceOptions extends BaseLogicOptions {
  readonly fetchOptions: () => Promise<readonly InterestCategoryOption[]>
  readonly selectedIds: readonly string[]
}

/** What the user may take an interest in, and what he has chosen of it. */
export class InterestChoiceLogic extends BaseLogic {
  @reactive accessor options: readonly InterestCategoryOption[] = []
  /** In the order chosen. */
  @reactive accessor selectedIds: ReadonlySet<string>
  readonly #fetchOptions: () => Promise<readonly InterestCategoryOption[]>
  #isLoading = false

  constructor({ fetchOptions, selectedIds, ...options }: InterestChoiceOptions) {
    super(options)
    this.#fetchOptions = fetchOptions
    this.selectedIds = new Set(selectedIds)
  }

  toggleInterest(option: InterestCategoryOption): void {
    const selected = new Set(this.selectedIds)
    if (!selected.delete(option.id)) selected.add(option.id)
    this.selectedIds = selected
  }

  retryInterestOptionsLoad = () => this.ensureInterestOptionsLoaded({ forceRefresh: true })

  async ensureInterestOptionsLoaded({ forceRefresh = false } = {}): Promise<void> {
    if (this.#isLoading) {
      logger.info('资料完善兴趣技能加载已忽略: 正在加载')
      return
    }
    if (!forceRefresh && this.options.length > 0) {
      logger.info(
        `资料完善兴趣技能加载已忽略: forceRefresh=${forceRefresh} currentCount=${this.options.length}`,
      )
      return
    }
    this.#isLoading = true
    this.setBusy()
    const traceId = `profile_setup_interest_${nextMicros()}`
    logger.info(`资料完善兴趣技能加载开始: traceId=${traceId} forceRefresh=${forceRefresh}`)
    try {
      const options = distinct(await this.#fetchOptions()).slice(0, mostOptions)
      if (!this.isAlive) return
      const ids = new Set(options.map(({ id }) => id))
      this.options = options
      this.selectedIds = new Set([...this.selectedIds].filter((id) => ids.has(id)))
      if (options.length > 0) this.setIdle()
      else this.setEmpty()
      const counts = `count=${options.length} selectedCount=${this.selectedIds.size}`
      logger.info(`资料完善兴趣技能加载成功: traceId=${traceId} ${counts}`)
    } catch (error) {
      logger.error(`资料完善兴趣技能加载失败: traceId=${traceId}`, { error })
      this.options = []
      this.setFailed(error, '获取兴趣技能失败')
    } finally {
      this.#isLoading = false
    }
  }
}

function distinct(options: readonly InterestCategoryOption[]): readonly InterestCategoryOption[] {
  const found = new Map<string, InterestCategoryOption>()
  for (const option of options) if (!found.has(option.id)) found.set(option.id, option)
  return [...found.values()]
}
