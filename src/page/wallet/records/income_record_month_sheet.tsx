import { useLayoutEffect, useRef } from 'preact/hooks'
import { useRoute } from '../../../lib_base/routers/route_context'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { IncomeRecordLogic } from '../../../logic/wallet/income_record_logic'
import { checkPath, closePath, LineIcon } from '../../common/icons/line_icon'
import css from './income_record_month_sheet.module.css'

type Props = Pick<IncomeRecordLogic, 'monthOptions' | 'selectedMonthKey'>

/** Gives the month; undefined for all times, also when the sheet is put away unanswered. */
export const showIncomeRecordMonthSheet = ({ monthOptions, selectedMonthKey }: Props) =>
  XDialog.showBottomSheet<string>({
    builder: () => <MonthSheet monthOptions={monthOptions} selectedMonthKey={selectedMonthKey} />,
  })

function MonthSheet({ monthOptions, selectedMonthKey }: Props) {
  const route = useRoute()
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const chosen = list.current?.querySelector<HTMLElement>('[aria-checked=true]')
    if (list.current && chosen) list.current.scrollTop = chosen.offsetTop - 2 * chosen.offsetHeight
  }, [])
  return (
    <XBottomDialogSheet
      surfaceKey="income_record_month_sheet"
      headerPadding={{ left: 20, top: 20, right: 12 }}
      header={
        <div class={css.header}>
          <h2 data-key="income_record_month_sheet_title">选择月份</h2>
          <button
            type="button"
            data-key="income_record_month_sheet_close"
            aria-label="关闭"
            onClick={() => route?.close(selectedMonthKey)}
          >
            <LineIcon path={closePath} size={20} />
          </button>
        </div>
      }
    >
      <Radios ref={list} class={css.months} isFinal>
        {[undefined, ...monthOptions].map((month) => (
          <Radio
            key={month ?? 'all'}
            class={css.month}
            isSelected={month === selectedMonthKey}
            data-key={`income_record_month_${month ?? 'all'}`}
            onClick={() => route?.close(month)}
          >
            {month ?? '全部时间'}
            {month === selectedMonthKey && <LineIcon path={checkPath} size={20} />}
          </Radio>
        ))}
      </Radios>
    </XBottomDialogSheet>
  )
}
