import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { parseJson } from '../../lib_base/util/json'
import { asRecord } from '../../lib_base/util/json_record'
import { readRecords } from '../../lib_base/util/record_reader'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { CompanionUnitTemplateOption } from '../../model/companion/companion_unit_template_option'
import { browserPreferences, type Preferences } from '../../platform/preferences/preferences'

type Options = readonly CompanionUnitTemplateOption[]

const storageKey = 'veltrano_unit_template_options_v1'
const readOptions = (list: unknown): Options => readRecords(list, asRecord(CompanionUnitTemplateOption))

/** The units that services are sold in, kept on the device. */
export class UnitTemplateManager {
  static #instance: UnitTemplateManager | undefined
  static get instance(): UnitTemplateManager {
    UnitTemplateManager.#instance ??= new UnitTemplateManager()
    return UnitTemplateManager.#instance
  }

  #options: Options = []
  readonly #loads = new SingleFlight<Options>()

  constructor(
    private readonly api: ApiClient = ApiClient.instance,
    private readonly preferences: Preferences = browserPreferences,
  ) {
    try {
      const text = preferences.get(storageKey) ?? ''
      if (text.trim() !== '') this.#options = readOptions(parseJson(text))
    } catch (error) {
      logger.error('单位模板缓存解析失败', { error })
    }
  }

  getAll(): Options {
    return this.#options
  }

  async fetchIfNeeded(): Promise<Options> {
    return this.#options.length > 0 ? this.#options : this.refresh()
  }

  /** Asks the back end. Fails with a text for the user, and the units that are known stay. */
  refresh(): Promise<Options> {
    return this.#loads.run(async () => {
      this.#options = await answerOf(this.api, {
        name: '单位模板请求',
        path: ApiPaths.catalogues.unitTemplateOptions,
        parser: readOptions,
        describe: (options) => `optionCount=${options.length}`,
        fallback: '单位模板加载失败',
      })
      this.#keep()
      return this.#options
    })
  }

  #keep(): void {
    try {
      this.preferences.set(storageKey, JSON.stringify(this.#options.map((option) => option.toJson())))
    } catch (error) {
      logger.error(`单位模板缓存写入失败: optionCount=${this.#options.length}`, { error })
    }
  }
}
