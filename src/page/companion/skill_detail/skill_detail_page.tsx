import type { ComponentChildren } from 'preact'
import { backToPage } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { CompanionSkillDetailLogic } from '../../../logic/companion/companion_skill_detail_logic'
import type { CompanionSkillDetailResp } from '../../../model/companion/companion_skill_detail_resp'
import { CompanionSkillDetailArgs } from '../../../model/companion/companion_skill_route_args'
import { LineIcon, pencilPath } from '../../common/icons/line_icon'
import { defineCompanionPage } from '../define_companion_page'
import { SkillEditorPage } from '../pieces/skill_editor_page'
import { showCompanionSkillFirstOrderHelpDialog } from '../promotion/first_order_help_dialog'
import { IntroLevelCard } from './intro_level_card'
import { PromotionCard } from './promotion_card'
import { ServiceCard } from './service_card'
import css from './skill_detail_page.module.css'

export const companionSkillDetailPage = defineCompanionPage({
  create: (route) => {
    const args = CompanionSkillDetailArgs.tryParse(route.args)
    return args && new CompanionSkillDetailLogic(args, route)
  },
  view: SkillDetailPage,
  invalidArgs: '技能参数无效',
  leave: (route) => backToPage('/companion/skill-management', undefined, route),
})

interface Props {
  readonly logic: CompanionSkillDetailLogic
  readonly route: Route
}

function SkillDetailPage({ logic, route }: Props) {
  return (
    <SkillEditorPage
      dataKey="companion_skill_detail"
      title={logic.title}
      saveLabel={logic.saveButtonLabel}
      isSaving={logic.isSubmitting}
      onSave={() => void logic.submit()}
    >
      {getPageStateView(
        logic,
        () => logic.skill && <Body logic={logic} skill={logic.skill} route={route} />,
        {
          errorActionLabel: '重新加载',
          errorOnPressed: () => void logic.loadInitial(),
        },
      )}
    </SkillEditorPage>
  )
}

interface BodyProps extends Props {
  readonly skill: CompanionSkillDetailResp
}

const Body = ({ logic, skill, route }: BodyProps) => (
  <>
    <SectionTitle text="服务与价格" dataKey="companion_skill_detail_service_section_title" />
    <ServiceCard logic={logic} items={skill.serviceItems} />
    <SectionTitle text="优惠" dataKey="companion_skill_detail_promotion_section_title">
      <button
        type="button"
        class={css.help}
        data-key="companion_skill_first_order_help_link"
        onClick={() => void showCompanionSkillFirstOrderHelpDialog(route)}
      >
        <LineIcon path="M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 8v4.8M12 16v.1" size={14} />
        首单优惠是什么？
      </button>
    </SectionTitle>
    <PromotionCard promotions={logic.promotions} skill={skill} route={route} />
    <SectionTitle text="介绍和等级" dataKey="companion_skill_detail_intro_level_section_title">
      <button
        type="button"
        class={css.edit}
        data-key="companion_skill_intro_level_edit_link"
        onClick={() => void logic.openIntroLevelSetting()}
      >
        <LineIcon path={pencilPath} size={14} />
        编辑
      </button>
    </SectionTitle>
    <IntroLevelCard logic={logic} content={skill.content} />
    {skill.lastReviewRemark !== '' && (
      <p class={css.remark} data-key="companion_skill_detail_review_remark">
        审核备注：{skill.lastReviewRemark}
      </p>
    )}
  </>
)

interface SectionTitleProps {
  readonly text: string
  readonly dataKey: string
  readonly children?: ComponentChildren
}

const SectionTitle = ({ text, dataKey, children }: SectionTitleProps) => (
  <header class={css.title}>
    <h2 data-key={dataKey}>{text}</h2>
    {children}
  </header>
)
