/*
 * Opens a bottom sheet where companions can be sorted and filtered by gender, and hands the
 * confirmed choice to the list's logic. The sheet starts from the logic's current filter and edits
 * a draft of its own, so nothing reaches the list while the user is still choosing. Confirming
 * closes the route with the draft, and the close button closes it with nothing. The waiting
 * function then applies the filter or does nothing.
 */
import { useState } from 'preact/hooks'
import { Radio, Radios } from '../../lib_base/widgets/basic/choices'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { SkillCompanionListLogic } from '../../logic/skill_companion/skill_companion_list_logic'
import type { SkillCompanionListFilter } from '../../model/skill_companion/skill_companion_list_filter'
import { closePath, LineIcon } from '../common/icons/line_icon'
import css from './skill_companion_filter_sheet.module.css'

/** Lets the user choose the order and the gender of companions. The list loads once they have confirmed. */
export async function showSkillCompanionFilterSheet(logic: SkillCompanionListLogic): Promise<void> {
  const filter = await XDialog.showBottomSheet<SkillCompanionListFilter>({
    builder: (route) => <FilterSheet current={logic.filter} onClose={(chosen) => route.close(chosen)} />,
  })
  // Undefined means the user left without confirming, and the old filter stays. A confirmed draft
  // is passed on even when nothing in it was changed.
  if (filter) await logic.applyFilter(filter)
}

/**
 * Pairs of filter value and label, shown in this order. The const assertion keeps the values as
 * literal types, so choosing one gives a valid sort and not just a string.
 */
const sorts = [
  ['onlineFirst', '在线优先'],
  ['orderCountFirst', '单量优先'],
  ['lowPriceFirst', '低价优先'],
  ['newcomerFirst', '新人优先'],
] as const
const genders = [
  ['all', '全部'],
  ['female', '只看女'],
  ['male', '只看男'],
] as const

interface FilterSheetProps {
  readonly current: SkillCompanionListFilter
  /** Called without a filter when the user leaves the sheet. */
  readonly onClose: (chosen?: SkillCompanionListFilter) => void
}

function FilterSheet({ current, onClose }: FilterSheetProps) {
  // The current filter is just the starting value; later renders keep the draft. Choices replace
  // it with a copy, so the logic's own filter object isn't altered and the other field is carried
  // over: picking female keeps the chosen sort.
  const [draft, setDraft] = useState(current)
  return (
    <XBottomDialogSheet
      surfaceKey="skill_companion_filter_sheet"
      showDragHandle={false}
      borderRadius="20px 20px 0 0"
    >
      <div class={css.sheet}>
        <button
          type="button"
          class={css.close}
          data-key="skill_companion_filter_close"
          aria-label="关闭"
          onClick={() => onClose()}
        >
          <LineIcon path={closePath} size={24} />
        </button>
        <Choices
          title="排序"
          choices={sorts}
          chosen={draft.sort}
          keyPrefix="skill_companion_sort_"
          onChoose={(sort) => setDraft({ ...draft, sort })}
        />
        <Choices
          title="筛选"
          choices={genders}
          chosen={draft.gender}
          keyPrefix="skill_companion_gender_"
          onChoose={(gender) => setDraft({ ...draft, gender })}
        />
        <XButton
          variant="primaryGradient"
          class={css.confirm}
          dataKey="skill_companion_filter_confirm"
          text="确定"
          height={50}
          onPressed={() => onClose(draft)}
        />
      </div>
    </XBottomDialogSheet>
  )
}

/**
 * Name is the union of values one group offers. It ties the chosen value and the callback to the
 * listed choices, so a gender can't be passed where a sort is expected.
 */
interface ChoicesProps<Name extends string> {
  readonly title: string
  readonly choices: readonly (readonly [name: Name, label: string])[]
  readonly chosen: Name
  /**
   * Put before the value to form the data key: skill_companion_sort_ and lowPriceFirst give
   * skill_companion_sort_lowPriceFirst.
   */
  readonly keyPrefix: string
  readonly onChoose: (name: Name) => void
}

/**
 * Draws one titled group of radios and keeps no state. The selected chip follows from the chosen
 * value, so a tap shows once the parent has stored it in the draft.
 */
const Choices = <Name extends string>({
  title,
  choices,
  chosen,
  keyPrefix,
  onChoose,
}: ChoicesProps<Name>) => (
  <section>
    <h2 class={css.title}>{title}</h2>
    <Radios class={css.chips} aria-label={title}>
      {choices.map(([name, label]) => (
        <Radio
          key={name}
          class={css.chip}
          isSelected={name === chosen}
          data-key={`${keyPrefix}${name}`}
          onClick={() => onChoose(name)}
        >
          {label}
        </Radio>
      ))}
    </Radios>
  </section>
)
