import { useLayoutEffect, useRef } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { asMap, readText } from '../../../lib_base/util/record_reader'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { DynamicDetailLogic } from '../../../logic/dynamic/detail/dynamic_detail_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { DynamicPostCard } from '../../common/post/dynamic_post_card'
import { CommentBar } from './comment_bar'
import { CommentsPanel } from './comments_panel'
import css from './dynamic_detail_page.module.css'
import { PostMoreMenu } from './post_more_menu'

export const dynamicDetailPage = definePage({
  create: ({ args }) => new DynamicDetailLogic(readText(asMap(args).dynamicId)),
  view: DynamicDetailPage,
})

interface DynamicDetailPageProps {
  readonly logic: DynamicDetailLogic
  readonly route: Route
}

/** A post in full, and what people say below it. */
function DynamicDetailPage({ logic, route }: DynamicDetailPageProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLElement | null>(null)
  // Whichever way the user leaves, the opener learns of the like.
  useLayoutEffect(
    () =>
      route.interceptBack(() => {
        route.close(logic.routeResult)
        return true
      }),
    [logic, route],
  )
  return (
    <main class={css.page} data-key="dynamic_detail_page">
      <CommonAppBar title="动态详情" actions={<PostMoreMenu onReport={() => void logic.openReport()} />} />
      {getPageStateView(
        logic,
        () => (
          <>
            <div ref={scroller} class={css.content}>
              <Post logic={logic} />
              <CommentsPanel
                comments={logic.comments}
                scroller={() => scroller.current}
                onReply={() => field.current?.focus()}
              />
            </div>
            <CommentBar
              comments={logic.comments}
              fieldRef={(element) => {
                field.current = element
              }}
            />
          </>
        ),
        { errorActionLabel: '重试', errorOnPressed: () => void logic.loadDetail() },
      )}
    </main>
  )
}

const Post = ({ logic }: Pick<DynamicDetailPageProps, 'logic'>) =>
  logic.post ? (
    <DynamicPostCard
      data={logic.post}
      heroTagPrefix="dynamic_detail"
      onLikeTap={() => void logic.toggleLike()}
      likePending={logic.isLiking}
      onAuthorTap={() => void logic.openAuthorSpace()}
      onSkillTap={() => AppToast.show('技能详情功能建设中')}
    />
  ) : null
