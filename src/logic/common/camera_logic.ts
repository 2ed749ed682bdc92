import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { Attempts } from '../../lib_base/util/attempts'
import { Turns } from '../../lib_base/util/turns'
import { Camera, type CameraFacing } from '../../platform/camera/camera'

/** Takes one photo, which the user looks at before it is used. */
export class CameraLogic extends BaseLogic {
  @reactive accessor camera: Camera | undefined
  @reactive accessor photo: File | undefined
  @reactive accessor hasFailed = false
  /** The one that the user wants. It may still be on its way, or not open. */
  #facing: CameraFacing = 'environment'
  readonly #route: Route
  readonly #openings = new Attempts(this)
  /** A phone opens one camera at a time. */
  readonly #turns = new Turns()
  readonly #shooting = new UserAction(this, { fallback: '拍摄失败，请重试', afterClose: 'keepQuiet' })

  constructor(route: Route) {
    super({ viewState: 'idle' })
    this.#route = route
  }

  protected override onInit(): void {
    void this.#open()
  }

  async #open(): Promise<void> {
    const facing = this.#facing
    const opening = this.#openings.begin()
    this.disown(this.camera)
    this.camera = undefined
    this.hasFailed = false
    await this.#turns.run(async () => {
      if (!opening.isCurrent) return
      try {
        const camera = await Camera.open(facing)
        if (opening.isCurrent) this.camera = this.own(camera)
        else camera.close()
      } catch (error) {
        logger.warning(`相机打开失败: facing=${facing}, error=${error}`)
        if (opening.isCurrent) this.hasFailed = true
      }
    })
  }

  readonly turnRound = (): void => {
    this.#facing = this.#facing === 'user' ? 'environment' : 'user'
    void this.#open()
  }

  readonly shoot = (): Promise<void> =>
    this.#shooting.run(async () => {
      this.photo = await this.camera?.takePhoto()
    })

  readonly retake = (): void => {
    this.photo = undefined
  }

  readonly use = (): void => this.#route.close(this.photo)
  readonly leave = (): void => this.#route.close()
}
