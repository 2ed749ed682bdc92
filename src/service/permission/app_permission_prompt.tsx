/*
 * Puts a short explanation on top of the app while the system asks for a permission, and takes it
 * away again. The presenter keeps the function that removes the overlay it inserted last, and both
 * showing and hiding go through it.
 */
import { appNavigator } from '../../lib_base/routers/navigator'
import css from './app_permission_prompt.module.css'
import type { AppPermissionPromptSpec } from './app_permission_scenarios'

export interface AppPermissionPromptPresenter {
  show(prompt: AppPermissionPromptSpec): void
  hide(): void
}

/** Shows one prompt at a time, above everything that the app shows. */
export class OverlayAppPermissionPromptPresenter implements AppPermissionPromptPresenter {
  #remove: (() => void) | undefined

  /**
   * The earlier prompt has to go first: its remove function is overwritten here, and without it
   * that prompt could no longer be taken away.
   */
  show(prompt: AppPermissionPromptSpec): void {
    this.hide()
    this.#remove = appNavigator.overlays.insert(() => <AppPermissionPrompt {...prompt} />, {
      aboveDialogs: true,
    })
  }

  /**
   * Does nothing when no prompt is shown. Clearing the function keeps a second call from removing
   * the same overlay twice.
   */
  hide(): void {
    this.#remove?.()
    this.#remove = undefined
  }
}

/** Touches go through it, to the system's question and the page. */
const AppPermissionPrompt = ({ title, message }: AppPermissionPromptSpec) => (
  <div
    class={css.prompt}
    style={{ pointerEvents: 'none' }}
    data-key="app_permission_prompt_overlay"
    role="status"
  >
    <span class={css.badge}>
      <svg width="20" height="20" viewBox="0 0 24 24" aria-hidden="true">
        <path fill="currentColor" d="M12 2 4 5v6.2c0 4.7 3.3 9 8 10.3 4.7-1.3 8-5.6 8-10.3V5z" />
        <path
          d="m8.3 11.8 2.6 2.6 4.9-5"
          fill="none"
          stroke="var(--brand-start)"
          stroke-width="2"
          stroke-linecap="round"
          stroke-linejoin="round"
        />
      </svg>
    </span>
    <h2 class={css.title} data-key="app_permission_prompt_title">
      {title}
    </h2>
    <p class={css.message} data-key="app_permission_prompt_message">
      {message}
    </p>
  </div>
)
