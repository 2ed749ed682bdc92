/*
 * Lets the user mark the games they like, in a grid of toggle buttons. The options, the chosen ids
 * and the loading state all belong to the `interests` part of the setup logic; the components here
 * only draw it and send taps back. The page state helper decides whether the grid or another
 * state, such as an error with a reload action, is on view.
 */
import { firstCharacter } from '../../../lib_base/util/characters'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import type { InterestChoiceLogic } from '../../../logic/auth/interest_choice_logic'
import type { InterestCategoryOption } from '../../../model/companion/skill_catalogue'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { CheckBadge } from './check_badge'
import css from './interest_step.module.css'
import type { StepProps } from './profile_setup_page'
import { ProfileSetupStepIntro } from './step_intro'

/**
 * The grid is passed as a function, so its elements are made only when the helper calls it.
 * `retryInterestOptionsLoad` is handed over without its object, so it has to work when called on
 * its own.
 */
export const ProfileSetupInterestStep = ({ logic: { interests } }: StepProps) => (
  <section class={css.step} data-key="profile_setup_interest_step">
    {getPageStateView(
      interests,
      () => (
        <Interests logic={interests} />
      ),
      {
        errorActionLabel: '重新加载',
        errorOnPressed: interests.retryInterestOptionsLoad,
      },
    )}
  </section>
)

/**
 * `option.id` serves as list key and as selection key, so ids must be unique: two options with one
 * id would light up together. The toggle receives the whole option, not just its id.
 */
const Interests = ({ logic }: { logic: InterestChoiceLogic }) => (
  <div data-key="profile_setup_interest_content">
    <ProfileSetupStepIntro
      dataKey="profile_setup_interest_header"
      titleKey="profile_setup_interest_title"
      icon={gameIcon}
      title="选择你感兴趣的游戏"
    />
    <div class={css.grid} data-key="profile_setup_interest_grid">
      {logic.options.map((option) => (
        <InterestOption
          key={option.id}
          option={option}
          isSelected={logic.selectedIds.has(option.id)}
          onTap={() => logic.toggleInterest(option)}
        />
      ))}
    </div>
  </div>
)

interface InterestOptionProps {
  readonly option: InterestCategoryOption
  /**
   * Drives both `aria-pressed` and the check badge, so what is announced and what is drawn agree.
   */
  readonly isSelected: boolean
  readonly onTap: () => void
}

/**
 * Only an exactly empty `iconUrl` brings up the initial; any other string, even a blank one, goes
 * to the network image. The data keys are built from `name` while the image's error key uses `id`,
 * so a renamed option changes its button's key: a name of `Chess` gives
 * `profile_setup_interest_option_Chess`. The click handler calls `onTap` without the event.
 */
const InterestOption = ({ option: { id, name, iconUrl }, isSelected, onTap }: InterestOptionProps) => (
  <button
    type="button"
    class={css.option}
    data-key={`profile_setup_interest_option_${name}`}
    aria-pressed={isSelected}
    onClick={() => onTap()}
  >
    <span data-key={`profile_setup_interest_option_logo_${name}`}>
      {iconUrl === '' ? (
        <span class={css.initial}>{firstCharacter(name)}</span>
      ) : (
        <HomeNetworkImage
          url={iconUrl}
          width={44}
          height={44}
          circular
          placeholderStyle="avatar"
          placeholderLabel={name}
          errorKeySuffix={`profile_interest_${id}`}
        />
      )}
    </span>
    <span class={css.name} data-key={`profile_setup_interest_option_label_${name}`}>
      {name}
    </span>
    <CheckBadge
      class={css.badge}
      isSelected={isSelected}
      dataKey={`profile_setup_interest_badge_${name}`}
      fillKey={`profile_setup_interest_badge_fill_${name}`}
    />
  </button>
)

const gameIcon = (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M7.5 6h9A5.5 5.5 0 0 1 22 11.5v3.8a3.2 3.2 0 0 1-5.8 1.8L15 15.5H9l-1.2 1.6A3.2 3.2 0 0 1 2 15.3v-3.8A5.5 5.5 0 0 1 7.5 6z"
      fill="#23c562"
    />
    <path d="M8.5 8.8v4.4M6.3 11h4.4" stroke="#ffffff" stroke-width="1.8" stroke-linecap="round" />
    <circle cx="15" cy="12.3" r="1.2" fill="#ffffff" />
    <circle cx="17.6" cy="9.7" r="1.2" fill="#ffffff" />
  </svg>
)
