import css from './view_state_widget.module.css'

export const EmptyIllustration = () => (
  <svg
    class={css.illustration}
    viewBox="0 0 180 140"
    data-key="state_empty_illustration"
    aria-hidden="true"
  />
)

export const ErrorIllustration = () => (
  <svg
    class={css.illustration}
    viewBox="0 0 180 140"
    data-key="state_error_illustration"
    aria-hidden="true"
  />
)
