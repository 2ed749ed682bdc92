import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { SeatOffer } from '../../../logic/live_room/mic_applicants_review'
import { QuestionSheet } from '../../common/sheets/question_sheet'
import css from './seat_picker_sheet.module.css'

/** Asks on which of the free seats an applicant is put. Nothing when on none. */
export async function showLiveRoomMicApplicantSeatPicker(
  page: Route,
  offer: SeatOffer,
): Promise<number | undefined> {
  if (offer.seats.length === 0) return undefined
  return XDialog.showBottomSheet({
    page,
    barrierLabel: '选择上麦麦位',
    builder: (sheet) => <SeatPickerSheet {...offer} sheet={sheet} />,
  })
}

function SeatPickerSheet({ applicantName, seats, initialSeatIndex, sheet }: SeatOffer & { sheet: Route }) {
  const initial = seats.find(({ seatIndex }) => seatIndex === initialSeatIndex) ?? seats[0]
  const [selected, select] = useState(initial?.seatIndex)
  return (
    <QuestionSheet
      surfaceKey="live_room_mic_seat_picker_sheet"
      title="选择上麦麦位"
      gap={12}
      cancelKey="live_room_mic_seat_picker_cancel"
      confirmText="确认上麦"
      confirmKey="live_room_mic_seat_picker_confirm"
      onConfirm={() => sheet.close(selected)}
    >
      <p class={css.who}>
        <span>{applicantName}</span> 将被抱到以下麦位
      </p>
      <Radios class={css.seats} aria-label="麦位">
        {seats.map(({ seatIndex }) => (
          <Radio
            key={seatIndex}
            isSelected={seatIndex === selected}
            data-key={`live_room_mic_seat_picker_${seatIndex}`}
            onClick={() => select(seatIndex)}
          >
            {seatIndex}号麦
          </Radio>
        ))}
      </Radios>
    </QuestionSheet>
  )
}
