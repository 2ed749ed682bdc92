/*
 * Offers two samples that open the picker directly over whatever page is on top, with no view of
 * their own.
 */
import type { SampleGroup } from '../../lib_base/comm/sample'
import { navigator } from '../../lib_base/routers/navigator'
import { UserSelectedImageCropper } from '../../service/media/crop/user_selected_image_cropper'
import { DefaultAppMediaPickerService } from '../../service/media/picker/default_app_media_picker_service'
import { routes } from './common_routes'

/**
 * A function, so that `navigator.top` is read at each call and not once when the module loads.
 */
const pick = (maxAssets: number) =>
  new DefaultAppMediaPickerService().pickImages({
    page: navigator.top,
    scene: 'profilePhoto',
    confirmLabel: '完成',
    maxAssets,
  })

export const samples: SampleGroup = {
  title: '图片',
  pages: routes,
  samples: [
    { name: '选择图片', open: () => pick(9) },
    {
      name: '选择并裁剪头像',
      async open() {
        // An empty pick leaves `picked` undefined, and the cropper then gets '' as its path.
        const [picked] = await pick(1)
        return UserSelectedImageCropper.instance.cropSelectedImage(
          navigator.top,
          picked?.path ?? '',
          'onboardingAvatar',
        )
      },
    },
  ],
}
