import { firstCharacter } from '../../../lib_base/util/characters'
import type { GiftRecordItem } from '../../../model/gift/gift_record_models'
import type { GiftRecordTab } from '../../../model/gift/gift_record_route_args'
import { AdaptiveDecoratedAvatar } from '../../common/avatar/adaptive_decorated_avatar'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './gift_record_list_item.module.css'

interface GiftRecordListItemProps {
  readonly record: GiftRecordItem
  readonly tab: GiftRecordTab
}

/** To whom, or from whom, when, and what it was. */
export function GiftRecordListItem({ record, tab }: GiftRecordListItemProps) {
  const { displayTime, gift, id, quantity } = record
  const isSent = tab === 'sent'
  const person = isSent ? record.receiver : record.sender
  return (
    <article class={css.item} data-key={`gift_record_item_${id}`}>
      <AdaptiveDecoratedAvatar
        scene="listLarge"
        size={60}
        avatarUrl={person.avatar}
        name={person.displayName}
        dataKey={`gift_record_item_avatar_${id}`}
      />
      <div class={css.words}>
        <p class={css.relation} data-key={`gift_record_item_relation_${id}`}>
          {isSent && <span>你送给</span>}
          <strong>{person.displayName}</strong>
          {!isSent && <span>送给你</span>}
        </p>
        <time class={css.time} data-key={`gift_record_item_time_${id}`}>
          {displayTime}
        </time>
      </div>
      <div class={css.gift} data-key={`gift_record_item_gift_${id}`}>
        <span class={css.icon} data-key={`gift_record_item_gift_icon_${id}`}>
          {gift.icon === '' ? (
            firstCharacter(gift.displayName)
          ) : (
            <HomeNetworkImage
              url={gift.icon}
              width={26}
              height={26}
              fit="contain"
              placeholderStyle="neutral"
              placeholderLabel={gift.displayName}
              semanticLabel={gift.displayName}
            />
          )}
        </span>
        <span class={css.quantity} data-key={`gift_record_item_quantity_${id}`}>
          x {quantity}
        </span>
      </div>
    </article>
  )
}
