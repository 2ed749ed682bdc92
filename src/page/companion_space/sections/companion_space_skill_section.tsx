import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import {
  StateBusyWidget,
  StateEmptyWidget,
  StateErrorWidget,
} from '../../../lib_base/widgets/state/view_state_widget'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type { SpaceChoice } from '../../../logic/companion_space/space_choice'
import type { CompanionSpaceProfileResp } from '../../../model/companion_space/companion_space_profile_resp'
import type {
  CompanionSpaceServiceItem,
  CompanionSpaceSkill,
} from '../../../model/companion_space/companion_space_skill'
import { ratingWithUnit } from '../../../model/companion_space/space_texts'
import { showScoreTip } from '../space_dialogs'
import { CompanionSpaceSkillDetailCard } from './companion_space_skill_detail_card'
import css from './companion_space_skill_section.module.css'

interface CompanionSpaceSkillSectionProps {
  readonly logic: CompanionSpaceLogic
  readonly choice: SpaceChoice
  readonly space: CompanionSpaceProfileResp
  readonly skill: CompanionSpaceSkill
}

/** What can be ordered of a skill, and what speaks for it. */
export function CompanionSpaceSkillSection({ logic, choice, space, skill }: CompanionSpaceSkillSectionProps) {
  if (space.serviceItems.length === 0) return <NoServices logic={logic} />
  const services = space.serviceItems.filter(({ companionSkillId }) => companionSkillId === skill.id)
  // The service that would be ordered; of a closed skill the first one.
  const service = choice.serviceItemFor(skill.id) ?? services[0]
  return (
    <div
      class={css.section}
      data-key={`companion_space_skill_section${skill.id === choice.selectedSkill?.id ? '' : `_${skill.id}`}`}
    >
      <Radios class={css.services} aria-label="服务">
        {services.map((each) => (
          <Radio
            key={each.id}
            class={css.service}
            data-ink=""
            data-key={`companion_space_service_chip_${each.id}`}
            isSelected={each.id === service?.id}
            disabled={!each.canOrder}
            onClick={() => choice.selectServiceItem(each)}
          >
            {each.name}
          </Radio>
        ))}
        {services.length === 0 && <span class={css.service}>语音交流</span>}
      </Radios>
      <p class={css.notice}>{service?.description || service?.promotionText || generalNotice}</p>
      <Price service={service} />
      <dl class={css.figures}>
        <Figure label="接单数量">{service?.orderCountText || '暂无接单数据'}</Figure>
        <button
          type="button"
          class={css.tip}
          data-key="companion_space_score_tip_button"
          onClick={() => void showScoreTip(logic)}
        >
          <Figure label="用户评分">{ratingWithUnit(service?.ratingText ?? '', '暂无评分')}</Figure>
        </button>
        <Figure label="满赠优惠">
          {service?.bonusText ? (
            <span class={css.bonus} data-key="companion_space_bonus_badge">
              {service.bonusText}
            </span>
          ) : (
            '暂无满赠'
          )}
        </Figure>
      </dl>
      <CompanionSpaceSkillDetailCard logic={logic} space={space} skill={skill} />
    </div>
  )
}

const generalNotice = '下单前建议先发消息确认需求，服务时长和玩法以沟通为准。'

function Price({ service }: { readonly service: CompanionSpaceServiceItem | undefined }) {
  const offers = [service?.promotionText, service?.bonusText].filter(Boolean)
  return (
    <>
      <p class={css.price}>{service?.priceText ?? '价格待确认'}</p>
      <p class={css.offers}>
        {offers.map((offer) => (
          <span key={offer}>{offer}</span>
        ))}
        {offers.length === 0 && '暂无优惠'}
      </p>
    </>
  )
}

interface FigureProps {
  readonly label: string
  readonly children: preact.ComponentChild
}

const Figure = ({ label, children }: FigureProps) => (
  <div class={css.figure}>
    <dt>{label}：</dt>
    <dd>{children}</dd>
  </div>
)

const stateNames = { initial: 'loading', loading: 'loading', failed: 'error', loaded: 'empty' }

function NoServices({ logic: { skills } }: Pick<CompanionSpaceSkillSectionProps, 'logic'>) {
  const { loadStatus, loadErrorMessage } = skills
  return (
    <div class={css.state} data-key={`companion_space_skill_${stateNames[loadStatus]}`}>
      {(loadStatus === 'initial' || loadStatus === 'loading') && <StateBusyWidget />}
      {loadStatus === 'failed' && (
        <StateErrorWidget
          message={loadErrorMessage}
          actionLabel="重试"
          onPressed={() => void skills.load({ force: true })}
        />
      )}
      {loadStatus === 'loaded' && <StateEmptyWidget message="暂无公开技能" />}
    </div>
  )
}
