import { useState } from 'preact/hooks'
import type { Route } from '../../lib_base/routers/route'
import { useRoute } from '../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { Wheel, Wheels } from '../../lib_base/widgets/wheel/wheel'
import { PickerHeader } from '../common/picker/picker_header'

/** How wheels of a companion's sheets look: four rows, the one in the middle large. */
export const wheelLook = { rowHeight: 56, height: 224, fontSize: 24 }

interface SinglePickerOptions<Item> {
  readonly title: string
  /** "companion_skill_service_unit_picker" gives "…_sheet" and "…_confirm". */
  readonly pickerKey: string
  /** At least one. */
  readonly items: readonly Item[]
  /** Tells the item to start on; the first one when it is none of them. */
  readonly isChosen: (item: Item) => boolean
  readonly labelOf: (item: Item) => string
  /** The page that asks; the top one when left out. */
  readonly page?: Route
}

/** Lets a companion pick one of a few things. Nothing when they leave without confirming. */
export const showCompanionSinglePickerSheet = <Item,>({ page, ...options }: SinglePickerOptions<Item>) =>
  XDialog.showBottomSheet<Item>({ page, builder: () => <SinglePickerSheet {...options} /> })

function SinglePickerSheet<Item>(options: Omit<SinglePickerOptions<Item>, 'page'>) {
  const { title, pickerKey, items, isChosen, labelOf } = options
  const route = useRoute()
  const [middle, setMiddle] = useState(() => Math.max(0, items.findIndex(isChosen)))
  return (
    <XBottomDialogSheet
      surfaceKey={`${pickerKey}_sheet`}
      headerPadding={{ left: 8, top: 20, right: 8 }}
      header={
        <PickerHeader
          title={title}
          confirmKey={`${pickerKey}_confirm`}
          onConfirm={() => route?.close(items[middle])}
        />
      }
    >
      <Wheels>
        <Wheel
          {...wheelLook}
          items={items}
          selected={middle}
          labelOf={labelOf}
          label={title}
          onTurn={setMiddle}
          dataKey={pickerKey}
        />
      </Wheels>
    </XBottomDialogSheet>
  )
}
