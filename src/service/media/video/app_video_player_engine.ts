/*
 * Creates playback sessions on top of the platform's video player. A session gets a factory
 * instead of a finished player, so that it can make a new player for each attempt to load. The
 * factory can be replaced through the constructor, which is how tests put in players of their own.
 */
import { AppConfigManager } from '../../../config/app_config_manager'
import type { AppOrdinaryMp4RenderMode } from '../../../config/app_public_config'
import {
  type AppVideoPlayerPlatformController,
  type AppVideoPlayerSettings,
  type AppVideoPlayerSource,
  BrowserVideoPlayer,
} from '../../../platform/video/video_player'
import { AppVideoPlayerSession } from './app_video_player_session'

export interface AppVideoPlayerEngine {
  createSession(source: AppVideoPlayerSource, settings?: AppVideoPlayerSettings): AppVideoPlayerSession
}

/** How the back end wants ordinary videos drawn. */
export class AppVideoPlayerRenderPolicy {
  resolveViewType(): AppOrdinaryMp4RenderMode {
    // Reads the cached configuration only and never waits for one; until it is there, or when it
    // names no mode, the answer is 'textureView'.
    const config = AppConfigManager.instance.cachedConfig?.mediaPlaybackConfig
    return config?.androidOrdinaryMp4RenderMode ?? 'textureView'
  }
}

type ControllerFactory = (
  source: AppVideoPlayerSource,
  settings: AppVideoPlayerSettings,
) => AppVideoPlayerPlatformController

export class VideoPlayerAppVideoPlayerEngine implements AppVideoPlayerEngine {
  readonly #create: ControllerFactory

  constructor(create: ControllerFactory = (source, settings) => new BrowserVideoPlayer(source, settings)) {
    this.#create = create
  }

  createSession(source: AppVideoPlayerSource, settings: AppVideoPlayerSettings = {}): AppVideoPlayerSession {
    // The session and its players share this trimmed copy; the caller's source stays as it was.
    const trimmed = { ...source, path: source.path.trim() }
    return new AppVideoPlayerSession(trimmed, () => this.#create(trimmed, settings))
  }
}

/** The app's one engine. */
export const appVideoPlayerEngine: AppVideoPlayerEngine = new VideoPlayerAppVideoPlayerEngine()
