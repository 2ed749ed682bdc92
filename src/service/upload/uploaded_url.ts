import type { AppUploadService } from './app_upload_service'
import type { UploadScene } from './upload_records'

/** A picture or clip that is being edited: a stored one, or a new file. */
interface EditedMedia {
  readonly remoteUrl: string
  readonly localPath: string
  readonly mimeType: string
}

/** Where it lies once the form is sent: a new file is uploaded first. Failures carry a text for the user. */
export async function uploadedUrlOf(
  { remoteUrl, localPath, mimeType }: EditedMedia,
  scene: UploadScene,
  traceId: string,
  uploads: Pick<AppUploadService, 'uploadLocalFile'>,
): Promise<string> {
  if (localPath === '') return remoteUrl
  const { accessUrl } = await uploads.uploadLocalFile(localPath, scene, { mimeType, traceId })
  return accessUrl.trim()
}
