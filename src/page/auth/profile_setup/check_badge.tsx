import css from './check_badge.module.css'

interface CheckBadgeProps {
  readonly isSelected: boolean
  readonly class?: string
  readonly dataKey?: string
  readonly fillKey?: string
}

/** A round mark: filled with a check when chosen, else an empty ring. */
export const CheckBadge = (props: CheckBadgeProps) => (
  <svg
    class={`${css.badge} ${props.class ?? ''}`}
    viewBox="0 0 16 16"
    data-key={props.dataKey}
    data-selected={props.isSelected || undefined}
    aria-hidden="true"
  >
    <circle cx="8" cy="8" r="7.25" data-key={props.fillKey} />
    <path d="M4.9 8.2l2.2 2.2 4-4.3" />
  </svg>
)
