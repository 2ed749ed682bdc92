/*
 * Loads where an applicant stands, publishes it, and serves as the shared context of five step
 * objects that are built with it. The first load and the later silent reloads run the same
 * refresh: the state first, then in parallel what that state calls for, then the defaults of the
 * two forms. After its awaits the refresh checks that this object is alive and that the session is
 * still the one that asked, so one user's answers aren't shown to another. A failed first load
 * ends in the failed state, a failed reload in isStale.
 */
import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import { Reloads } from '../../../lib_base/controller/reloads'
import { logger } from '../../../lib_base/log/x_log'
import { CompanionOnboardingDraftStore } from '../../../manager/companion/companion_onboarding_draft_store'
import { UnitTemplateManager } from '../../../manager/unit_template/unit_template_manager'
import { UserManager } from '../../../manager/user/user_manager'
import type { UserSession } from '../../../manager/user/user_session'
import type { CompanionApplicationResp } from '../../../model/companion/companion_application_resp'
import type { CompanionOnboardingStateResp } from '../../../model/companion/companion_onboarding_state_resp'
import type { CompanionSkillConfigResp } from '../../../model/companion/companion_skill_config_resp'
import type { CompanionUnitTemplateOption } from '../../../model/companion/companion_unit_template_option'
import { CompanionSummaryResp } from '../../../model/user/companion_summary_resp'
import { nextMicros } from '../../../platform/clock/clock'
import type { Preferences } from '../../../platform/preferences/preferences'
import { CompanionOnboardingApiService } from '../../../service/companion/companion_onboarding_api_service'
import type { OnboardingContext } from './onboarding_context'
import { OnboardingMobile } from './onboarding_mobile'
import { OnboardingProfile, type OnboardingProfileParts } from './onboarding_profile'
import { OnboardingQuiz } from './onboarding_quiz'
import { OnboardingSkill, type OnboardingSkillParts } from './onboarding_skill'
import { OnboardingVerification, type OnboardingVerificationParts } from './onboarding_verification'

/**
 * Just the three calls used here, so that a plain object can stand in for the manager.
 */
type UnitTemplates = Pick<UnitTemplateManager, 'fetchIfNeeded' | 'refresh' | 'getAll'>

export interface CompanionOnboardingOptions
  extends BaseLogicOptions,
    OnboardingVerificationParts,
    Pick<OnboardingSkillParts, 'voice' | 'uploads' | 'files'>,
    Pick<OnboardingProfileParts, 'avatarUpload'> {
  readonly userManager?: UserManager
  readonly unitTemplates?: UnitTemplates
  readonly preferences?: Preferences
}

/**
 * The way to become a companion. The back end says which step is open; each step has an object of its own here. All
 * the pages share this, and it closes with the last of them.
 */
export class CompanionOnboardingLogic extends BaseLogic implements OnboardingContext {
  @reactive accessor onboardingState: CompanionOnboardingStateResp | undefined
  @reactive accessor application: CompanionApplicationResp | undefined
  /**
   * Stays undefined unless the state lets the profile step be edited; the profile form then
   * requires all its fields.
   */
  @reactive accessor skillConfig: CompanionSkillConfigResp | undefined
  @reactive accessor unitTemplateOptions: readonly CompanionUnitTemplateOption[] = []
  /** A step was accepted, but what follows from it couldn't be loaded. */
  @reactive accessor isStale = false
  readonly userManager: UserManager
  readonly service = new CompanionOnboardingApiService(this.api)
  readonly quiz: OnboardingQuiz
  readonly verification: OnboardingVerification
  readonly mobile: OnboardingMobile
  readonly profile: OnboardingProfile
  readonly skill: OnboardingSkill
  readonly #unitTemplates: UnitTemplates
  readonly #refreshes = new Reloads(() => this.#refreshOnboardingStateAndContext())

  constructor(options: CompanionOnboardingOptions = {}) {
    super(options)
    this.userManager = options.userManager ?? registry.find(UserManager)
    this.#unitTemplates = options.unitTemplates ?? UnitTemplateManager.instance
    const { clock, api } = this
    // The order of these steps matters: the profile is given the mobile step, and the skill step
    // is given both.
    this.quiz = this.own(new OnboardingQuiz(this))
    this.verification = this.own(new OnboardingVerification(this, api, options))
    this.mobile = this.own(new OnboardingMobile(this, clock))
    // The user id is read while constructing, so both drafts belong to whoever is signed in at
    // that moment.
    const draftOf = (form: 'profile' | 'skill') =>
      new CompanionOnboardingDraftStore(form, this.userManager.userId, options.preferences)
    const { mobile } = this
    // The options are spread first so that the resolved api and clock win over what the caller
    // passed or left out.
    const profileParts = { ...options, api, clock, mobile, draft: draftOf('profile') }
    this.profile = this.own(new OnboardingProfile(this, profileParts))
    const skillParts = { ...options, mobile, profile: this.profile, draft: draftOf('skill') }
    this.skill = this.own(new OnboardingSkill(this, skillParts))
  }

