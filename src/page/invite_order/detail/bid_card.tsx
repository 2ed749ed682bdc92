/*
 * Shows one bid on an order: picture, name, the pitch, and a foot line with gender and status. The
 * pitch is a voice chip when the bid has a voice address, and otherwise the written message or a
 * stock sentence. Playing a voice and choosing a bid both go through the shared logic object,
 * which also holds which bid is playing and which is being chosen. The cards keep no state of
 * their own, so they agree with one another.
 */
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import type { InviteOrderDetailLogic } from '../../../logic/invite_order/invite_order_detail_logic'
import { type InviteOrderBidResp, inviteBidStatuses } from '../../../model/invite_order/invite_order_models'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { VoiceWave } from '../../common/voice/voice_wave'
import css from './bid_card.module.css'

/**
 * Indexed by the bid's gender for the foot line, so a new gender value needs an entry here or the
 * line would show no word for it.
 */
const genders = { male: '男生', female: '女生', unknown: '未知' }

interface BidCardProps {
  /**
   * Shared by the cards of a list; selectingBidId and voice.playing are read from it at render.
   */
  readonly logic: InviteOrderDetailLogic
  readonly bid: InviteOrderBidResp
  /** The viewer may take it. */
  readonly isSelectable?: boolean
}

/** A companion who offers to do it, and what they say. */
export function BidCard({ logic, bid, isSelectable }: BidCardProps) {
  const { id, nickname, gender, status, voiceUrl, message } = bid
  // An empty string means no choice is under way. While it holds an id, the pick buttons of all
  // cards are disabled, so a second bid cannot be picked meanwhile; with 'b2' in it, the card of
  // b2 reads 选人中... and the others keep 选中TA. The button is there just for bids still pending, and
  // where isSelectable is set.
  const { selectingBidId } = logic
  return (
    <article class={css.card} data-key={`invite_order_detail_bid_${id}`}>
      <HomeNetworkImage
        url={bid.avatarUrl}
        width={114}
        height={114}
        borderRadius={10}
        placeholderStyle="avatar"
        placeholderForBlank
      />
      <div class={css.column}>
        <b class={css.name}>{nickname || '未命名陪玩师'}</b>
        {voiceUrl ? (
          <VoiceChip logic={logic} bid={bid} />
        ) : (
          <p class={css.words} data-key={`invite_order_detail_bid_intro_${id}`}>
            {message || '这位陪玩师暂未填写抢单介绍'}
          </p>
        )}
        <div class={css.foot}>
          <span>
            {genders[gender]} / {inviteBidStatuses[status].text}
          </span>
          {isSelectable && status === 'pending' && (
            <XButton
              variant="primaryGradient"
              width={88}
              height={30}
              borderRadius={15}
              textStyle={{ fontSize: '13px' }}
              text={selectingBidId === id ? '选人中...' : '选中TA'}
              disabled={selectingBidId !== ''}
              dataKey={`invite_order_detail_select_bid_${id}`}
              onPressed={() => void logic.selectBid(bid)}
            />
          )}
        </div>
      </div>
    </article>
  )
}

/**
 * Rendered by BidCard only when voiceUrl is not empty. The same button starts and stops the voice
 * through toggleVoice; sign and label follow isPlaying.
 */
function VoiceChip({ logic, bid }: Pick<BidCardProps, 'logic' | 'bid'>) {
  // A missing length counts as 0. Anything below 1 shows the word 播放 in place of a length, so 0
  // gives 播放 and 12 gives 12''.
  const { id, voiceDurationSeconds = 0 } = bid
  const isPlaying = logic.voice.playing === id
  return (
    <button
      type="button"
      class={css.voice}
      data-ink=""
      data-key={`invite_order_detail_bid_voice_${id}`}
      aria-label={isPlaying ? '停止抢单语音' : '播放抢单语音'}
      onClick={() => logic.toggleVoice(bid)}
    >
      <svg class={css.sign} viewBox="0 0 20 20" aria-hidden="true">
        <path d={isPlaying ? 'M7 6.2h2v7.6H7zM11 6.2h2v7.6h-2z' : 'M7.8 6v8l6-4z'} />
      </svg>
      <VoiceWave dataKey="invite_order_detail_bid_voice_waveform" />
      <span data-key={`invite_order_detail_bid_voice_duration_${id}`}>
        {voiceDurationSeconds < 1 ? '播放' : `${voiceDurationSeconds}''`}
      </span>
    </button>
  )
}
