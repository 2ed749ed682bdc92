import { useState } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { Wheel, Wheels } from '../../../lib_base/widgets/wheel/wheel'
import type { InviteGenderRequirement } from '../../../model/invite_order/invite_order_models'
import type { InvitePriceOption } from '../../../model/invite_order/invite_order_publish_models'
import { inviteGenderLabels } from '../../../model/invite_order/invite_order_texts'
import { InviteSheet } from './invite_sheet'

interface WheelSheetProps<Item> {
  readonly title: string
  /** "invite_order_price" gives "invite_order_price_sheet". */
  readonly name: string
  /** At least one. */
  readonly items: readonly Item[]
  /** Tells the item to start on; the first one when it is none of them. */
  readonly isChosen: (item: Item) => boolean
  readonly labelOf: (item: Item) => string
}

const showWheelSheet = <Item,>(props: WheelSheetProps<Item>) =>
  XDialog.showBottomSheet<Item>({ builder: () => <WheelSheet {...props} /> })

export const showInvitePriceSheet = (items: readonly InvitePriceOption[], chosen?: InvitePriceOption) =>
  showWheelSheet({
    title: '约单出价',
    name: 'invite_order_price',
    items,
    isChosen: ({ id }) => id === chosen?.id,
    labelOf: ({ priceText }) => priceText,
  })

export const showInviteGenderSheet = (chosen: InviteGenderRequirement) =>
  showWheelSheet<InviteGenderRequirement>({
    title: '性别要求',
    name: 'invite_order_gender',
    items: ['unlimited', 'male', 'female'],
    isChosen: (gender) => gender === chosen,
    labelOf: (gender) => inviteGenderLabels[gender],
  })

function WheelSheet<Item>({ title, name, items, isChosen, labelOf }: WheelSheetProps<Item>) {
  const route = useRoute()
  const [middle, setMiddle] = useState(() => Math.max(0, items.findIndex(isChosen)))
  return (
    <InviteSheet
      title={title}
      sheetKey={`${name}_sheet`}
      confirmKey={`${name}_sheet_confirm_button`}
      onConfirm={() => route?.close(items[middle])}
    >
      <Wheels>
        <Wheel
          items={items}
          selected={middle}
          labelOf={labelOf}
          label={title}
          rowHeight={48}
          height={220}
          fontSize={20}
          onTurn={setMiddle}
          dataKey={`${name}_wheel`}
        />
      </Wheels>
    </InviteSheet>
  )
}
