import { useState } from 'preact/hooks'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type { CompanionSpaceProfileResp } from '../../../model/companion_space/companion_space_profile_resp'
import { onlineStatusOf } from '../../../model/companion_space/space_texts'
import { openNetworkImages } from '../../../service/media/preview/open_common_image_preview'
import { AdaptiveDecoratedAvatar } from '../../common/avatar/adaptive_decorated_avatar'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { MemberLevelEntryBadge } from '../../common/member/member_level_entry_badge'
import { CommonPreviewSourceHero } from '../../common/preview/common_preview_source_hero'
import { showSocialUnfollowConfirmDialog } from '../../common/social/social_unfollow_confirm_dialog'
import { CompanionSpaceBackButton, SpaceAsset } from '../pieces/space_pieces'
import { showMoreSheet } from '../space_dialogs'
import css from './companion_space_hero.module.css'
import { heroTags } from './hero_tags'

interface CompanionSpaceHeroProps {
  readonly logic: CompanionSpaceLogic
  readonly space: CompanionSpaceProfileResp
  readonly onBack: () => void
}

/** The user's photos, and over them who it is. */
export function CompanionSpaceHero({ logic, space, onBack }: CompanionSpaceHeroProps) {
  const { photoUrls } = space.profile
  const [index, setIndex] = useState(0)
  const shown = Math.min(index, Math.max(0, photoUrls.length - 1))
  const open = () =>
    photoUrls.length > 0 && void openNetworkImages(photoUrls, { index: shown, heroTag: heroTagOf(shown) })
  return (
    <header
      class={css.hero}
      data-key="companion_space_hero"
      onClick={({ target }) => {
        if (!(target as Element).closest('button')) open()
      }}
    >
      <Photos key={photoUrls.join()} urls={photoUrls} initialIndex={shown} onTurn={setIndex} />
      <div class={css.shade} />
      <div class={css.top}>
        <CompanionSpaceBackButton onTap={onBack} />
        {logic.isSelfView ? (
          <button
            type="button"
            class={css.edit}
            data-ink=""
            data-key="companion_space_edit"
            onClick={() => void logic.openProfileEdit()}
          >
            编辑资料
          </button>
        ) : (
          <VisitorButtons logic={logic} />
        )}
      </div>
      <div class={css.bottom}>
        <Avatar space={space} />
        <Identity logic={logic} space={space} />
        {photoUrls.length > 1 && (
          <span class={css.counter} data-key="companion_space_photo_counter">
            {shown + 1}/{photoUrls.length}
          </span>
        )}
      </div>
    </header>
  )
}

const heroTagOf = (index: number) => `companion_space_hero_media_${index}`

interface PhotosProps {
  readonly urls: readonly string[]
  readonly initialIndex: number
  readonly onTurn: (index: number) => void
}

function Photos({ urls, initialIndex, onTurn }: PhotosProps) {
  const [scroll] = useState(() => {
    const tell = () => onTurn(scroll.nearest)
    const scroll: PageScroll = new PageScroll(initialIndex, { onMove: tell })
    return scroll
  })
  if (urls.length === 0) return <div class={css.noPhotos} />
  return (
    <SnapPager scroll={scroll} class={css.photos} dataKey="companion_space_photos">
      {urls.map((url, at) => (
        <div key={at}>
          <CommonPreviewSourceHero heroTag={heroTagOf(at)}>
            <HomeNetworkImage
              url={url}
              width="100%"
              height="100%"
              placeholderStyle="companion"
              placeholderLabel="形象图"
            />
          </CommonPreviewSourceHero>
        </div>
      ))}
    </SnapPager>
  )
}

function VisitorButtons({ logic }: Pick<CompanionSpaceHeroProps, 'logic'>) {
  const { relation } = logic
  const { isFollowing, changing } = relation
  return (
    <>
      <button
        type="button"
        class={css.follow}
        data-ink=""
        data-key="companion_space_follow"
        data-following={isFollowing || undefined}
        aria-busy={changing.isRunning}
        onClick={() =>
          void (isFollowing ? showSocialUnfollowConfirmDialog(relation.unfollow) : relation.follow())
        }
      >
        {isFollowing ? '已关注' : '关注'}
      </button>
      <button
        type="button"
        class={css.more}
        data-ink=""
        data-key="companion_space_more"
        aria-label="更多"
        onClick={() => void showMoreSheet(logic)}
      >
        <SpaceAsset name="figma_more_button.png" width={30} />
      </button>
    </>
  )
}

function Avatar({ space: { user } }: Pick<CompanionSpaceHeroProps, 'space'>) {
  const heroTag = 'companion_space_avatar_preview'
  const open = () => openNetworkImages([user.avatarUrl], { index: 0, heroTag, heroBorderRadius: 25 })
  const avatar = (
    <AdaptiveDecoratedAvatar
      scene="heroCompact"
      size={50}
      avatarUrl={user.avatarUrl}
      name=""
      avatarFrameUrl={user.avatarFrameUrl}
      frameSnapshot={user.avatarFrame}
      border="1.5px solid #fff"
    />
  )
  if (user.avatarUrl === '') return avatar
  return (
    <CommonPreviewSourceHero heroTag={heroTag}>
      <button type="button" class={css.avatar} aria-label="头像" onClick={() => void open()}>
        {avatar}
      </button>
    </CommonPreviewSourceHero>
  )
}

function Identity({ logic, space }: Pick<CompanionSpaceHeroProps, 'logic' | 'space'>) {
  const { user } = space
  const status = onlineStatusOf(user, Date.now())
  return (
    <div class={css.identity}>
      <div class={css.name}>
        <h1 data-key="companion_space_name">{user.displayName}</h1>
        {status && (
          <span class={css.status} data-tone={status.tone} data-key="companion_space_online">
            {status.text}
          </span>
        )}
      </div>
      <div class={css.tags}>
        <MemberLevelEntryBadge
          level={user.vipLevel}
          height={16}
          horizontalPadding={6}
          iconSize={10}
          fontSize={9}
          dataKey="companion_space_vip_badge"
        />
        {heroTags(user, logic.relation.isBlocked).map(({ text, colour }) => (
          <span key={text} class={css.tag} style={{ background: colour }}>
            {text}
          </span>
        ))}
      </div>
    </div>
  )
}
