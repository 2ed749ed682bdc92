import { firstCharacter } from '../../../lib_base/util/characters'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type {
  CompanionSpaceGiftStat,
  CompanionSpaceProfileResp,
} from '../../../model/companion_space/companion_space_profile_resp'
import { copyText } from '../../../platform/clipboard/clipboard'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CompanionSpaceVoicePill, SpaceCard } from '../pieces/space_pieces'
import css from './companion_space_profile_section.module.css'

interface CompanionSpaceProfileSectionProps {
  readonly logic: CompanionSpaceLogic
  readonly space: CompanionSpaceProfileResp
}

/** Who somebody is, and what they were given. */
export const CompanionSpaceProfileSection = ({
  logic,
  space: { user, profile, giftStats },
}: CompanionSpaceProfileSectionProps) => (
  <div class={css.section} data-key="companion_space_profile_section">
    <SpaceCard>
      <h2 class={css.title}>自我介绍</h2>
      {profile.voiceIntroUrl && (
        <CompanionSpaceVoicePill
          text="语音介绍"
          isPlaying={logic.voice.playing === profile.voiceIntroUrl}
          onTap={() => void logic.playVoiceIntro(profile.voiceIntroUrl)}
        />
      )}
      <p class={css.introduction}>{profile.introduction || '暂无自我介绍'}</p>
    </SpaceCard>
    <SpaceCard>
      <h2 class={css.title}>个人信息</h2>
      <dl class={css.rows}>
        {user.userId && (
          <InfoRow label="ID" value={user.userId}>
            <button type="button" class={css.copy} onClick={() => void copyId(user.userId)}>
              复制
            </button>
          </InfoRow>
        )}
        {user.zodiac && <InfoRow label="星座" value={user.zodiac} />}
        <InfoRow label="粉丝" value={String(user.followerCount)} />
        <InfoRow label="综合评分" value="暂无" />
      </dl>
    </SpaceCard>
    <SpaceCard>
      <h2 class={css.title}>礼物墙（{giftStats.length}）</h2>
      {giftStats.length === 0 ? <p class={css.noGifts}>暂无礼物</p> : <GiftWall gifts={giftStats} />}
    </SpaceCard>
  </div>
)

async function copyId(id: string): Promise<void> {
  AppToast.show((await copyText(id)) ? 'ID已复制' : '复制失败，请重试')
}

interface InfoRowProps {
  readonly label: string
  readonly value: string
  readonly children?: preact.ComponentChild
}

const InfoRow = ({ label, value, children }: InfoRowProps) => (
  <div class={css.row} data-key={`companion_space_info_row_${label}`}>
    <dt>{label}：</dt>
    <dd>{value}</dd>
    {children}
  </div>
)

/** Shows the first gifts. The number in the title counts all of them. */
const GiftWall = ({ gifts }: { readonly gifts: readonly CompanionSpaceGiftStat[] }) => (
  <ul class={css.gifts}>
    {gifts.slice(0, 9).map(({ giftName, iconUrl, count }) => (
      <li key={giftName} class={css.gift}>
        <span class={css.giftIcon}>
          {iconUrl ? (
            <HomeNetworkImage
              url={iconUrl}
              width={54}
              height={54}
              fit="contain"
              placeholderStyle="promo"
              placeholderLabel={giftName || '礼物'}
              semanticLabel={giftName}
            />
          ) : (
            firstCharacter(giftName) || '礼'
          )}
        </span>
        <span class={css.count}>x {count}</span>
      </li>
    ))}
  </ul>
)
