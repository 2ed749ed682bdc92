import type { ComponentChild } from 'preact'
import type { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import { LineIcon, microphonePath } from '../../common/icons/line_icon'
import pieces from './pieces.module.css'
import css from './voice_record_card.module.css'

interface VoiceRecordCardProps {
  readonly draft: ProfileVoiceDraft | undefined
  /** What stands there while there is no recording. */
  readonly hint?: string
  /** The sign of a recording that is there. */
  readonly sign?: ComponentChild
  readonly dataKey: string
  readonly onTap: () => void
}

const play = (
  <svg width="36" height="36" viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
    <path d="M8.5 5.5v13L18.5 12z" />
  </svg>
)

/** Tells whether there is a voice introduction, and leads to where it is recorded. */
export const VoiceRecordCard = ({
  draft,
  hint = '长按开始录音，时长7~15秒',
  sign = play,
  dataKey,
  onTap,
}: VoiceRecordCardProps) => (
  <button
    type="button"
    class={`${pieces.card} ${css.record}`}
    data-ink=""
    data-key={dataKey}
    onClick={() => onTap()}
  >
    {draft ? `录制完成，${draft.durationSeconds}秒` : hint}
    <i>{draft ? sign : <LineIcon path={microphonePath} size={36} />}</i>
  </button>
)
