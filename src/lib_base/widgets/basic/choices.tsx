import type { ButtonHTMLAttributes, HTMLAttributes, Ref, TargetedKeyboardEvent } from 'preact'

interface GroupProps extends HTMLAttributes<HTMLDivElement> {
  readonly ref?: Ref<HTMLDivElement>
}

interface RadiosProps extends GroupProps {
  /** True where choosing closes the sheet or page: an arrow key then only leads to the next answer. */
  readonly isFinal?: boolean
}

interface ChoiceProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  readonly isSelected: boolean
}

/**
 * The names of what lies side by side. Arrow keys lead from one to the next.
 *
 *   <Tabs class={css.tabs}>
 *     {lists.map((list) => (
 *       <Tab key={list} isSelected={list === shown} onClick={() => show(list)}>
 *         {labels[list]}
 *       </Tab>
 *     ))}
 *   </Tabs>
 */
export const Tabs = (props: GroupProps) => (
  // Up and down scroll what the tabs show.
  <div {...props} role="tablist" onKeyDown={(event) => choose(event, { ArrowLeft: -1, ArrowRight: 1 })} />
)

export const Tab = ({ isSelected, ...button }: ChoiceProps) => (
  <button {...button} type="button" role="tab" aria-selected={isSelected} tabIndex={isSelected ? 0 : -1} />
)

/** The answers to a question, of which one holds: the same for what isn't a tab. */
export const Radios = ({ isFinal, ...group }: RadiosProps) => (
  <div
    {...group}
    role="radiogroup"
    onKeyDown={(event) => choose(event, { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }, isFinal)}
  />
)

export const Radio = ({ isSelected, ...button }: ChoiceProps) => (
  <button {...button} type="button" role="radio" aria-checked={isSelected} />
)

/** After the last choice comes the first. */
function choose(
  event: TargetedKeyboardEvent<HTMLElement>,
  steps: Readonly<Record<string, number>>,
  isFinal = false,
): void {
  const step = steps[event.key]
  if (!step) return
  event.preventDefault()
  const buttons = [...event.currentTarget.querySelectorAll('button')].filter(({ disabled }) => !disabled)
  const at = buttons.indexOf(event.target as HTMLButtonElement) + step
  const next = buttons.at(at % buttons.length)
  next?.focus()
  if (!isFinal) next?.click()
}
