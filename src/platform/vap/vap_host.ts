import type { EventStream } from '../../lib_base/util/event_stream'

export interface VapCacheParams {
  readonly url: string
  /** The file is kept under this name, whatever its address. */
  readonly cacheKey: string
  /** 0 when unknown, like the duration. */
  readonly expectedBytes: number
  readonly durationMillis: number
}

export interface VapPlayParams extends VapCacheParams {
  /** Names one playback: the same key again changes the playback's settings, another one starts anew. */
  readonly playbackKey: string
  /** In pixels. */
  readonly width: number
  readonly height: number
  readonly muted: boolean
  readonly loop: boolean
}

export type VapEvent =
  | { readonly type: 'ready' | 'firstFrame' | 'completed' }
  | { readonly type: 'error'; readonly message?: string }

interface PlayerRef {
  readonly playerId: number
}

/** What plays videos with transparency. Each player draws into a texture of its own. */
export interface VapHost {
  /** No texture when the device can't draw one. */
  create(params: VapPlayParams): Promise<PlayerRef & { readonly textureId: number | undefined }>
  play(params: VapPlayParams & PlayerRef): Promise<void>
  stop(params: PlayerRef): Promise<void>
  resize(params: PlayerRef & { readonly width: number; readonly height: number }): Promise<void>
  dispose(params: PlayerRef): Promise<void>
  eventsOf(playerId: number): EventStream<VapEvent>
  /** Puts a texture into an element, which sizes it. The result takes it out. */
  show(textureId: number, box: Element): () => void

  /** True when the file is on the device afterwards. */
  prefetch(params: VapCacheParams): Promise<boolean>
  isCached(params: VapCacheParams): Promise<boolean>
}

/** The host that serves this app, loaded when the first effect needs it. */
export const loadVapHost = async (): Promise<VapHost> => (await import('./browser_vap_host')).browserVapHost
