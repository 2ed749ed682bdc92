import { openSheet } from '../../../lib_base/routers/open_page'
import type { Route } from '../../../lib_base/routers/route'
import type { ProfileVoiceDraft } from '../../../model/auth/profile_voice_draft'
import type { ProfileVoiceMediaService } from './profile_voice_media_service'

export interface ProfileVoiceSheetArgs {
  /** The clip so far. Its file stays the caller's, also when the user deletes it here. */
  readonly draft?: ProfileVoiceDraft
  /** Stays the caller's, who disposes it. */
  readonly media: ProfileVoiceMediaService
}

export interface ProfileVoiceSheetResult {
  /** False when the user has cancelled. */
  readonly confirmed: boolean
  /** Undefined when the clip was deleted. The file of a new recording is the caller's from now on. */
  readonly draft?: ProfileVoiceDraft
}

declare module '../../../lib_base/routers/open_page' {
  interface NamedSheets {
    '/common/profile-voice': (args: ProfileVoiceSheetArgs) => ProfileVoiceSheetResult
  }
}

/**
 * Lets the user record, hear and delete a voice clip of 7 to 15 seconds. Undefined when the sheet is dismissed. A page
 * that keeps the clip takes `VoiceIntroduction`, which looks after the files too.
 */
export const showProfileEditVoiceSheet = (
  page: Route,
  args: ProfileVoiceSheetArgs,
): Promise<ProfileVoiceSheetResult | undefined> => openSheet('/common/profile-voice', args, { page })
