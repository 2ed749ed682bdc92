import { useUnsaved } from '../../../lib_base/widgets/text_field/use_unsaved'
import type { CompanionSkillDetailLogic } from '../../../logic/companion/companion_skill_detail_logic'
import type { CompanionSkillServiceItemDraft } from '../../../model/companion/companion_skill_service_item_draft'
import { LineIcon } from '../../common/icons/line_icon'
import pieces from '../pieces/pieces.module.css'
import { SkillTapRow } from '../pieces/skill_tap_row'
import css from './skill_detail_page.module.css'

interface ServiceCardProps {
  readonly logic: CompanionSkillDetailLogic
  readonly items: readonly CompanionSkillServiceItemDraft[]
}

/** What can be ordered of a skill, and a way to more. */
export const ServiceCard = ({ logic, items }: ServiceCardProps) => (
  <div
    class={pieces.card}
    data-unsaved={useUnsaved(JSON.stringify(items))}
    data-key="companion_skill_detail_service_card"
  >
    {items.map((item) => (
      <SkillTapRow
        key={item.id}
        title={item.name}
        value={`${item.skillPriceText || `${item.unitPrice}钻`}/${item.unitTemplateName}`}
        dataKey={`companion_skill_service_item_${item.id}`}
        valueKey={`companion_skill_service_price_${item.id}`}
        onTap={() => void logic.openServiceSetting(item)}
      />
    ))}
    <button
      type="button"
      class={`${pieces.row} ${css.add}`}
      data-ink=""
      data-key="companion_skill_add_service_item"
      onClick={() => void logic.openServiceSetting()}
    >
      <LineIcon path="M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 8.3v7.4M8.3 12h7.4" size={18} />
      添加服务项
    </button>
  </div>
)
