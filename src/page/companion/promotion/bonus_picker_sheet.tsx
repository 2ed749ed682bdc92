/*
 * Lets a companion pick how many orders to reach and how many are given for it, on two wheels that
 * depend on each other. The reach wheel decides what the gift wheel offers, so turning it puts the
 * gift back to the first of the new list. Both counts live in the sheet's state until the confirm
 * button closes the route with a new rule draft.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { Wheel, Wheels } from '../../../lib_base/widgets/wheel/wheel'
import {
  CompanionSkillBonusRuleDraft,
  type CompanionSkillPromotionOptions,
} from '../../../model/companion/companion_skill_promotion_draft'
import { PickerHeader } from '../../common/picker/picker_header'
import { wheelLook } from '../companion_single_picker_sheet'
import css from './bonus_sheets.module.css'

interface BonusPickerProps {
  readonly options: CompanionSkillPromotionOptions
  /** The rule to start from; none for a new one. */
  readonly rule?: CompanionSkillBonusRuleDraft
}

/** Asks how many orders a buyer gets free, and for how many. Nothing when the companion leaves without confirming. */
export const showCompanionSkillBonusPromotionPickerSheet = (
  options: CompanionSkillPromotionOptions,
  rule?: CompanionSkillBonusRuleDraft,
  page?: Route,
): Promise<CompanionSkillBonusRuleDraft | undefined> =>
  XDialog.showBottomSheet<CompanionSkillBonusRuleDraft>({
    page,
    builder: () => <BonusPickerSheet options={options} rule={rule} />,
  })

function BonusPickerSheet({ options, rule }: BonusPickerProps) {
  const route = useRoute()
  // Drops a reach for which no gift is smaller. Reaches 1 and 2 with gifts 2 and 3 leave nothing,
  // since not even 2 is below 2.
  const reachCounts = options.bonusReachCounts.filter((reach) =>
    options.bonusGiftCounts.some((gift) => gift < reach),
  )
  // The initializer runs on the first render only, so `rule` sets the start and doesn't undo later
  // turns.
  const [reachCount, setReachCount] = useState(() => oneOf(reachCounts, rule?.reachCount))
  // Worked out from the current reach on each render, so the gift wheel follows without a state of
  // its own.
  const giftCounts = reachCount === undefined ? [] : options.bonusGiftCountsForReach(reachCount)
  const [giftCount, setGiftCount] = useState(() => oneOf(giftCounts, rule?.giftCount))
  // Undefined when either count is missing. That swaps the wheels for the empty text and also
  // leaves the header without an `onConfirm`, so there is nothing to confirm.
  const chosen =
    reachCount !== undefined && giftCount !== undefined
      ? new CompanionSkillBonusRuleDraft({ reachCount, giftCount })
      : undefined
  const turnReach = (index: number) => {
    const reach = reachCounts[index]
    // An index outside the list leaves both counts as they were.
    if (reach === undefined) return
    setReachCount(reach)
    // Asks with the new `reach`, because `giftCounts` still belongs to the old one until the next
    // render. Turning from 6 with gift 4 to a reach of 4, which offers 1 to 3, gives gift 1; a
    // kept 4 would have no row on the wheel and an index of -1.
    setGiftCount(options.bonusGiftCountsForReach(reach)[0])
  }
  return (
    <XBottomDialogSheet
      surfaceKey="companion_skill_bonus_picker_sheet"
      headerPadding={{ left: 8, top: 20, right: 8 }}
      header={
        <PickerHeader
          title="满赠优惠"
          confirmKey="companion_skill_bonus_picker_confirm"
          onConfirm={chosen && (() => route?.close(chosen))}
        />
      }
    >
      {chosen ? (
        <Wheels>
          <Wheel
            {...wheelLook}
            items={reachCounts}
            selected={reachCounts.indexOf(chosen.reachCount)}
            labelOf={(count) => `满${count}`}
            label="满几单"
            onTurn={turnReach}
            dataKey="companion_skill_bonus_reach_picker"
          />
          <Wheel
            {...wheelLook}
            items={giftCounts}
            selected={giftCounts.indexOf(chosen.giftCount)}
            labelOf={(count) => `赠${count}`}
            label="赠几单"
            onTurn={(index) => setGiftCount(giftCounts[index])}
            dataKey="companion_skill_bonus_gift_picker"
          />
        </Wheels>
      ) : (
        <p class={css.nothing}>暂无可用满赠选项</p>
      )}
    </XBottomDialogSheet>
  )
}

/** The wanted count when it is on offer, else the first one. */
const oneOf = (counts: readonly number[], wanted: number | undefined): number | undefined =>
  counts.find((count) => count === wanted) ?? counts[0]
