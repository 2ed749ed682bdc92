/*
 * Draws the spotlight companion's card and, beside it, a card for each entry of a fixed list of
 * features. The spotlight comes from home.top and falls back to a placeholder, so its card keeps
 * its place before any companion is known. The feature cards are plain data: a tap hands the
 * HomeLogic to the entry's own open function. A new feature therefore needs an entry and a
 * picture, but no new component.
 */
import { px } from '../../../lib_base/ext/px'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { HomeLogic } from '../../../logic/home/home_logic'
import { HomeSpotlightCompanion } from '../../../model/home/home_spotlight_companion'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './home_header.module.css'

/**
 * The width and height belong to the illustration, not to the card. The logic is passed to open at
 * the tap, which lets the list stand outside the components.
 */
interface HomeFeatureItem {
  readonly id: string
  readonly title: string
  readonly subtitle: string
  readonly backgroundColor: string
  readonly illustration: string
  readonly width: number
  readonly height: number
  readonly open: (home: HomeLogic) => unknown
}

/**
 * The id serves as list key and data-key and must be unique. The illustration is a bare file name:
 * plaza-illustration becomes assets/home/top/plaza-illustration.webp.
 */
const features: readonly HomeFeatureItem[] = [
  {
    id: 'fast_order',
    title: '极速约单',
    subtitle: '派单找搭子，约了就玩',
    backgroundColor: '#eff4ff',
    illustration: 'fast-order-illustration',
    width: 89,
    height: 65,
    open: (home) => home.openInviteOrderCreate(),
  },
  {
    id: 'dynamic_plaza',
    title: '动态广场',
    subtitle: '看看所有的新鲜事',
    backgroundColor: '#fff5dd',
    illustration: 'plaza-illustration',
    width: 99,
    height: 69,
    open: (home) => home.openDynamicPlaza(),
  },
]

export const HomeTopFeatureSection = ({ home }: { home: HomeLogic }) => (
  <div class={css.top}>
    <HomeSpotlightCompanionCard home={home} />
    <div class={css.features}>
      {features.map((item) => (
        <HomeFeatureCard key={item.id} item={item} onTap={() => item.open(home)} />
      ))}
    </div>
  </div>
)

function HomeSpotlightCompanionCard({ home }: { home: HomeLogic }) {
  const { spotlightCompanion, isSpotlightCompanionLoading } = home.top
  // With the placeholder in place of a missing companion, everything below can read the fields
  // without checking for null.
  const companion = spotlightCompanion ?? HomeSpotlightCompanion.placeholder
  const { userId, companionSkillId, nickname, imageUrl } = companion
  // A companion who can't be opened still reacts to the tap, with a toast that says why, instead
  // of leading to a space.
  const open = () =>
    companion.canOpen
      ? home.feed.openCompanionSpace(userId, companionSkillId)
      : AppToast.show(companion.unavailableToast)
  // The loading place needs a running load and an empty picture address. A picture that is already
  // known stays during a reload, and once loading ends without one, HomeNetworkImage draws its own
  // avatar placeholder.
  return (
    <button
      type="button"
      class={css.spotlight}
      data-key="home_spotlight_companion_card"
      data-ink=""
      onClick={() => open()}
    >
      <b class={css.featureTitle}>热门陪玩师</b>
      {isSpotlightCompanionLoading && imageUrl === '' ? (
        <i class={css.spotlightLoading} data-key="home_spotlight_companion_loading_avatar_placeholder" />
      ) : (
        <HomeNetworkImage
          class={css.spotlightImage}
          url={imageUrl}
          width={110}
          height={110}
          borderRadius={10}
          errorKeySuffix={`spotlight_${nickname}`}
          placeholderStyle="avatar"
          placeholderForBlank
        />
      )}
      <span class={css.spotlightName}>{nickname}</span>
      <span class={css.spotlightSkill}>
        <span>{companion.skillName}</span>
        <b>{companion.priceText}</b>
      </span>
    </button>
  )
}

/**
 * The style sheet gets the subtitle's length as a width in em, since a full-width character is
 * about one em wide: 看看所有的新鲜事 has 8 characters and gives 8em. Latin letters are narrower, so the
 * same count would reserve too much for them. The aspect ratio keeps the picture's shape at any
 * width, for example 89 / 65, about 1.37.
 */
const HomeFeatureCard = ({ item, onTap }: { item: HomeFeatureItem; onTap: () => void }) => (
  <button
    type="button"
    class={css.feature}
    data-key={`home_feature_card_${item.id}`}
    data-ink=""
    style={{ background: item.backgroundColor }}
    onClick={() => onTap()}
  >
    <span
      class={css.illustration}
      style={{
        '--width': px(item.width),
        '--text': `${item.subtitle.length}em`,
        aspectRatio: item.width / item.height,
      }}
    >
      <LoadImage url={`assets/home/top/${item.illustration}.webp`} width="100%" height="100%" fit="contain" />
    </span>
    <b class={css.featureTitle}>{item.title}</b>
    <span class={css.featureSubtitle}>{item.subtitle}</span>
  </button>
)
