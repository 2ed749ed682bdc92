/*
 * Holds the form for one service of a skill, filled from the route's arguments, and closes the
 * route with a new draft when the form is complete. The selections are kept as ids, and the price
 * itself is looked up among the offered options when it is read. Nothing is sent to the back end
 * here: the opener receives the draft as the route's result.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { TextController } from '../../lib_base/controller/text_controller'
import type { Route } from '../../lib_base/routers/route'
import { countCharacters } from '../../lib_base/util/characters'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CompanionSkillServiceSettingArgs } from '../../model/companion/companion_skill_route_args'
import {
  type CompanionSkillPriceOption,
  CompanionSkillServiceItemDraft,
  findSkillPriceOption,
} from '../../model/companion/companion_skill_service_item_draft'
import { nextMicros } from '../../platform/clock/clock'

export const NAME_LENGTH = 12
export const DESCRIPTION_LENGTH = 150

/** One service of a skill: its name, its explanation and its price. Only the skill's own page saves it. */
export class CompanionSkillServiceSettingLogic extends BaseLogic {
  readonly nameController: TextController
  readonly descriptionController: TextController
  @reactive accessor selectedSkillPriceOptionId: string
  @reactive accessor selectedUnitTemplateId: string
  @reactive accessor selectedUnitTemplateName: string
  readonly #initialItem: CompanionSkillServiceItemDraft

  constructor(
    readonly args: CompanionSkillServiceSettingArgs,
    private readonly route: Route,
    options: BaseLogicOptions = {},
  ) {
    // Nothing has to be loaded, so the page starts idle; `options` comes last and may override
    // that.
    super({ viewState: 'idle', ...options })
    const { skillPriceOptions, normalizedServiceItemId, nextSortOrder } = args
    // A service without an id yet gets a local one made from the clock. The sort order is at least
    // 1, so a `nextSortOrder` of 0 becomes 1.
    const item =
      args.serviceItem ??
      CompanionSkillServiceItemDraft.empty(
        normalizedServiceItemId || `local-${nextMicros()}`,
        Math.max(1, nextSortOrder),
      )
    // A default price wins; otherwise the first one with an id that isn't blank is taken.
    const usualPrice =
      skillPriceOptions.find(({ isDefault }) => isDefault) ??
      skillPriceOptions.find(({ id }) => id.trim() !== '')
    this.#initialItem = item
    this.nameController = new TextController(item.name)
    this.descriptionController = new TextController(item.description)
    // A price id the item already has is kept even if it is no longer offered.
    // `selectedSkillPrice` is then undefined, and the user has to choose again before saving.
    this.selectedSkillPriceOptionId = item.skillPriceOptionId.trim() || (usualPrice?.id ?? '')
    this.selectedUnitTemplateId = item.unitTemplateId
    this.selectedUnitTemplateName = item.unitTemplateName
  }

  get selectedSkillPrice(): CompanionSkillPriceOption | undefined {
    return findSkillPriceOption(this.args.skillPriceOptions, this.selectedSkillPriceOptionId)
  }

  selectSkillPriceOption(id: string): void {
    // Stores the id of the option found, or '' when there is none, so an unknown id undoes an
    // earlier choice.
    this.selectedSkillPriceOptionId = findSkillPriceOption(this.args.skillPriceOptions, id)?.id ?? ''
  }

  selectUnitTemplate(id: string): void {
    // Only the id passed in is trimmed; the options' own ids are compared as they are. Without a
    // match, id and name are cleared together so that they never describe different units.
    const unit = this.args.unitTemplateOptions.find((option) => option.id === id.trim())
    this.selectedUnitTemplateId = unit?.id ?? ''
    this.selectedUnitTemplateName = unit?.name ?? ''
  }

  /** Hands the service to the skill's page, once it is complete. */
  saveLocal = (): void => {
    const name = this.nameController.text.trim()
    const description = this.descriptionController.text.trim()
    // Read once, so that the check and the draft use the same price. `#faultOf` reports a missing
    // price already; testing `price` as well lets the compiler treat it as defined below.
    const price = this.selectedSkillPrice
    const fault = this.#faultOf(name, description)
    if (fault || !price) {
      AppToast.show(fault)
      return
    }
    // `copyWith` starts from the initial item, so what isn't listed here, such as its id and sort
    // order, carries over.
    this.route.close(
      this.#initialItem.copyWith({
        name,
        description,
        skillPriceOptionId: price.id,
        skillPriceText: price.resolvedDisplayText,
        unitPrice: price.diamondAmount,
        unitTemplateId: this.selectedUnitTemplateId,
        unitTemplateName: this.selectedUnitTemplateName,
      }),
    )
    AppToast.show('已更新，返回后点击保存生效')
  }

  /** What the user has to mend first, or ''. */
  #faultOf(name: string, description: string): string {
    // Expects trimmed text. The order of the checks is the order in which the user hears of
    // faults. Both limits are inclusive, so 12 characters pass and 13 don't, and an empty
    // description is allowed.
    if (name === '') return '请填写服务名称'
    if (countCharacters(name) > NAME_LENGTH) return `服务名称不能超过${NAME_LENGTH}个字`
    if (countCharacters(description) > DESCRIPTION_LENGTH) return `服务说明不能超过${DESCRIPTION_LENGTH}个字`
    if (!this.selectedSkillPrice) return '请选择技能价档'
    return this.selectedUnitTemplateId.trim() === '' ? '请选择单位' : ''
  }
}
