/*
 * Lets the user choose which part of a picture to keep. ImageCropLogic supplies the picture and
 * settings, CropEditor does the moving and zooming, and the page joins the two. Once the editor is
 * ready it gives logic.begin a function that reads the area in the frame; the confirm button stays
 * disabled until logic.isReady.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { ImageCropLogic } from '../../../logic/common/image_crop_logic'
import { lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonAppBar } from '../bars/common_app_bar'
import css from './common_image_crop_page.module.css'
import { CropEditor } from './crop_editor'

export const commonImageCropPage = definePage({
  create: (route) => new ImageCropLogic(route),
  view: ({ logic }) => (
    <AppSystemUiRegion style={lightIcons}>
      <CommonImageCropPage logic={logic} />
    </AppSystemUiRegion>
  ),
})

function CommonImageCropPage({ logic }: { logic: ImageCropLogic }) {
  // Until there is a picture the stage stays empty, and a failure takes the editor away, which
  // destroys its cropper. CropEditor builds its cropper anew whenever picture, aspectRatio,
  // onReady or onFailed changes. So logic.begin and logic.fail are passed as they are: an arrow
  // function written here would be new on every render and throw away the user's framing.
  const { picture, settings } = logic
  return (
    <main class={css.page} data-key="common_image_crop_page">
      <CommonAppBar
        appBarKey="common_image_crop_app_bar"
        title={<span data-key="common_image_crop_title">{settings.title}</span>}
        centerTitle
        backButtonBackgroundColor="#ffffff1f"
        backIconColor="#ffffff"
        onBack={logic.cancel}
      />
      <div class={css.stage}>
        {logic.hasFailed ? (
          <p class={css.failure} data-key="common_image_crop_error_state">
            图片加载失败，请重新选择
          </p>
        ) : (
          picture && (
            <CropEditor
              picture={picture.shown}
              aspectRatio={settings.aspectRatio}
              onReady={logic.begin}
              onFailed={logic.fail}
            />
          )
        )}
      </div>
      <div class={css.confirm}>
        <XButton
          variant="primaryGradient"
          text="完成"
          width="100%"
          height={52}
          borderRadius={10}
          dataKey="common_image_crop_confirm_button"
          disabled={!logic.isReady}
          loading={logic.isExporting}
          onPressed={logic.confirm}
        />
      </div>
      {logic.isBlocking && (
        <div
          class={css.blocking}
          data-exporting={logic.isExporting || undefined}
          role="status"
          aria-label="请稍候"
        >
          <Spinner size={36} stroke={3} />
        </div>
      )}
    </main>
  )
}
