import type { ComponentChild } from 'preact'
import { useUnsaved } from '../../../lib_base/widgets/text_field/use_unsaved'
import type { CompanionSkillDetailLogic } from '../../../logic/companion/companion_skill_detail_logic'
import type { CompanionSkillContentDraft } from '../../../model/companion/companion_skill_content_draft'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { documentPath, LineIcon, picturePath } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import { VoiceWave } from '../../common/voice/voice_wave'
import pieces from '../pieces/pieces.module.css'
import css from './intro_level_card.module.css'

interface IntroLevelCardProps {
  readonly logic: CompanionSkillDetailLogic
  readonly content: CompanionSkillContentDraft
}

/** How a companion describes a skill. A tap beside the voice and the picture opens the editor. */
export function IntroLevelCard({ logic, content }: IntroLevelCardProps) {
  const { description, skillLevelName, levelScreenshotUrls } = content
  return (
    <div
      class={`${pieces.card} ${css.card}`}
      data-ink=""
      data-key="companion_skill_intro_level_card"
      onClick={() => void logic.openIntroLevelSetting()}
    >
      <BlockTitle>技能介绍</BlockTitle>
      <VoiceChip logic={logic} content={content} />
      <p
        class={css.text}
        data-missing={description === '' || undefined}
        data-unsaved={useUnsaved(description)}
        data-key="companion_skill_intro_summary"
      >
        {description || '补充技能介绍，让用户更了解你的服务'}
      </p>
      <BlockTitle>技能等级</BlockTitle>
      <span class={css.level} data-key="companion_skill_level_summary_pill">
        <span data-missing={skillLevelName === '' || undefined} data-key="companion_skill_level_summary">
          {skillLevelName || '请选择技能等级'}
        </span>
      </span>
      <LevelScreenshots urls={levelScreenshotUrls} />
    </div>
  )
}

const BlockTitle = ({ children }: { readonly children: ComponentChild }) => (
  <h3 class={css.blockTitle}>
    <i>
      <LineIcon path={documentPath} size={11} />
    </i>
    {children}
  </h3>
)

function VoiceChip({ logic, content: { voiceIntroUrl, voiceDurationSeconds } }: IntroLevelCardProps) {
  const hasVoice = voiceIntroUrl !== ''
  const isPlaying = hasVoice && logic.isVoicePlaying
  const label = hasVoice ? (isPlaying ? '停止语音介绍' : '播放语音介绍') : '未添加语音介绍'
  return (
    <button
      type="button"
      class={css.voice}
      aria-label={label}
      aria-disabled={!hasVoice}
      data-missing={!hasVoice || undefined}
      data-key="companion_skill_voice_summary_chip"
      onClick={(event) => {
        if (!hasVoice) return
        event.stopPropagation()
        void logic.playVoiceIntro()
      }}
    >
      <svg width="20" height="20" viewBox="0 0 20 20" aria-hidden="true">
        <circle cx="10" cy="10" r="10" />
        <path d={isPlaying ? 'M7 6h2v8H7zM11 6h2v8h-2z' : 'M8 6v8l6-4z'} />
      </svg>
      {hasVoice && <VoiceWave dataKey="companion_skill_voice_waveform" />}
      <span data-key="companion_skill_voice_summary">
        {!hasVoice ? '未添加语音' : voiceDurationSeconds < 1 ? '播放' : `${voiceDurationSeconds}''`}
      </span>
    </button>
  )
}

const heroTag = 'companion_skill_level_screenshot_0'

function LevelScreenshots({ urls }: { readonly urls: readonly string[] }) {
  const [first] = urls
  if (first === undefined) {
    return (
      <div class={`${css.screenshot} ${css.noScreenshot}`} data-key="companion_skill_level_image_placeholder">
        <LineIcon path={picturePath} size={28} />
        <span data-key="companion_skill_level_screenshot_summary">等级截图待补充</span>
      </div>
    )
  }
  return (
    <CommonPreviewSourceHero heroTag={heroTag}>
      <button
        type="button"
        class={css.screenshot}
        aria-label="预览等级截图"
        data-key="companion_skill_level_screenshot_preview"
        onClick={(event) => {
          event.stopPropagation()
          void openNetworkImages(urls, { index: 0, heroTag, heroBorderRadius: 10 })
        }}
      >
        <HomeNetworkImage
          url={first}
          width="100%"
          height="100%"
          placeholderStyle="neutral"
          placeholderLabel="等级截图"
          dataKey="companion_skill_level_screenshot_image"
        />
        <span class={css.count} data-key="companion_skill_level_screenshot_badge">
          {urls.length > 1 && `1/${urls.length} `}点击预览
        </span>
      </button>
    </CommonPreviewSourceHero>
  )
}
