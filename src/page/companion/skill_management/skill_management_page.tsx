import { Sortable } from '../../../lib_base/widgets/sortable/sortable'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { CompanionSkillManagementLogic } from '../../../logic/companion/companion_skill_management_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { PillSwitch } from '../../common/buttons/pill_switch'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import { CompanionSkillCard } from './skill_card'
import css from './skill_management_page.module.css'

interface Props {
  readonly logic: CompanionSkillManagementLogic
}

export const companionSkillManagementPage = defineCompanionPage({
  create: () => new CompanionSkillManagementLogic(),
  view: ({ logic }) => (
    <main class={pieces.page} data-key="companion_skill_management_page">
      <CommonAppBar title="技能管理" />
      <div class={pieces.body}>
        {getPageStateView(
          logic,
          () => (
            <ManagementBody logic={logic} />
          ),
          {
            errorActionLabel: '重新加载',
            errorOnPressed: () => void logic.loadInitial(),
          },
        )}
      </div>
    </main>
  ),
})

function ManagementBody({ logic }: Props) {
  const skills = logic.overview?.skills ?? []
  return (
    <CommonEasyRefresh
      controller={logic.refreshController}
      onRefresh={logic.refreshPage}
      dataKey="companion_skill_management_refresh_indicator"
    >
      <div class={css.list} data-key="companion_skill_management_scroll_view">
        <AcceptOrderCard logic={logic} />
        <button
          type="button"
          class={css.add}
          data-ink=""
          data-key="companion_add_skill_card"
          onClick={() => void logic.openAddSkillPage()}
        >
          <i>
            <svg width="14" height="14" viewBox="0 0 14 14" aria-hidden="true">
              <path d="M7 1v12M1 7h12" />
            </svg>
          </i>
          点击，添加新技能
        </button>
        <p class={css.hint} data-key="companion_skill_reorder_hint">
          长按技能可拖动排序
        </p>
        {skills.length === 0 ? (
          <p class={`${pieces.card} ${css.empty}`} data-key="companion_empty_skill_card">
            暂无技能，点击添加新技能开始经营
          </p>
        ) : (
          <Sortable
            layout="list"
            class={css.skills}
            onSort={(from, to) => void logic.reorderSkills(from, to)}
          >
            {skills.map((skill, at) => (
              <CompanionSkillCard key={skill.id} logic={logic} skill={skill} index={at} />
            ))}
          </Sortable>
        )}
      </div>
    </CommonEasyRefresh>
  )
}

function AcceptOrderCard({ logic }: Props) {
  return (
    <section class={`${pieces.card} ${css.accepts}`} data-key="companion_accept_order_card">
      <h2>当前是否可接单</h2>
      <PillSwitch
        value={logic.overview?.acceptOrderStatus === 'available'}
        onChanged={
          logic.isAcceptOrderSubmitting ? undefined : (enabled) => void logic.toggleAcceptOrder(enabled)
        }
        width={80}
        height={30}
        thumbSize={20}
        onLabel="可接单"
        offLabel="已暂停"
        label="当前是否可接单"
        dataKey="companion_accept_order_switch"
      />
    </section>
  )
}
