/*
 * Records, plays and measures clips by driving a recorder, a player and a file store, each
 * replaceable through the constructor. Two fields settle races between calls that overlap:
 * `#playbacks` tells a clip that was loading whether it is still wanted, and `#recordingPath`
 * tells a starting recording whether it was cancelled meanwhile. Once `dispose` has set
 * `#release`, starting or stopping a recording and playing are refused with an error, while a
 * probe just gives undefined.
 */
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { Attempts } from '../../../lib_base/util/attempts'
import { voiceMimeType } from '../../../model/auth/profile_voice_draft'
import type { AudioPlayer } from '../../../platform/audio/audio_player'
import type { AudioFormat, AudioRecorder } from '../../../platform/audio/audio_recorder'
import { BrowserAudioPlayer } from '../../../platform/audio/browser_audio_player'
import { BrowserAudioRecorder } from '../../../platform/audio/browser_audio_recorder'
import { nextMicros } from '../../../platform/clock/clock'
import { fileStore } from '../../../platform/files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../../../platform/files/file_store'
import type { ProfileVoiceMediaService, ProfileVoiceRecordResult } from './profile_voice_media_service'

const format: AudioFormat = { bitRate: 128_000, sampleRate: 44_100, channels: 2 }

interface Collaborators {
  readonly recorder?: AudioRecorder
  readonly player?: AudioPlayer
  /** Measures one clip, apart from what plays meanwhile. */
  readonly newMeter?: () => AudioPlayer
  readonly files?: FileStore
}

export class DefaultProfileVoiceMediaService implements ProfileVoiceMediaService {
  readonly #recorder: AudioRecorder
  readonly #player: AudioPlayer
  readonly #newMeter: () => AudioPlayer
  readonly #files: FileStore
  readonly #playbacks = new Attempts()
  /**
   * Set before the recorder starts and cleared by a stop or a cancel. The release cancels a
   * recording only when this is set.
   */
  #recordingPath: string | undefined
  /**
   * Kept for good, so that later calls of `dispose` share one release and its failure.
   */
  #release: Promise<void> | undefined
  /**
   * True only after the last step of the release. `cancelRecording` has to work until then,
   * because the release itself calls it.
   */
  #isReleased = false

  constructor({
    recorder = new BrowserAudioRecorder(),
    player = new BrowserAudioPlayer(),
    newMeter = () => new BrowserAudioPlayer(),
    files = fileStore,
  }: Collaborators = {}) {
    this.#recorder = recorder
    this.#player = player
    this.#newMeter = newMeter
    this.#files = files
  }

