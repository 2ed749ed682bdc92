import { useLayoutEffect, useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import {
  MicApplicantsReview,
  type MicApplicantsReviewParts,
} from '../../../logic/live_room/mic_applicants_review'
import {
  formatLiveRoomMicApplicantsSheetTitle,
  formatLiveRoomMicApplicantWaitingText,
} from '../../../model/live_room/people/live_room_mic_applicant_texts'
import type { LiveRoomMicApplicant } from '../../../model/live_room/session/live_room_realtime_records'
import { LineIcon } from '../../common/icons/line_icon'
import { LiveRoomGenderBadge } from '../pieces/live_room_gender_badge'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import css from './live_room_mic_applicants_sheet.module.css'
import { showLiveRoomMicRejectReasonSheet } from './live_room_mic_reject_reason_sheet'
import { showLiveRoomMicApplicantSeatPicker } from './seat_picker_sheet'

type Options = Pick<MicApplicantsReviewParts, 'preferredSeatIndex'>

/** Shows a moderator who waits for a seat. Done when the sheet is gone. */
export async function showLiveRoomMicApplicantsSheet(
  page: Route,
  room: MicApplicantsReviewParts['room'],
  { preferredSeatIndex }: Options = {},
): Promise<void> {
  await XDialog.showBottomSheet({
    page,
    barrierLabel: '申请上麦的用户',
    builder: (sheet) => <LiveRoomMicApplicantsSheet sheet={sheet} {...{ room, preferredSeatIndex }} />,
  })
}

interface LiveRoomMicApplicantsSheetProps extends Options {
  readonly sheet: Route
  readonly room: MicApplicantsReviewParts['room']
}

function LiveRoomMicApplicantsSheet({ sheet, room, preferredSeatIndex }: LiveRoomMicApplicantsSheetProps) {
  const [review] = useState(
    () =>
      new MicApplicantsReview({
        room,
        preferredSeatIndex,
        chooseSeat: (offer) => showLiveRoomMicApplicantSeatPicker(sheet, offer),
        askReason: () => showLiveRoomMicRejectReasonSheet(sheet),
      }),
  )
  useLayoutEffect(() => () => review.close(), [review])
  const { pending } = review
  return (
    <XBottomDialogSheet
      surfaceKey="live_room_mic_applicants_sheet"
      backgroundColor="#1b1a33f2"
      headerPadding={{ left: 16, top: 20, right: 16, bottom: 12 }}
      header={<MicApplicantsHeader review={review} />}
    >
      <div class={css.panel} data-key="live_room_mic_applicants_list">
        {pending.map((applicant) => (
          <MicApplicantTile key={applicant.identity} applicant={applicant} review={review} />
        ))}
        {pending.length === 0 && (
          <p class={css.empty} data-key="live_room_mic_applicants_empty">
            暂无用户申请上麦
          </p>
        )}
      </div>
    </XBottomDialogSheet>
  )
}

const sweepPath =
  'M13.5 3.5 11 10M6.5 10.5l9 3.4M7.5 10.9C6.8 14 5.4 16.6 3.5 18.5c3.2 1.7 6.6 2.3 10 1.8.9-2 1.4-4 1.6-6.5M18 17.5h3M17.5 20.5H20'
const refreshPath = 'M19.5 12a7.5 7.5 0 1 1-2.3-5.4L19.5 9M19.5 4.5V9H15'

function MicApplicantsHeader({ review }: { readonly review: MicApplicantsReview }) {
  return (
    <div class={css.header}>
      <h2 data-key="live_room_mic_applicants_sheet_title">
        {formatLiveRoomMicApplicantsSheetTitle(review.pending.length)}
      </h2>
      {(review.hasLate || review.isClearing || review.isRefreshing) && (
        <>
          <HeaderButton
            label="清理过期申请"
            path={sweepPath}
            isBusy={review.isClearing}
            dataKey="live_room_mic_applicants_clear_timeout"
            onTap={() => void review.clearLate()}
          />
          <HeaderButton
            label="刷新过期申请状态"
            path={refreshPath}
            isBusy={review.isRefreshing}
            dataKey="live_room_mic_applicants_refresh_timeout"
            onTap={() => void review.refreshLate()}
          />
        </>
      )}
    </div>
  )
}

interface HeaderButtonProps {
  readonly label: string
  readonly path: string
  readonly isBusy: boolean
  readonly dataKey: string
  readonly onTap: () => void
}

const HeaderButton = ({ label, path, isBusy, dataKey, onTap }: HeaderButtonProps) => (
  <button type="button" title={label} aria-label={label} disabled={isBusy} data-key={dataKey} onClick={onTap}>
    {isBusy ? <Spinner size={18} /> : <LineIcon path={path} size={20} />}
  </button>
)

interface MicApplicantTileProps {
  readonly applicant: LiveRoomMicApplicant
  readonly review: MicApplicantsReview
}

function MicApplicantTile({ applicant, review }: MicApplicantTileProps) {
  const { userId, displayName, avatar, avatarFrameUrl, avatarFrame, gender } = applicant
  const isBusy = review.isBusy(applicant)
  const waitingText = formatLiveRoomMicApplicantWaitingText(applicant, review.now)
  return (
    <section class={css.tile} data-key={`live_room_mic_applicants_row_${userId}`}>
      <LiveRoomAvatar
        size={60}
        scene="listLarge"
        name={displayName}
        {...{ avatar, avatarFrameUrl, avatarFrame }}
      />
      <div class={css.person}>
        <h3>
          <span>{displayName}</span>
          <LiveRoomGenderBadge gender={gender} />
        </h3>
        {waitingText !== '' && <p data-key={`live_room_mic_applicants_wait_${userId}`}>{waitingText}</p>}
      </div>
      <XButton
        variant="custom"
        class={css.reject}
        text={isBusy ? '处理中' : '拒绝'}
        disabled={isBusy}
        dataKey={`live_room_mic_applicants_reject_${userId}`}
        onPressed={() => void review.reject(applicant)}
      />
      <XButton
        variant="primaryGradient"
        class={css.approve}
        text={isBusy ? '处理中...' : '抱Ta上麦'}
        disabled={isBusy}
        dataKey={`live_room_mic_applicants_approve_${userId}`}
        onPressed={() => void review.approve(applicant)}
      />
    </section>
  )
}
