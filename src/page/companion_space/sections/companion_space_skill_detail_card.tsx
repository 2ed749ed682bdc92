import { firstCharacter } from '../../../lib_base/util/characters'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type {
  CompanionSpaceProfileResp,
  CompanionSpaceReview,
} from '../../../model/companion_space/companion_space_profile_resp'
import type { CompanionSpaceSkill } from '../../../model/companion_space/companion_space_skill'
import {
  ratingWithUnit,
  reviewDayText,
  reviewScoreText,
  reviewsOf,
  voiceIntroText,
} from '../../../model/companion_space/space_texts'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import { CompanionSpaceIconTitle, CompanionSpaceVoicePill, SpaceCard } from '../pieces/space_pieces'
import css from './companion_space_skill_detail_card.module.css'

interface CompanionSpaceSkillDetailCardProps {
  readonly logic: CompanionSpaceLogic
  readonly space: CompanionSpaceProfileResp
  readonly skill: CompanionSpaceSkill
}

/** What a skill's companion says of it, what proves it, and what its buyers say. */
export function CompanionSpaceSkillDetailCard({ logic, space, skill }: CompanionSpaceSkillDetailCardProps) {
  const reviews = reviewsOf(space.reviews, skill.id).slice(0, 5)
  return (
    <SpaceCard>
      <CompanionSpaceIconTitle>技能介绍</CompanionSpaceIconTitle>
      {skill.voiceIntroUrl && (
        <CompanionSpaceVoicePill
          text={voiceIntroText(skill.voiceDurationSeconds)}
          isPlaying={logic.voice.playing === skill.voiceIntroUrl}
          onTap={() => void logic.playVoiceIntro(skill.voiceIntroUrl)}
        />
      )}
      <p class={css.description}>{skill.description || '暂无技能介绍'}</p>
      <CompanionSpaceIconTitle>技能等级</CompanionSpaceIconTitle>
      <span class={css.level} data-key="companion_space_skill_level_pill">
        {skill.skillLevelName || '等级成长中'}
      </span>
      <LevelImages skill={skill} />
      <header class={css.reviewsHeader}>
        <CompanionSpaceIconTitle>用户评价</CompanionSpaceIconTitle>
        <span class={css.score}>综合得分:暂无</span>
      </header>
      {reviews.map((review, index) => (
        <Review key={index} review={review} index={index} />
      ))}
      {reviews.length === 0 && <p class={css.noReviews}>暂无评价</p>}
    </SpaceCard>
  )
}

function LevelImages({
  skill: { id, levelImageUrls: urls },
}: Pick<CompanionSpaceSkillDetailCardProps, 'skill'>) {
  const heroTagOf = (index: number) => `companion_space_skill_level_image_${id}_${index}`
  const open = (index: number) =>
    openNetworkImages(urls, { index, heroTag: heroTagOf(index), heroBorderRadius: 10 })
  const tiles = urls.map((url, index) => (
    <CommonPreviewSourceHero key={index} heroTag={heroTagOf(index)}>
      <button
        type="button"
        class={css.levelImage}
        data-key={
          index === 0 ? 'companion_space_skill_level_image' : `companion_space_skill_level_image_${index}`
        }
        aria-label="等级证明"
        onClick={() => void open(index)}
      >
        <HomeNetworkImage
          url={url}
          width="100%"
          height="100%"
          placeholderStyle="promo"
          placeholderLabel="等级证明"
        />
      </button>
    </CommonPreviewSourceHero>
  ))
  return (
    <>
      {tiles[0]}
      {tiles.length > 1 && <div class={css.moreImages}>{tiles.slice(1)}</div>}
    </>
  )
}

function Review({ review, index }: { readonly review: CompanionSpaceReview; readonly index: number }) {
  const name = review.reviewerNickname || '玩家'
  const day = reviewDayText(review)
  return (
    <article class={css.review} data-key={`companion_space_review_item_${index}`}>
      {review.reviewerAvatarUrl ? (
        <HomeNetworkImage
          url={review.reviewerAvatarUrl}
          width={30}
          height={30}
          circular
          placeholderStyle="avatar"
        />
      ) : (
        <span class={css.initial}>{firstCharacter(name)}</span>
      )}
      <div class={css.reviewBody}>
        <header>
          <b>{name}</b>
          <span class={css.score}>{ratingWithUnit(reviewScoreText(review.score), '暂无')}</span>
        </header>
        {day && <time>{day}</time>}
        <p>{review.content}</p>
        {review.tags.length > 0 && (
          <ul>
            {review.tags.map((tag) => (
              <li key={tag}>{tag}</li>
            ))}
          </ul>
        )}
      </div>
    </article>
  )
}
