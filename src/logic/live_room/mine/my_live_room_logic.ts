/*
 * Keeps the state of the user's own room and runs what the owner can do with it: apply, edit,
 * open, enter and close. Submitting, opening and closing go through #do, which runs them under one
 * shared action, so isLocked can keep them apart. Their answers are put in place by #show, while
 * refresh brings in changes made elsewhere, on a timer during review and when a page comes back
 * into sight. Answers to older looks are dropped once #show has run.
 */
import { untracked } from '@preact/signals'
import { BaseLogic } from '../../../lib_base/controller/base_logic'
import type { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { isHandledByHook } from '../../../lib_base/net/exception_handle'
import { openPage } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import { Attempts } from '../../../lib_base/util/attempts'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import { enterLiveRoom, LiveRoomEntrance } from '../../../manager/live_room/live_room_entrance'
import { LiveRoomRouteArgs } from '../../../model/live_room/live_room_route_args'
import type { MyLiveRoomInfo } from '../../../model/live_room/mine/my_live_room_info'
import { buildLiveRoomEntryPreviewRoom } from '../../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import { toastLiveRoomManageError } from '../live_room_refusals'
import { LiveRoomProfileForm } from './live_room_profile_form'

/** How often the owner of a room that is under review learns what has become of it. */
const reviewLookMs = 5_000

/**
 * The keys under which #working runs, so that a button can tell its own work from the others'.
 */
type Work = 'submitting' | 'opening' | 'closing'

/** The user's own voice room: asked for, reviewed, opened and closed. */
export class MyLiveRoomLogic extends BaseLogic {
  /** None for who has no room yet. */
  @reactive accessor room: MyLiveRoomInfo | undefined
  @reactive accessor isEditing = false
  readonly form = new LiveRoomProfileForm(this)
  readonly #working = new UserAction(this, { afterClose: 'tell' })
  readonly #route: Route
  readonly #gateway = new LiveRoomApiGateway(this.api)
  readonly #looks = new Attempts(this)

  constructor(route: Route) {
    super()
    this.#route = route
  }

  protected override onInit(): void {
    void this.loadInitial()
    this.followFrom(this, this.#route)
    this.every(reviewLookMs, () => {
      // Only a room under review is asked about, and only while the page is visible.
      if (this.room?.reviewStatus === 'pendingReview' && this.#route.isVisible) void this.refresh()
    })
  }

  get showForm(): boolean {
    // A rejected room goes straight back to the form, as its profile has to be submitted again.
    return !this.room || this.isEditing || this.room.reviewStatus === 'rejected'
  }

  isDoing(work: Work): boolean {
    return this.#working.runningKeys.has(work)
  }

  /** Something is under way that nothing else may get between. */
  get isLocked(): boolean {
    return this.#working.isRunning || this.form.isUploadingCover
  }

  get submitButtonLabel(): string {
    const isSubmitting = this.isDoing('submitting')
    // A published room is being changed; any other is still applying, and the label follows that.
    if (this.room?.publishedProfile) return isSubmitting ? '保存中...' : '保存修改'
    return isSubmitting ? '提交中...' : '提交审核'
  }

  // Loading

  loadInitial = async (): Promise<void> => {
    this.setBusy()
    try {
      const room = await this.#gateway.fetchMyRoom()
      if (!this.isAlive) return
      // An empty answer doesn't erase a room that is already known.
      this.room = room ?? this.room
      this.form.fill(this.room?.displayProfile)
      this.setIdle()
    } catch (error) {
      logger.error('加载我的语音房失败', { error })
      this.setError(-1, BaseLogic.resolveErrorMessage(error, '加载我的语音房失败'))
    }
  }

  /** Loads the room anew with the page in sight. What the user is writing stays. */
  async refresh(): Promise<void> {
    const look = this.#looks.begin()
    try {
      const room = await this.#gateway.fetchMyRoom()
      // Taken only if no #show has come in between; an empty answer is ignored. The form isn't
      // filled here, which is why unsaved text survives.
      if (room && look.isCurrent) this.room = room
    } catch (error) {
      // Nobody asked for this look by hand, so a failure is logged without a toast.
      logger.warning(`刷新我的语音房失败: ${errorDetails(error)}`)
    }
  }

  /** Looks again when a page that shows the room comes back into sight: a lot can happen inside the room. */
  followFrom(page: Lifetime, route: Route): void {
    // Starts as true so that the first run of the effect doesn't refresh on top of the initial
    // load. Going visible, hidden, visible gives one refresh.
    let wasVisible = true
    page.effect(() => {
      const { isVisible } = route
      // Without untracked, signals read inside refresh would become dependencies of this effect
      // and could set it off again.
      if (isVisible && !wasVisible) untracked(() => void this.refresh())
      wasVisible = isVisible
    })
  }

  #show(room: MyLiveRoomInfo): void {
    // An answer that is on its way knows nothing of this.
    this.#looks.cancel()
    this.room = room
  }

  // What the room looks like

  beginEdit(): void {
    this.isEditing = true
    // Starts from the stored profile and discards whatever an earlier edit left behind.
    this.form.fill(this.room?.displayProfile)
  }

  async openThemePicker(): Promise<void> {
    if (this.isLocked) return
    const theme = await openPage('/live-room/mine/theme', { selectedThemeId: this.form.themeId })
    if (theme && this.isAlive) this.form.chooseTheme(theme)
  }

  async pickAndUploadCover(): Promise<void> {
    if (!this.isLocked) await this.form.pickCover(this.#route)
  }

  async submit(): Promise<void> {
    if (this.isLocked) return
    const problem = this.form.problem('请选择背景主题')
    if (problem) return AppToast.show(problem)
    const { room } = this
    // Decided before the request, since the saved room may come back with another state and the
    // toast should fit what the user did.
    const isPublic = room?.publishedProfile !== undefined
    const failed = isPublic ? '保存语音房设置失败' : '提交语音房审核失败'
    const submit = async () => {
      const { profile } = this.form
      // The announcement isn't taken from the form for an existing room: a refresh may have
      // brought in a newer one from inside the room, and the form's older copy would overwrite it.
      // A new room sends the form as it is.
      const announcement = room?.displayProfile?.announcement ?? ''
      const saved = room
        ? await this.#gateway.updateMyRoom(room.id, { ...profile, announcement })
        : await this.#gateway.createMyRoom(profile)
      if (!this.isAlive) return
      this.#show(saved)
      this.isEditing = false
      this.form.fill(saved.displayProfile)
      AppToast.show(isPublic ? '保存成功' : '语音房已提交审核，请等待管理员审核')
    }
    await this.#do('submitting', failed, submit, toastLiveRoomManageError)
  }

  // Being on the air

  async openCurrentRoom(): Promise<void> {
    const { room } = this
    if (!room || this.isLocked) return
    if (room.reviewStatus !== 'approved' || !room.publishedProfile) {
      return AppToast.show('语音房审核通过后才可开播')
    }
    // Already on the air, so no second request to open is made.
    if (room.status === 'active') return this.enterRoom()
    // Nobody goes on the air who can't go into the room then.
    if (!LiveRoomEntrance.instance.letsInto(room.id, 'mine')) return
    await this.#do('opening', '开播失败，请重试', async () => {
      const snapshot = withVoiceRoom(await this.#gateway.openRoom(room.id))
      if (!this.isAlive) return
      // Marks the room as open straight away. This has to come before refresh, because #show
      // cancels earlier looks and would cancel this one too.
      this.#show(room.copyWith({ status: 'active', canEnter: true }))
      void this.refresh()
      AppToast.show('已开播')
      const { roomId, preferredType } = snapshot.room.summary
      const args = { roomId, initialRoomType: preferredType, initialPreviewRoom: snapshot.room }
      // Enters with the snapshot that opening returned.
      await LiveRoomEntrance.instance.open(new LiveRoomRouteArgs(args), 'mine', snapshot)
    })
  }

  async enterRoom(): Promise<void> {
    const { room } = this
    if (!room) return
    if (room.canEnter) {
      const known = { roomId: room.id, roomName: room.displayName, heatText: room.resolvedHeatText }
      const look = { coverUrl: room.coverUrl, memberAvatarSources: room.memberAvatarUrls }
      return enterLiveRoom({ ...known, ...look, roomType: 'audio11Seat', tagText: '语音厅' }, 'mine')
    }
    const isUnreviewed = !room.publishedProfile && room.reviewStatus !== 'approved'
    // An approved, published and closed room gives the closed text. One that is active but can't
    // be entered gives the review text, as does one neither published nor approved.
    const waits = isUnreviewed || room.status === 'active'
    AppToast.show(waits ? '语音房审核通过后才可进入' : '房间已关播，暂时无法进入')
  }

  async closeCurrentRoom(isConfirmed: boolean): Promise<void> {
    const { room } = this
    if (!room || this.isLocked) return
    // Checked before the confirmation, so a room that is already closed gives the toast either
    // way.
    if (room.status !== 'active') return AppToast.show('房间已关播，暂时无法进入')
    if (!isConfirmed) return
    await this.#do('closing', '关播失败，请重试', async () => {
      const closed = await this.#gateway.closeMyRoom(room.id)
      if (!this.isAlive) return
      this.#show(closed)
      AppToast.show('房间已关播')
    })
  }

  /** The room as those inside see it. */
  fetchAdminSnapshot = (roomId: string) => this.#gateway.fetchSnapshot(roomId, 'audio11Seat')

  /**
   * Runs one piece of work under its key. A failure is told with the given toast, and the room is
   * then looked up again unless a hook has handled the error. If opening timed out but took
   * effect, that look shows the room as active.
   */
  async #do(work: Work, failed: string, run: () => Promise<void>, toast = toastError): Promise<void> {
    const tell = (error: unknown) => {
      toast(error, failed)
      // The back end may have done it all the same, this time or the last.
      if (!isHandledByHook(error)) void this.refresh()
    }
    await this.#working.runWith({ key: work, log: failed, tell }, run)
  }
}

/** One's own room has seats, whatever the back end calls it. */
function withVoiceRoom(snapshot: LiveRoomSessionSnapshot): LiveRoomSessionSnapshot {
  const { summary, header } = snapshot.room
  // Only an unknown type is replaced; a known one passes through unchanged. The rebuilt preview
  // takes its member avatars from the header's visitors.
  if (summary.preferredType !== 'unknown') return snapshot
  const known = { ...summary, roomType: 'audio11Seat', memberAvatarSources: header.visitorAvatars } as const
  return snapshot.copyWith({ room: buildLiveRoomEntryPreviewRoom(known) })
}
