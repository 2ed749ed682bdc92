/*
 * Shows a route's images full screen, with a close button and an indicator above them. The logic
 * holds the list and the current index, while one GalleryView moves the elements directly, so a
 * drag needs no render for each step. Pointer events go from the gallery's element to that view,
 * which reports a new index or a close to the logic. When the route starts leaving, the same view
 * sends the picture out.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { ImagePreviewLogic } from '../../../logic/common/image_preview_logic'
import { lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonOverlayCloseButton } from '../buttons/common_overlay_close_button'
import css from './common_image_preview_page.module.css'
import { GalleryView } from './gallery_view'
import { PreviewPicture } from './preview_picture'

export const commonImagePreviewPage = definePage({
  create: (route) => new ImagePreviewLogic(route),
  view: (props) => (
    <AppSystemUiRegion style={lightIcons}>
      <CommonImagePreviewPage {...props} />
    </AppSystemUiRegion>
  ),
})

interface PreviewProps {
  readonly logic: ImagePreviewLogic
  readonly route: Route
}

function CommonImagePreviewPage({ logic, route }: PreviewProps) {
  const page = useRef<HTMLElement>(null)
  // Made once, by the initializer, so that gesture state and known sizes outlast renders. The
  // callback looks up the page at each call because the ref is still empty during the first
  // render.
  const [gallery] = useState(
    () => new GalleryView(logic, (share) => page.current?.style.setProperty('--pulled', String(share))),
  )
  const isLeaving = route.phase === 'leaving'
  return (
    <main
      ref={page}
      class={css.page}
      data-leaving={isLeaving || undefined}
      data-key="common_image_preview_page"
    >
      <div class={css.background} />
      {logic.images.length === 0 ? (
        <p class={css.empty}>暂无可预览图片</p>
      ) : (
        <Gallery logic={logic} gallery={gallery} isLeaving={isLeaving} />
      )}
      <header class={css.top}>
        <CommonOverlayCloseButton dataKey="common_image_preview_close_button" onTap={logic.leave} />
        <span class={css.indicator} data-key="common_image_preview_indicator">
          {logic.indicator}
        </span>
      </header>
    </main>
  )
}

interface GalleryProps {
  readonly logic: ImagePreviewLogic
  readonly gallery: GalleryView
  readonly isLeaving: boolean
}

function Gallery({ logic, gallery, isLeaving }: GalleryProps) {
  const page = useRef<HTMLDivElement>(null)
  const row = useRef<HTMLDivElement>(null)
  // Has to stay above the next effect: effects run in order, and comeIn measures the page that
  // attach stores. The function attach returns ends the size observer and the motion on unmount.
  useLayoutEffect(
    () => (page.current && row.current ? gallery.attach(page.current, row.current) : undefined),
    [],
  )
  // Runs on mount and again when leaving begins or is taken back, not on page turns.
  useLayoutEffect(() => (isLeaving ? gallery.goOut() : gallery.comeIn()), [isLeaving])
  // With image 3 current, 0 draws just that one, and 1 draws 2 to 4.
  const reach = gallery.showsNeighbours ? 1 : 0
  return (
    <div
      ref={page}
      class={css.gallery}
      data-key="common_image_preview_page_view"
      onPointerDown={gallery.follow}
      onPointerMove={gallery.follow}
      onPointerUp={gallery.follow}
      onPointerCancel={gallery.follow}
    >
      <div ref={row} class={css.row}>
        {logic.images.map(
          (item, index) =>
            Math.abs(index - logic.currentIndex) <= reach && (
              <div
                key={index}
                ref={(element) => gallery.hold(index, element)}
                class={css.picture}
                style={{ '--index': index }}
              >
                <PreviewPicture
                  item={item}
                  placeholder={index === logic.initialIndex ? gallery.thumbnail?.currentSrc : undefined}
                  onSize={(size) => gallery.learnSize(index, size)}
                />
              </div>
            ),
        )}
      </div>
    </div>
  )
}
