/*
 * Lays out a placeholder from an illustration, a title, a message and a button, leaving out texts
 * that are blank. The busy, empty and error widgets fill in the illustration and a default message
 * and pass the rest on to `ViewStateWidget`. A tap is handled in one place, the outer area, which
 * the button's click reaches by bubbling.
 */
import type { ComponentChild } from 'preact'
import { XButton } from '../basic/x_button'
import { BusyIllustration } from './busy_illustration'
import { EmptyIllustration, ErrorIllustration } from './state_illustrations'
import css from './view_state_widget.module.css'

export interface ViewStateProps {
  readonly illustration: ComponentChild
  readonly title?: string
  readonly message?: string
  /**
   * Without `onPressed` it isn't shown, as the button would have nothing to run.
   */
  readonly actionLabel?: string
  /** A tap anywhere runs it, and so does the button. */
  readonly onPressed?: () => void
  readonly dataKey?: string
}

/**
 * Undefined, an empty text and one of spaces alone all count as blank.
 */
const isBlank = (text: string | undefined): boolean => !text?.trim()

/** What a page or a list shows in place of its content. */
export function ViewStateWidget(props: ViewStateProps) {
  const { illustration, title, message, actionLabel, onPressed, dataKey } = props
  // The role is set only where a tap does something.
  return (
    <div class={css.state} role={onPressed && 'button'} data-key={dataKey} onClick={() => onPressed?.()}>
      {illustration}
      {!isBlank(title) && <h2 class={css.title}>{title}</h2>}
      {!isBlank(message) && <p class={css.message}>{message}</p>}
      {!isBlank(actionLabel) && onPressed && (
        // The tap goes on to the whole area, which runs the action.
        <XButton
          variant="custom"
          class={css.action}
          dataKey="state_view_action_button"
          text={actionLabel}
          textStyle={{ color: '#23c562', fontSize: '16px', fontWeight: 500 }}
          backgroundColor="transparent"
          disabledBackgroundColor="transparent"
          disabledForegroundColor="#23c562"
          height={24}
          contentPadding={0}
          onPressed={() => {}}
        />
      )}
    </div>
  )
}

export const StateBusyWidget = ({ dataKey }: Pick<ViewStateProps, 'dataKey'>) => (
  <ViewStateWidget illustration={<BusyIllustration />} message="努力加载中..." dataKey={dataKey} />
)

type StateProps = Omit<ViewStateProps, 'illustration'>

/**
 * The default stands in for an undefined message only; an empty one is passed on and leaves the
 * paragraph out.
 */
export const StateEmptyWidget = ({ message = '暂无数据', ...rest }: Omit<StateProps, 'actionLabel'>) => (
  <ViewStateWidget illustration={<EmptyIllustration />} message={message} {...rest} />
)

export const StateErrorWidget = ({ message = '加载失败，请点击重试', ...rest }: StateProps) => (
  <ViewStateWidget illustration={<ErrorIllustration />} message={message} {...rest} />
)
