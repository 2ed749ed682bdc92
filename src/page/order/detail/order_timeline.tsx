import { timelineTimeText } from '../../../logic/order/detail/order_summary'
import type { OrderTimelineNodeResp } from '../../../model/order/order_detail_models'
import css from './order_timeline.module.css'

/** What has happened to an order, and what comes next. */
export const OrderTimeline = ({ nodes }: { readonly nodes: readonly OrderTimelineNodeResp[] }) => (
  <ol class={css.timeline} data-key="service_order_detail_timeline">
    {nodes.map(({ code, title, description, time, state }) => (
      <li
        key={code}
        class={css.node}
        data-state={state}
        aria-current={state === 'current' ? 'step' : undefined}
      >
        <span class={css.dot} data-key={`service_order_detail_timeline_dot_${code}`}>
          {state === 'done' && (
            <svg viewBox="0 0 20 20" aria-hidden="true">
              <path d="m5.8 10.3 2.9 2.9 5.5-5.8" />
            </svg>
          )}
        </span>
        <div class={css.texts}>
          <b data-key={`service_order_detail_timeline_title_${code}`}>{title}</b>
          {description && <p data-key={`service_order_detail_timeline_desc_${code}`}>{description}</p>}
          {time && (
            <time data-key={`service_order_detail_timeline_time_${code}`}>{timelineTimeText(time)}</time>
          )}
        </div>
      </li>
    ))}
  </ol>
)
