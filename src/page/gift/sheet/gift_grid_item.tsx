/*
 * Draws one gift as a radio: its picture with an optional badge, its name and its price. It holds
 * no state, as the parent says whether the gift is selected and what a tap does. A drawn gift
 * takes the place of a picture that has no URL or can't be loaded.
 */
import { Radio } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage, LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { ChatGiftItem } from '../../../model/gift/chat_gift_models'
import { giftPath, LineIcon } from '../../common/icons/line_icon'
import css from './gift_grid_item.module.css'

interface GiftGridItemProps {
  readonly gift: ChatGiftItem
  readonly isSelected: boolean
  readonly onTap: () => void
}

/**
 * The icon's URL is trimmed here, since GiftIcon compares it with the empty string and would take
 * a single space for a real URL. The tile has a data key only while the gift is selected;
 * undefined leaves the attribute out.
 */
export const GiftGridItem = ({ gift, isSelected, onTap }: GiftGridItemProps) => (
  <Radio
    class={css.item}
    data-ink=""
    data-key={`chat_gift_item_${gift.id}`}
    isSelected={isSelected}
    onClick={() => onTap()}
  >
    <span class={css.tile} data-key={isSelected ? `chat_gift_item_selected_${gift.id}` : undefined}>
      <GiftIcon url={gift.icon.trim()} />
      {gift.shouldShowTypeBadge && (
        <span class={css.badge} data-type={gift.normalizedType} data-key={`chat_gift_type_badge_${gift.id}`}>
          {gift.typeBadgeText}
        </span>
      )}
    </span>
    <span class={css.name}>{gift.displayName}</span>
    <span class={css.price}>
      <LoadAssetImage url="assets/wallet/diamond_icon.png" width={14} height={14} />
      {gift.displayPriceText}
    </span>
  </Radio>
)

/**
 * An empty URL never reaches LoadImage, so no load is tried for it.
 */
const GiftIcon = ({ url }: { readonly url: string }) =>
  url === '' ? (
    <Missing />
  ) : (
    <LoadImage
      class={css.icon}
      url={url}
      width={50}
      height={50}
      fit="contain"
      errorBuilder={() => <Missing />}
    />
  )

const Missing = () => (
  <span class={css.missing}>
    <LineIcon path={giftPath} size={28} />
  </span>
)
