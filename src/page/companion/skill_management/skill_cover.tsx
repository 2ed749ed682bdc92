import type { CompanionManageSkillItem } from '../../../model/companion/companion_manage_overview_resp'
import { LineIcon, phonePath } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './skill_cover.module.css'

interface CompanionSkillCoverProps {
  readonly skill: CompanionManageSkillItem
}

const SIZE = 64

/** A skill's picture; without one, a drawing that tells talking from playing. */
export const CompanionSkillCover = ({ skill: { id, iconUrl, skillName } }: CompanionSkillCoverProps) =>
  iconUrl.trim() === '' ? (
    <CompanionSkillCoverFallback isVoiceSkill={/语音|聊天|voice/i.test(skillName)} />
  ) : (
    <HomeNetworkImage
      url={iconUrl}
      width={SIZE}
      height={SIZE}
      borderRadius={10}
      placeholderStyle="poster"
      placeholderLabel={skillName}
      errorKeySuffix={`companion_skill_${id}`}
    />
  )

const CompanionSkillCoverFallback = ({ isVoiceSkill }: { readonly isVoiceSkill: boolean }) => (
  <span class={css.cover} data-voice={isVoiceSkill || undefined}>
    {isVoiceSkill ? (
      <i>
        <LineIcon path={`${phonePath}M13.5 7a4 4 0 0 1 3.5 3.5M14 3.5a7.5 7.5 0 0 1 6.5 6.5`} size={22} />
      </i>
    ) : (
      <LineIcon path="M12 3 22 20.5H2zM12.8 9.5l-2.6 4h3.6l-2.6 4" size={38} />
    )}
  </span>
)
