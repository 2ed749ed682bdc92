import { useMemo, useState } from 'preact/hooks'
import { definePage } from '../../lib_base/routers/page_entry'
import type { Route } from '../../lib_base/routers/route'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { StateErrorWidget } from '../../lib_base/widgets/state/view_state_widget'
import { CompanionSpaceLogic } from '../../logic/companion_space/companion_space_logic'
import { SpaceChoice } from '../../logic/companion_space/space_choice'
import { CompanionSpaceRouteArgs } from '../../model/companion_space/companion_space_route_args'
import { LeavingPage } from '../common/states/define_page_with_args'
import css from './companion_space_page.module.css'
import { CompanionSpaceHero } from './hero/companion_space_hero'
import { CompanionSpaceBackButton, SpaceAsset } from './pieces/space_pieces'
import { CompanionSpaceTabPageView } from './tabs/companion_space_tab_page_view'

const argsOf = ({ args }: Route) => CompanionSpaceRouteArgs.tryParse(args) ?? { userId: '' }

export const companionSpacePage = definePage({
  share: (route) => ({ as: CompanionSpaceLogic, tag: CompanionSpaceRouteArgs.controllerTag(argsOf(route)) }),
  create: (route) => new CompanionSpaceLogic(argsOf(route)),
  view: ({ logic, route }) =>
    logic.userId === '' ? (
      <LeavingPage message="空间参数无效" route={route} />
    ) : (
      <CompanionSpacePage logic={logic} route={route} />
    ),
})

interface CompanionSpacePageProps {
  readonly logic: CompanionSpaceLogic
  readonly route: Route
}

/** A person's photos, profile and posts, and what can be ordered from them. */
function CompanionSpacePage({ logic, route }: CompanionSpacePageProps) {
  const args = useMemo(() => argsOf(route), [route])
  const [choice] = useState(() => new SpaceChoice(logic, args))
  const back = () => route.back()
  return (
    <main class={css.page} data-key="companion_space_page">
      {getPageStateView(
        logic,
        () =>
          logic.space && (
            <>
              <div class={css.content}>
                <CompanionSpaceTabPageView
                  logic={logic}
                  choice={choice}
                  space={logic.space}
                  head={<CompanionSpaceHero logic={logic} space={logic.space} onBack={back} />}
                  initialPostId={args.initialDynamicId ?? ''}
                  onBack={back}
                />
              </div>
              {logic.isSelfView ? (
                <CompanionSpacePublishDynamicBar logic={logic} choice={choice} />
              ) : (
                <CompanionSpaceBottomBar logic={logic} choice={choice} />
              )}
            </>
          ),
        {
          busyWidget: <Loading onBack={back} />,
          errorWidget: (
            <div class={css.failed}>
              <CompanionSpaceBackButton onTap={back} />
              <StateErrorWidget
                message={logic.viewStateError?.message}
                actionLabel="重新加载"
                onPressed={() => {
                  choice.loadTab()
                  void logic.loadSpace()
                }}
              />
            </div>
          ),
        },
      )}
    </main>
  )
}

/** Grey shapes where the space will stand, and the way back. */
const Loading = ({ onBack }: { readonly onBack: () => void }) => (
  <div class={css.loading} data-key="companion_space_loading">
    <div class={css.loadingHero}>
      <CompanionSpaceBackButton onTap={onBack} />
    </div>
    <i />
    <i />
    <i />
  </div>
)

interface BarProps {
  readonly logic: CompanionSpaceLogic
  readonly choice: SpaceChoice
}

function CompanionSpaceBottomBar({ logic, choice }: BarProps) {
  return (
    <footer class={css.bar} data-key="companion_space_bottom_bar">
      <button
        type="button"
        class={css.gift}
        data-ink=""
        data-key="companion_space_gift"
        aria-label="送礼物"
        onClick={() => void logic.openGifts()}
      >
        <SpaceAsset name="figma_gift_button.webp" width={40} />
      </button>
      <XButton
        variant="primaryGradient"
        class={css.action}
        dataKey="companion_space_chat"
        height={56}
        text="发消息"
        icon={<SpaceAsset name="figma_message_icon.png" width={22} />}
        onPressed={() => void logic.openChat()}
      />
      {choice.shownTab === 'skill' && (
        <XButton
          variant="custom"
          class={css.action}
          dataKey="companion_space_order"
          height={56}
          text="立即下单"
          textStyle={{ color: '#fff', fontWeight: 700 }}
          backgroundColor="#ffbb00"
          borderRadius={10}
          icon={<SpaceAsset name="figma_order_icon.png" width={22} />}
          onPressed={() => void logic.openOrderConfirm(choice)}
        />
      )}
    </footer>
  )
}

const CompanionSpacePublishDynamicBar = ({ logic, choice }: BarProps) =>
  choice.shownTab === 'dynamics' ? (
    <footer class={css.publish}>
      <XButton
        variant="primaryGradient"
        dataKey="companion_space_publish"
        text="发布动态"
        height={50}
        borderRadius={10}
        onPressed={() => void logic.posts.publish()}
      />
    </footer>
  ) : null
