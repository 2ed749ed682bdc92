/*
 * Tries out the picker, the camera, the cropper and the preview on one sample page. Each way of
 * getting a picture ends in the same state, `paths`, and replaces what was there instead of adding
 * to it. The preview items and the thumbnails are both derived from that state on each render, in
 * the same order, so a thumbnail's index is also the right one to open the preview at.
 */
import { useState } from 'preact/hooks'
import type { SampleGroup } from '../../../lib_base/comm/sample'
import { useRoute } from '../../../lib_base/routers/route_context'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import type { UploadCropScene } from '../../../service/media/crop/crop_records'
import { UserSelectedImageCropper } from '../../../service/media/crop/user_selected_image_cropper'
import { DefaultAppMediaPickerService } from '../../../service/media/picker/default_app_media_picker_service'
import { CommonPreviewImageItem } from '../../../service/media/preview/common_preview_image_item'
import { openCommonImagePreview } from '../../../service/media/preview/open_common_image_preview'
import { routes } from '../common_routes'
import { CommonPreviewSourceHero } from '../preview/common_preview_source_hero'

/** Pictures of one's own, from the picker to the preview. */
function PickedPictures() {
  const page = useRoute()
  const [paths, setPaths] = useState<readonly string[]>([])
  // Shared by `show` and `crop`, which differ in how many pictures they allow. `page` is the route
  // this component stands on, read by the hook during render.
  const pick = (maxAssets: number) =>
    new DefaultAppMediaPickerService().pickImages({
      page,
      scene: 'profilePhoto',
      confirmLabel: '完成',
      maxAssets,
    })
  // An empty result is stored as well, so it clears the pictures shown, whereas `crop` and
  // `capture` leave them when they get nothing.
  const show = async () => setPaths((await pick(9)).map(({ path }) => path))
  const crop = async (scene: UploadCropScene) => {
    // Where nothing was picked, `picked` is undefined and the cropper is called with '' as the
    // path. The state changes only if the cropper returns a result.
    const [picked] = await pick(1)
    const cropped = await UserSelectedImageCropper.instance.cropSelectedImage(page, picked?.path ?? '', scene)
    if (cropped) setPaths([cropped.sourcePath])
  }
  const capture = async () => {
    const photo = await new DefaultAppMediaPickerService().captureImage({ page, scene: 'chatCamera' })
    if (photo) setPaths([photo.path])
  }
  // The path doubles as the hero tag and as the thumbnail's key, so it has to be unique in the
  // list. The radius of 12 is the same as the thumbnail's.
  const images = paths.map(
    (path) => new CommonPreviewImageItem({ sourceType: 'file', path, heroTag: path, heroBorderRadius: 12 }),
  )
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
      {images.map(({ path, heroTag }, initialIndex) => (
        <CommonPreviewSourceHero key={path} heroTag={heroTag}>
          <button type="button" onClick={() => openCommonImagePreview(images, { initialIndex })}>
            <SourceImage
              source={{ kind: 'file', path }}
              width={96}
              height={96}
              fit="cover"
              borderRadius={12}
            />
          </button>
        </CommonPreviewSourceHero>
      ))}
      <XButton variant="custom" text="选择图片" contentPadding="0 16px" onPressed={show} />
      <XButton variant="custom" text="拍照" contentPadding="0 16px" onPressed={capture} />
      <XButton
        variant="custom"
        text="头像"
        contentPadding="0 16px"
        onPressed={() => crop('onboardingAvatar')}
      />
      <XButton
        variant="custom"
        text="等级截图"
        contentPadding="0 16px"
        onPressed={() => crop('companionSkillLevelScreenshot')}
      />
    </div>
  )
}

export const samples: SampleGroup = {
  title: '图片',
  pages: routes,
  samples: [{ name: '选择、裁剪、预览', view: () => <PickedPictures /> }],
}
