/*
 * Holds, for each scenario, the texts the user reads and what the system is asked for. `wants`
 * builds such a record in two steps: first the permission's name and list, then three texts in a
 * fixed order. The table fills in the texts and, where a scenario differs, spreads the record and
 * adds or overrides fields. `PermissionHandlerAppPermissionService` looks a scenario up by key and
 * takes from the record which source to ask, what to show meanwhile and how to deal with a
 * refusal.
 */
import type {
  PhotoLibraryKinds,
  SystemPermission,
} from '../../platform/permissions/app_permission_platform_adapter'
import type { AppPermissionScenario } from './app_permission_service'

/** What tells the user, while the system asks, why the app wants the permission. */
export interface AppPermissionPromptSpec {
  readonly title: string
  readonly message: string
}

/** What the dialog says that leads to the system's settings. */
export interface AppPermissionSettingsSpec {
  readonly title: string
  readonly message: string
}

export interface AppPermissionScenarioConfig {
  readonly prompt: AppPermissionPromptSpec
  /**
   * Goes into a toast after a refusal that may be asked about again. It is not shown when the
   * settings are offered instead, which is why `systemNotification` can leave it empty.
   */
  readonly refusal: string
  /**
   * Used when the permission is blocked, before or after asking, and after a plain refusal if
   * `offersSettingsOnRefusal` is set.
   */
  readonly settings: AppPermissionSettingsSpec
  /**
   * All of them must be given for the scenario to count as granted. Not looked at when
   * `photoLibrary` is set.
   */
  readonly permissions: readonly SystemPermission[]
  /** In place of the permissions. Access to some of the photos will do. */
  readonly photoLibrary?: PhotoLibraryKinds
  /**
   * Without it a provisional status counts as not granted, so the user is asked.
   */
  readonly acceptsProvisional?: boolean
  /** A refusal leads to the settings at once, in place of a toast. */
  readonly offersSettingsOnRefusal?: boolean
  /** Where there is no such device the permission counts as given: what comes next deals with that itself. */
  readonly goesOnWithoutDevice?: boolean
}

/**
 * All three are plain strings, so the compiler doesn't notice two that are swapped; the labels are
 * the only guide to the order.
 */
type Texts = readonly [promptMessage: string, refusal: string, settingsMessage: string]

/**
 * The prefix goes into the prompt's title only. With '相机' and '网页' the prompt reads '网页相机权限申请中',
 * while the settings dialog reads '请开启相机权限', without the prefix.
 */
const wants =
  (name: string, permissions: readonly SystemPermission[], prefix = '') =>
  (...[promptMessage, refusal, settingsMessage]: Texts): AppPermissionScenarioConfig => ({
    prompt: { title: `${prefix}${name}权限申请中`, message: promptMessage },
    refusal,
    settings: { title: `请开启${name}权限`, message: settingsMessage },
    permissions,
  })

const notification = wants('通知', ['notification'])
const microphone = wants('麦克风', ['microphone'])
const camera = wants('相机', ['camera'])
/**
 * One prompt covers the two permissions, and refusing either one refuses the scenario.
 */
const both = wants('相机与麦克风', ['camera', 'microphone'])
/**
 * The permission list stays empty because `photoLibrary` takes its place. `as const` keeps the
 * type at the literal 'images'; widened to string it would no longer fit the config.
 * `dynamicMediaSelect` overrides the value by naming the key again after the spread.
 */
const photos = (...texts: Texts) => ({ ...wants('相册', [])(...texts), photoLibrary: 'images' as const })

