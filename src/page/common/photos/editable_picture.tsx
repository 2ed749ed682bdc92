import type { ProfileEditableImage } from '../../../model/auth/profile_editable_image'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import type { HomeImagePlaceholderStyle } from '../images/home_image_placeholder_style'
import { HomeNetworkImage } from '../images/home_network_image'
import { LocalPhoto } from './photo_grid'

interface EditablePictureProps {
  readonly picture: ProfileEditableImage
  readonly placeholderStyle: HomeImagePlaceholderStyle
  readonly label: string
}

/** A picture of a form, whether it is stored or still to be uploaded. It fills its box. */
export const EditablePicture = ({ picture, placeholderStyle, label }: EditablePictureProps) =>
  picture.hasLocalFile ? (
    <LocalPhoto path={picture.localPath} />
  ) : (
    <HomeNetworkImage
      url={picture.remoteUrl}
      width="100%"
      height="100%"
      placeholderStyle={placeholderStyle}
      placeholderLabel={label}
    />
  )

/** A form's picture as an item of the preview, which shows it in full. */
export const previewOf = (
  { hasLocalFile, localPath, remoteUrl }: ProfileEditableImage,
  flight: Pick<CommonPreviewImageItem, 'heroTag' | 'heroBorderRadius'> = {},
): CommonPreviewImageItem =>
  new CommonPreviewImageItem({
    sourceType: hasLocalFile ? 'file' : 'network',
    path: hasLocalFile ? localPath : remoteUrl,
    ...flight,
  })
