/*
 * Runs the face check kit and turns its failures into words for the user. init and getMetaInfo
 * throw an Error with such words when the kit isn't built in, while verify turns a missing kit, a
 * late answer and a KitError into a result. Whatever else goes wrong is thrown on unchanged. The
 * text that the kit answers with is read by resultOfAnswer, its errors by resultOfError.
 */
import { TimeoutError, withTimeLimit } from '../../lib_base/controller/time_limit'
import { logger } from '../../lib_base/log/x_log'
import { outsideKit } from '../../lib_base/routers/outside_kit'
import { type Clock, systemClock } from '../../platform/clock/clock'
import type { AliyunFacePlugin } from '../../platform/face_check/aliyun_face_plugin'
import { KitError, KitMissingError } from '../../platform/kit/kit'
import {
  failedWith,
  type RealPersonFaceVerifyResult,
  resultOfAnswer,
  resultOfError,
} from './face_verify_result'

const VERIFY_LIMIT_MS = 180_000
const notBuiltIn = '实人认证插件未正确集成，请稍后重试'

/** The kit that checks faces, with its answers in words for the user. */
export class AliyunFaceAuthPluginGateway {
  constructor(
    private readonly plugin: AliyunFacePlugin = outsideKit('faceCheck'),
    private readonly clock: Clock = systemClock,
  ) {}

  init = (): Promise<void> => this.plugin.init().catch(explainMissing)

  /** What it says is never logged. */
  async getMetaInfo(): Promise<string> {
    // A KitError becomes an empty text here, so it ends in the same message as a kit that gives
    // nothing or only blanks.
    const metaInfo = await this.plugin.getMetaInfos().catch((error) => {
      if (!(error instanceof KitError)) return explainMissing(error)
      logger.warning(`阿里云实人认证设备信息获取失败: code=${error.code}, message=${error.message}`)
      return ''
    })
    if (!metaInfo?.trim()) throw new Error('阿里云实人认证设备信息获取失败，请稍后重试')
    return metaInfo.trim()
  }

  /** Somebody who isn't recognised, or cancels, is a result and no error. */
  async verify(certifyId: string): Promise<RealPersonFaceVerifyResult> {
    try {
      const running = this.plugin.verify({ certifyId, language: 'zh-CN' })
      // No answer at all counts as an empty one, which resultOfAnswer reports as a failure.
      const answer = (await withTimeLimit(running, VERIFY_LIMIT_MS, this.clock))?.trim() ?? ''
      logger.info(`阿里云实人认证原始返回: certifyId=${certifyId}, response=${answer}`)
      return resultOfAnswer(answer)
    } catch (error) {
      if (error instanceof TimeoutError) return failedWith('实人认证超时，请稍后重试')
      if (error instanceof KitMissingError) return failedWith(notBuiltIn)
      // What isn't the kit's own error is thrown on, so that a mistake in the code doesn't pass
      // for a failed face.
      if (!(error instanceof KitError)) throw error
      const { code, message } = error
      logger.warning(`阿里云实人认证插件异常: certifyId=${certifyId}, code=${code}, message=${message}`)
      return resultOfError(code, message)
    }
  }
}

/**
 * It throws in either case, hence never: a catch that ends in it adds no value to the promise's
 * type.
 */
function explainMissing(error: unknown): never {
  throw error instanceof KitMissingError ? new Error(`阿里云${notBuiltIn}`) : error
}