/** For each reason what is asked for, and what the user reads. */
export const appPermissionScenarios: Readonly<Record<AppPermissionScenario, AppPermissionScenarioConfig>> = {
  systemNotification: {
    ...notification(
      '用于接收聊天消息和关注对象开播提醒。仅在你主动开启通知开关时申请。',
      '',
      '开启后才可以接收聊天消息、开播提醒等系统通知。',
    ),
    acceptsProvisional: true,
    offersSettingsOnRefusal: true,
  },
  profileVoiceRecord: microphone(
    '用于录制语音介绍，完善个人资料。仅在你主动长按录音时申请，不会用于后台持续录音。',
    '未获得麦克风权限，暂时无法录制语音介绍',
    '开启后才可以录制语音介绍，用于完善个人资料。',
  ),
  profilePhotoSelect: photos(
    '用于选择头像或资料照片，完成资料编辑。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择头像或照片',
    '开启后才可以选择头像和资料照片，完成资料编辑。',
  ),
  dynamicMediaSelect: {
    ...photos(
      '用于选择图片或视频，完成动态发布。仅在你主动选择媒体时申请，不会读取无关内容。',
      '未获得相册权限，暂时无法选择图片或视频',
      '开启后才可以选择图片或视频，完成动态发布。',
    ),
    photoLibrary: 'imagesAndVideos',
  },
  liveRoomCoverSelect: photos(
    '用于选择语音房封面，完成房间资料编辑。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择房间封面',
    '开启后才可以选择语音房封面，完成房间资料编辑。',
  ),
  withdrawIdentityImageSelect: photos(
    '用于选择提现身份凭证照片，完成提现账户审核。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择提现身份凭证',
    '开启后才可以选择提现身份凭证照片，完成提现账户审核。',
  ),
  reportImageSelect: photos(
    '用于选择举报证据图片，帮助平台核实问题。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择举报证据图片',
    '开启后才可以选择举报证据图片，帮助平台核实问题。',
  ),
  feedbackImageSelect: photos(
    '用于选择意见反馈截图，帮助我们定位问题。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择反馈截图',
    '开启后才可以选择意见反馈截图，帮助我们定位问题。',
  ),
  orderRefundEvidenceSelect: photos(
    '用于选择退款凭证图片，帮助客服处理售后申请。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择退款凭证',
    '开启后才可以选择退款凭证图片，帮助客服处理售后申请。',
  ),
  companionSkillScreenshotSelect: photos(
    '用于选择技能等级截图，完成陪玩技能认证材料提交。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择技能等级截图',
    '开启后才可以选择技能等级截图，完成陪玩技能认证材料提交。',
  ),
  chatImageSelect: photos(
    '用于选择图片并发送给聊天对象。仅在你主动选择图片时申请，不会读取无关内容。',
    '未获得相册权限，暂时无法选择聊天图片',
    '开启后才可以选择图片并发送给聊天对象。',
  ),
  chatCameraCapture: camera(
    '用于拍摄照片并发送给聊天对象。仅在你主动拍摄时申请，不会在后台拍摄。',
    '未获得相机权限，暂时无法拍摄聊天图片',
    '开启后才可以拍摄照片并发送给聊天对象。',
  ),
  chatVoiceRecord: microphone(
    '用于录制语音消息并发送给聊天对象。仅在你主动录音时申请，不会用于后台持续录音。',
    '未获得麦克风权限，暂时无法录制语音消息',
    '开启后才可以录制语音消息并发送给聊天对象。',
  ),
  callAudio: microphone(
    '用于发起和接听语音通话，仅在你主动进入通话时使用，不会在后台持续录音。',
    '未获得麦克风权限，暂时无法进行语音通话',
    '开启后才可以进行语音通话。',
  ),
  liveRoomAudio: microphone(
    '用于在语音房内申请上麦和发言，仅在你主动上麦或开麦时使用，不会在后台持续录音。',
    '请开启麦克风权限后再使用',
    '开启后才可以在语音房内上麦发言。',
  ),
  callVideo: both(
    '用于发起和接听视频通话，仅在你主动进入通话时使用，不会在后台持续采集音视频。',
    '未获得相机或麦克风权限，暂时无法进行视频通话',
    '开启后才可以进行视频通话。',
  ),
  webViewCameraCapture: wants('相机', ['camera'], '网页')(
    '用于当前网页进行拍摄或人脸核验，仅在你主动操作网页时申请，不会在后台拍摄。',
    '未获得相机权限，暂时无法使用当前网页的拍摄能力',
    '开启后才可以继续使用当前网页中的拍摄或人脸核验能力。',
  ),
  webViewMicrophoneCapture: wants('麦克风', ['microphone'], '网页')(
    '用于当前网页进行语音采集，仅在你主动操作网页时申请，不会在后台持续录音。',
    '未获得麦克风权限，暂时无法使用当前网页的语音能力',
    '开启后才可以继续使用当前网页中的语音采集能力。',
  ),
  webViewCameraMicrophoneCapture: wants('相机与麦克风', ['camera', 'microphone'], '网页')(
    '用于当前网页进行音视频采集或活体核验，仅在你主动操作网页时申请，不会在后台持续采集。',
    '未获得相机或麦克风权限，暂时无法使用当前网页的音视频能力',
    '开启后才可以继续使用当前网页中的音视频采集或活体核验能力。',
  ),
  realPersonFaceAuthCamera: {
    ...camera(
      '用于完成实人认证刷脸核验，仅在你主动开始认证时申请，不会在后台拍摄。',
      '未获得相机权限，暂时无法完成实名认证',
      '开启后才可以进行金融级实人认证的人脸核验。',
    ),
    goesOnWithoutDevice: true,
  },
}
