import { Capture } from '../capture/capture'
import { systemClock } from '../clock/clock'
import { PlatformError } from '../platform_error'
import { takeVideoPicture } from '../video/video_picture'

export type CameraFacing = 'environment' | 'user'

/** One of the phone's cameras. It is on until it is closed. */
export class Camera {
  readonly #video = document.createElement('video')

  private constructor(
    readonly facing: CameraFacing,
    private readonly capture: Capture,
  ) {
    this.#video.muted = true
    this.#video.playsInline = true
    this.#video.autoplay = true
  }

  /** Fails when there is no camera, or the user refuses it. */
  static async open(facing: CameraFacing): Promise<Camera> {
    const size = { width: { ideal: 1920 }, height: { ideal: 1440 } }
    const camera = new Camera(facing, new Capture({ video: { facingMode: facing, ...size } }))
    camera.capture.want(true)
    await camera.capture.ready()
    if (camera.capture.track) camera.#video.srcObject = new MediaStream([camera.capture.track])
    return camera
  }

  /** Puts its picture into an element, which sizes it. */
  readonly show = (box: Element | null): void => box?.replaceChildren(this.#video)

  async takePhoto(): Promise<File> {
    if (this.#video.currentTime === 0) await this.#firstPicture()
    const photo = await takeVideoPicture(this.#video, 'image/jpeg', 0.92)
    if (!photo) throw new PlatformError('noPicture')
    return new File([photo], 'camera.jpg', { type: photo.type })
  }

  /** Comes a moment after the camera is on. Until the video goes on from there, Chromium draws it black. */
  #firstPicture(): Promise<unknown> {
    return new Promise((done) => {
      for (const event of ['timeupdate', 'emptied']) this.#video.addEventListener(event, done, { once: true })
      // The system may hold a camera back that is on.
      systemClock.after(5_000, () => done(undefined))
    })
  }

  close(): void {
    this.#video.srcObject = null
    this.capture.want(false)
  }
}
