/*
 * Shows the camera's live picture until a photo exists, then lays that photo over it to be kept or
 * taken again. CameraLogic holds all the state: the page only reads camera, photo and hasFailed
 * from it, and hands each tap back to it. The presence of a photo alone picks the footer, either
 * retake and use, or shutter and lens switch.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { SourceImage } from '../../../lib_base/widgets/basic/load_image'
import { CameraLogic } from '../../../logic/common/camera_logic'
import { lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonOverlayCloseButton } from '../buttons/common_overlay_close_button'
import css from './camera_page.module.css'

export const cameraPage = definePage({
  create: (route) => new CameraLogic(route),
  view: ({ logic }) => (
    <AppSystemUiRegion style={lightIcons}>
      <CameraPage logic={logic} />
    </AppSystemUiRegion>
  ),
})

function CameraPage({ logic }: { logic: CameraLogic }) {
  // The live picture is keyed by camera.facing, so turning from one lens to the other mounts a
  // fresh element, and camera.show, being its ref, is called with that element. A ref callback is
  // also called with null when its element goes. The photo's id is its lastModified, which tells a
  // retaken photo from the one before. Without a camera the shutter is disabled, while the lens
  // switch and the close button still work.
  const { camera, photo } = logic
  return (
    <main class={css.page} data-key="common_camera_page">
      {camera && (
        <div key={camera.facing} class={css.picture} data-facing={camera.facing} ref={camera.show} />
      )}
      {photo && (
        <div class={css.picture}>
          <SourceImage
            source={{ kind: 'made', id: String(photo.lastModified), make: async () => photo }}
            fadeInMs={0}
          />
        </div>
      )}
      {logic.hasFailed && <p class={css.failure}>无法打开相机，请稍后重试</p>}
      <header class={css.top}>
        <CommonOverlayCloseButton dataKey="common_camera_close" onTap={logic.leave} />
      </header>
      <footer class={css.bottom}>
        {photo ? (
          <>
            <button type="button" data-key="common_camera_retake" onClick={() => logic.retake()}>
              重拍
            </button>
            <button type="button" class={css.use} data-key="common_camera_use" onClick={() => logic.use()}>
              使用照片
            </button>
          </>
        ) : (
          <>
            <span />
            <button
              type="button"
              class={css.shutter}
              data-key="common_camera_shutter"
              aria-label="拍照"
              disabled={!camera}
              onClick={() => logic.shoot()}
            />
            <button type="button" aria-label="切换镜头" onClick={() => logic.turnRound()}>
              <svg width="30" height="30" viewBox="0 0 30 30" aria-hidden="true">
                <path d="M6 12a10 10 0 0 1 17-3l2 2m0-6v6h-6M24 18a10 10 0 0 1-17 3l-2-2m0 6v-6h6" />
              </svg>
            </button>
          </>
        )}
      </footer>
    </main>
  )
}
