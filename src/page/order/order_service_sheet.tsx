/*
 * Shows a bottom sheet that lists the companion's services and marks the one in use. Taps change
 * state in the sheet only; confirming hands the whole option, not just its id, to
 * logic.selectService.
 */
import { useState } from 'preact/hooks'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { OrderConfirmLogic } from '../../logic/order/order_confirm_logic'
import { OrderChoice, OrderChoiceSheet } from './order_choice_sheet'
import css from './order_service_sheet.module.css'

/** Lets the buyer take another of the companion's services. */
export const showOrderServiceSheet = (logic: OrderConfirmLogic) =>
  XDialog.showBottomSheet({ builder: () => <OrderServiceSheet logic={logic} /> })

function OrderServiceSheet({ logic }: { readonly logic: OrderConfirmLogic }) {
  // The order's selection is only the starting value. Later renders keep what was tapped, even if
  // the logic's selection changes meanwhile.
  const [chosen, choose] = useState(logic.selectedServiceOption)
  const { serviceOptions } = logic
  // Services of different skills may have the same name.
  const tellsSkill = new Set(serviceOptions.map(({ companionSkillId }) => companionSkillId)).size > 1
  // With nothing chosen, onConfirm receives no handler. Rows compare trimmed ids, so 'a ' and 'a'
  // count as the same service. The skill's name shows only when the options span at least two
  // companionSkillId values.
  return (
    <OrderChoiceSheet
      title="选择服务"
      confirmText="确认"
      listKey="order_confirm_service_list"
      maxHeight={430}
      onConfirm={chosen && (() => void logic.selectService(chosen))}
    >
      {serviceOptions.map((option) => (
        <OrderChoice
          key={option.serviceItemId}
          isSelected={option.serviceItemId.trim() === chosen?.serviceItemId.trim()}
          onChoose={() => choose(option)}
        >
          <span class={css.service}>
            <b>
              {option.displayServiceName}
              {tellsSkill && option.skillName && <i>{option.skillName}</i>}
            </b>
            <em>{option.displayPriceText}</em>
            {option.serviceItemDescription.trim() && <small>{option.serviceItemDescription.trim()}</small>}
          </span>
        </OrderChoice>
      ))}
    </OrderChoiceSheet>
  )
}
