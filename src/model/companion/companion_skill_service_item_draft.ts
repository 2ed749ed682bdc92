import { int, jsonRecord, text, truth } from '../../lib_base/util/json_record'

/** A price that the platform allows for a skill. */
export class CompanionSkillPriceOption extends jsonRecord({
  id: text(),
  diamondAmount: int(),
  displayText: text(),
  isDefault: truth(),
}) {
  get resolvedDisplayText(): string {
    return this.displayText.trim() || diamondText(this.diamondAmount)
  }
}

/** A blank id finds nothing, even when an option came without an id. */
export const findSkillPriceOption = (
  options: readonly CompanionSkillPriceOption[],
  id: string,
): CompanionSkillPriceOption | undefined =>
  options.find((option) => option.id !== '' && option.id === id.trim())

/** One of the services that a companion sells of a skill. */
export class CompanionSkillServiceItemDraft extends jsonRecord({
  /** Begins with "local-" until the back end has given it one. */
  id: text(),
  name: text(),
  description: text(),
  skillPriceOptionId: text(),
  skillPriceText: text(),
  /** In diamonds. */
  unitPrice: int(),
  unitTemplateId: text(),
  unitTemplateName: text(),
  /** From 1. */
  sortOrder: int(),
}) {
  static empty = (id: string, sortOrder: number) => CompanionSkillServiceItemDraft.fromJson({ id, sortOrder })

  /** Complete enough to be sold. */
  get isValid(): boolean {
    const texts = [this.name, this.skillPriceOptionId, this.unitTemplateId]
    return texts.every((each) => each.trim() !== '') && this.unitPrice > 0
  }

  /** Old items come with the id of their price alone. */
  withPriceText(options: readonly CompanionSkillPriceOption[]): CompanionSkillServiceItemDraft {
    if (this.skillPriceOptionId.trim() === '' || this.skillPriceText.trim() !== '') return this
    const option = findSkillPriceOption(options, this.skillPriceOptionId)
    return this.copyWith({ skillPriceText: option?.resolvedDisplayText ?? diamondText(this.unitPrice) })
  }

  toSubmitJson() {
    return {
      id: this.id.trim(),
      name: this.name.trim(),
      description: this.description.trim(),
      skillPriceOptionId: this.skillPriceOptionId.trim(),
      unitPrice: this.unitPrice,
      unitTemplateId: this.unitTemplateId.trim(),
    }
  }
}

const diamondText = (amount: number) => (amount > 0 ? `${amount}钻` : '')