  async startRecording(): Promise<void> {
    this.#refuseOnceReleasing('开始录音')
    const path = `${temporaryDirectory}/profile_voice_${nextMicros()}.m4a`
    // Comes before the first await, so that a cancel during `stopPlayback` can clear it. A second
    // start replaces it, and then the first one gives up as well.
    this.#recordingPath = path
    await this.stopPlayback()
    // Cancelled before it began.
    if (this.#recordingPath !== path) return
    logger.info(`资料语音开始录制: path=${path}`)
    await this.#recorder.start(path, format)
  }

  async stopRecording(): Promise<ProfileVoiceRecordResult> {
    this.#refuseOnceReleasing('结束录音')
    // Cleared before the recorder is asked to stop: a release that comes in meanwhile then doesn't
    // delete the file that is being handed over.
    this.#recordingPath = undefined
    const path = (await this.#recorder.stop())?.trim() ?? ''
    if (path === '') {
      logger.warning('资料语音停止录制失败: 输出路径为空')
      throw new Error('录音失败，请重试')
    }
    // A clip that can't be measured is still a good recording, so undefined becomes 0 instead of
    // an error.
    const durationMs = (await this.probeDuration(path)) ?? 0
    logger.info(`资料语音停止录制成功: path=${path} durationMs=${durationMs}`)
    return { path, durationMs, mimeType: voiceMimeType(path) }
  }

  async cancelRecording(): Promise<void> {
    if (this.#isReleased) return
    const started = this.#recordingPath
    this.#recordingPath = undefined
    // The recorder's own path comes first. When it gives none, the path set by `startRecording` is
    // used, and if nothing can be deleted there, that is only logged.
    const path = ((await this.#recorder.stop()) ?? started)?.trim() ?? ''
    if (path === '') return
    try {
      await this.#files.delete(path)
      logger.info(`资料语音取消录制完成: path=${path}`)
    } catch (error) {
      logger.warning(`资料语音取消录制删除临时文件失败: path=${path} ${errorDetails(error)}`)
    }
  }

  async play(source: string): Promise<void> {
    this.#refuseOnceReleasing('播放语音')
    const trimmed = source.trim()
    if (trimmed === '') {
      logger.warning('资料语音播放已拦截: source 为空')
      throw new Error('语音文件不存在')
    }
    // Begins before the first await, so that an older clip still loading loses its turn at once.
    // `stopPlayback` would cancel this new attempt too, hence the bare `#stopPlayer`.
    const playback = this.#playbacks.begin()
    await this.#stopPlayer()
    if (playback.isCurrent) await load(this.#player, trimmed)
    // Asked again, because another clip or a stop may have come in during the load.
    if (!playback.isCurrent) return
    logger.info(`资料语音开始播放: source=${trimmed}`)
    await this.#player.play()
  }

  async stopPlayback(): Promise<void> {
    if (this.#isReleased) return
    // Cancelling comes first; otherwise a clip still loading could start after the player was
    // stopped.
    this.#playbacks.cancel()
    await this.#stopPlayer()
  }

  /**
   * A failure is only logged, so that it holds up neither the next clip nor a recording.
   */
  async #stopPlayer(): Promise<void> {
    try {
      await this.#player.stop()
    } catch (error) {
      logger.warning(`资料语音停止播放失败: ${errorDetails(error)}`)
    }
  }

  async probeDuration(source: string): Promise<number | undefined> {
    if (this.#release) {
      logger.info('资料语音探测时长已跳过: 服务正在释放或已释放')
      return undefined
    }
    const trimmed = source.trim()
    if (trimmed === '') return undefined
    const meter = this.#newMeter()
    try {
      // This ends what plays now. A clip started later goes on, since the meter is a player of its
      // own.
      await this.stopPlayback()
      await load(meter, trimmed)
      const durationMs = await meter.duration()
      logger.info(`资料语音探测时长成功: source=${trimmed} durationMs=${durationMs ?? -1}`)
      return durationMs
    } catch (error) {
      logger.warning(`资料语音探测时长失败: source=${trimmed} ${errorDetails(error)}`)
      return undefined
    } finally {
      // Not awaited: the caller gets the length without waiting for the clean-up.
      void meter.dispose()
    }
  }

  dispose(): Promise<void> {
    this.#release ??= this.#releaseAll()
    return this.#release
  }

  #refuseOnceReleasing(operation: string): void {
    if (!this.#release) return
    logger.warning(`资料语音${operation}已拦截: 服务正在释放或已释放`)
    throw new Error('语音能力已释放，请重新进入后重试')
  }

  /** Every step runs, whatever happened before; the first failure is passed on at the end. */
  async #releaseAll(): Promise<void> {
    logger.info('资料语音媒体服务释放')
    const failures: unknown[] = []
    const step = async (failure: string, run: () => Promise<void>) => {
      try {
        await run()
      } catch (error) {
        logger.warning(`资料语音媒体服务${failure} ${errorDetails(error)}`)
        failures.push(error)
      }
    }
    // The recording goes first, while the recorder can still be stopped; its disposal is the last
    // step.
    const path = this.#recordingPath
    if (path !== undefined) await step(`释放前取消录制失败: path=${path}`, () => this.cancelRecording())
    await step('释放播放器失败:', () => this.#player.dispose())
    await step('释放录音器失败:', () => this.#recorder.dispose())
    this.#isReleased = true
    if (failures.length > 0) throw failures[0]
  }
}

/**
 * Callers trim the source first: with a leading space, a remote address wouldn't match and would
 * be opened as a file.
 */
const load = (player: AudioPlayer, source: string): Promise<void> =>
  /^https?:\/\//.test(source) ? player.loadUrl(source) : player.loadFile(source)
