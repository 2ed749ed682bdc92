/** Why a permission is asked for. */
export type AppPermissionScenario =
  | 'systemNotification'
  | 'profileVoiceRecord'
  | 'profilePhotoSelect'
  | 'dynamicMediaSelect'
  | 'liveRoomCoverSelect'
  | 'withdrawIdentityImageSelect'
  | 'reportImageSelect'
  | 'feedbackImageSelect'
  | 'orderRefundEvidenceSelect'
  | 'companionSkillScreenshotSelect'
  | 'chatImageSelect'
  | 'chatCameraCapture'
  | 'chatVoiceRecord'
  | 'callAudio'
  | 'liveRoomAudio'
  | 'callVideo'
  | 'webViewCameraCapture'
  | 'webViewMicrophoneCapture'
  | 'webViewCameraMicrophoneCapture'
  | 'realPersonFaceAuthCamera'

export type AppPermissionRequestResult = 'granted' | 'denied' | 'permanentlyDenied'

/** The one way to ask for the camera, the microphone, photos and notifications. */
export abstract class AppPermissionService {
  /** Never fails: what goes wrong is a refusal. */
  abstract request(scenario: AppPermissionScenario): Promise<AppPermissionRequestResult>
  /** False when the system's settings couldn't be opened. */
  abstract openSettings(): Promise<boolean>
}
