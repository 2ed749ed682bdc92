/*
 * Lets the user turn three wheels to a birthday and closes the route with it as a Date at local
 * midnight. Turning writes to a ref, which draws nothing. Coming to rest clamps that ref and
 * copies it to the state, from which the lengths of the month and day wheels follow. Confirming
 * reads the ref, so a wheel still in motion counts too.
 */
import { useRef, useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { Wheel, Wheels } from '../../../lib_base/widgets/wheel/wheel'
import type { BirthDatePickerArgs } from '../../../model/common/common_pages'
import { PickerHeader } from '../picker/picker_header'
import { BirthDateRange, dateOf, partsOf } from './birth_date_parts'
import css from './profile_birth_date_picker_sheet.module.css'

/** Its arguments and result stand with its name, "/common/birth-date-picker". */
export const profileBirthDatePickerSheet = definePage({ view: ProfileBirthDatePickerSheet })

function ProfileBirthDatePickerSheet({ route }: { readonly route: Route }) {
  const { initialDate } = route.args as BirthDatePickerArgs
  // Today is read once, on opening, so the limits hold still while the sheet is up.
  const [dates] = useState(() => new BirthDateRange(new Date()))
  const [selected, setSelected] = useState(() => dates.clamp(partsOf(initialDate)))
  /** Where the wheels stand, also while they turn. The other wheels change only when one has come to rest. */
  const turned = useRef(selected)
  // Turning 29 February 2004 to 2005 leaves a day that doesn't exist; at rest it becomes the 28th,
  // and the day wheel shortens to match.
  const rest = () => {
    turned.current = dates.clamp(turned.current)
    setSelected(turned.current)
  }
  // Built from the selected date, not the turning one. That date is clamped, so each of its parts
  // is found in its wheel's values.
  const wheels = [
    { part: 'year', unit: '年', values: dates.years },
    { part: 'month', unit: '月', values: dates.monthsOf(selected) },
    { part: 'day', unit: '日', values: dates.daysOf(selected) },
  ] as const
  return (
    <XBottomDialogSheet
      surfaceKey="profile_birth_picker_sheet"
      headerPadding={{ left: 8, top: 16, right: 8 }}
      borderRadius="16px 16px 0 0"
      header={
        <PickerHeader
          title="请选择生日"
          cancelKey="profile_birth_picker_cancel_button"
          confirmKey="profile_birth_picker_confirm_button"
          onConfirm={() => route.close(dateOf(dates.clamp(turned.current)))}
        />
      }
    >
      <div class={css.divider} data-key="profile_birth_picker_divider" />
      <Wheels>
        {wheels.map(({ part, unit, values }) => (
          <Wheel
            key={part}
            dataKey={`profile_birth_picker_${part}`}
            unit={unit}
            items={values}
            selected={values.indexOf(selected[part])}
            onTurn={(index) => {
              // Spreads the ref rather than the selected state, so that two wheels turning at once
              // don't undo each other.
              turned.current = { ...turned.current, [part]: values[index] }
            }}
            onRest={rest}
          />
        ))}
      </Wheels>
    </XBottomDialogSheet>
  )
}