  loadInitial = async (): Promise<void> => {
    logger.info('陪玩入驻初始加载开始')
    this.setBusy()
    try {
      await this.#refreshes.run()
      this.setIdle()
      logger.info(`陪玩入驻初始加载成功: entryState=${this.onboardingState?.entryState ?? 'unknown'}`)
    } catch (error) {
      logger.error('陪玩入驻初始加载失败', { error })
      this.setFailed(error, '成为陪玩师入口状态读取失败')
    }
  }

  /**
   * A failure ends here as isStale and doesn't reach the caller, so a step that awaits this can
   * still report its own success.
   */
  async reloadOnboardingStateAndContextSilently(): Promise<void> {
    try {
      await this.#refreshes.run({ fresh: true })
    } catch (error) {
      logger.error('陪玩入驻上下文刷新失败', { error })
      this.isStale = true
    }
  }

  async #refreshOnboardingStateAndContext(): Promise<void> {
    const traceId = `companion_onboarding_refresh_${nextMicros(this.clock)}`
    logger.info(`陪玩入驻上下文刷新开始: traceId=${traceId}`)
    // Taken before the first request, so that the answers are credited to the user who asked for
    // them.
    const { session } = this.userManager
    const state = await this.service.fetchState()
    // Leaving here is no error: loadInitial then goes on to idle with the fields untouched.
    if (!this.isAlive || !(await this.#mergeCompanionSummary(session, state))) return
    // Published before the rest is loaded. If a request below fails, the new state stays beside
    // the former application and config.
    this.onboardingState = state
    // Requests that the state doesn't call for are replaced by undefined or an empty list. One
    // rejection fails the whole refresh, but the templates fall back to the cache instead.
    const [application, skillConfig, knownUnits] = await Promise.all([
      state.hasApplication ? this.service.fetchApplication() : undefined,
      state.canEditProfileStep ? this.service.fetchSkillConfig() : undefined,
      state.canEditProfileStep ? this.#loadUnitTemplates('fetchIfNeeded') : [],
      this.verification.refresh(state),
    ])
    const isKnown = (allowedId: string) => knownUnits.some(({ id }) => id === allowedId)
    // The phone keeps the units that it once asked for, and newer ones may be allowed.
    const isOutdated = skillConfig?.allowedUnitTemplateIds.every(isKnown) === false
    // With 'hour' and 'half-hour' allowed and only 'song' and 'hour' known, 'half-hour' is missing
    // and the templates are fetched anew. Without a config, or with nothing allowed, the known
    // ones do.
    const unitTemplateOptions = isOutdated ? await this.#loadUnitTemplates('refresh') : knownUnits
    // Checked again because the user may have left or changed during the requests above.
    if (!this.isAlive || !session.isCurrent) return
    this.application = application
    this.skillConfig = skillConfig
    this.unitTemplateOptions = unitTemplateOptions
    this.isStale = false
    // Has to come after the assignments above, since the forms read them through the context. A
    // form with unsaved edits ignores the call.
    if (skillConfig) {
      this.profile.applyDefaults()
      this.skill.applyDefaults()
    }
    logger.info(
      `陪玩入驻上下文刷新成功: traceId=${traceId} entryState=${state.entryState} hasApplication=${!!application} unitTemplateCount=${unitTemplateOptions.length}`,
    )
  }

  /** The mine tab learns from it whether there is a companion's panel. False when somebody else is signed in by now. */
  #mergeCompanionSummary(session: UserSession, state: CompanionOnboardingStateResp): Promise<boolean> {
    // Two fields are replaced and the rest of the summary is kept; a user without a summary gets
    // one made from an empty record.
    const { applicationStatus, canSwitchPanel } = state
    const summary = this.userManager.user.companionSummary ?? CompanionSummaryResp.fromJson({})
    return session.change({ companionSummary: summary.copyWith({ applicationStatus, canSwitchPanel }) })
  }

  async #loadUnitTemplates(
    load: 'fetchIfNeeded' | 'refresh',
  ): Promise<readonly CompanionUnitTemplateOption[]> {
    try {
      // The await is needed: a promise returned without it would reject outside this try, and the
      // cache would not be used.
      return await this.#unitTemplates[load]()
    } catch (error) {
      logger.warning(`陪玩入驻单位模板远端加载失败，回退本地缓存: error=${error}`)
      return this.#unitTemplates.getAll()
    }
  }
}
