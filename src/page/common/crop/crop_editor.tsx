import 'cropperjs/dist/cropper.css'
import Cropper from 'cropperjs'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { PictureArea } from '../../../platform/image_edit/picture_edit'
import css from './common_image_crop_page.module.css'

interface CropEditorProps {
  readonly picture: Blob
  /** Width over height. */
  readonly aspectRatio: number
  /** Called once the picture is there. The function tells what lies in the frame, in the picture's pixels. */
  readonly onReady: (areaInFrame: () => PictureArea) => void
  readonly onFailed: () => void
}

const insetPx = 20
const maxZoom = 8

/** A picture that fingers move and enlarge under a frame which stays where it is. */
export function CropEditor({ picture, aspectRatio, onReady, onFailed }: CropEditorProps) {
  const image = useRef<HTMLImageElement>(null)
  useLayoutEffect(() => {
    const element = image.current
    if (!element) return
    element.src = URL.createObjectURL(picture)
    let widest = Number.POSITIVE_INFINITY
    const cropper = new Cropper(element, {
      viewMode: 1,
      aspectRatio,
      autoCropArea: 1,
      dragMode: 'move',
      cropBoxMovable: false,
      cropBoxResizable: false,
      toggleDragModeOnDblclick: false,
      background: false,
      center: false,
      // The browser turns photos by itself.
      checkOrientation: false,
      checkCrossOrigin: false,
      error: onFailed,
      ready() {
        placeInFrame(cropper, aspectRatio)
        widest = cropper.getCanvasData().width * maxZoom
        onReady(() => {
          const { x, y, width, height } = cropper.getData()
          return { left: x, top: y, width, height }
        })
      },
      zoom(event) {
        const { ratio, oldRatio } = event.detail
        const isTooLarge = ratio * cropper.getImageData().naturalWidth > widest
        if (isTooLarge && ratio > oldRatio) event.preventDefault()
      },
    })
    return () => {
      cropper.destroy()
      URL.revokeObjectURL(element.src)
    }
  }, [picture, aspectRatio, onReady, onFailed])
  return (
    <div class={css.editor}>
      <img ref={image} alt="待裁剪的图片" />
    </div>
  )
}

/** All of the picture shows, a little inside the stage, and the frame takes as much of it as its shape allows. */
function placeInFrame(cropper: Cropper, aspectRatio: number): void {
  const stage = cropper.getContainerData()
  const { naturalWidth, naturalHeight } = cropper.getImageData()
  const scale = Math.min(
    (stage.width - 2 * insetPx) / naturalWidth,
    (stage.height - 2 * insetPx) / naturalHeight,
  )
  const [width, height] = [naturalWidth * scale, naturalHeight * scale]
  const frameWidth = Math.min(width, height * aspectRatio)
  const frameHeight = frameWidth / aspectRatio
  const centred = (w: number, h: number) => ({
    left: (stage.width - w) / 2,
    top: (stage.height - h) / 2,
    width: w,
    height: h,
  })
  cropper.setCropBoxData(centred(frameWidth, frameHeight))
  cropper.setCanvasData(centred(width, height))
}
