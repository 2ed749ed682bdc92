import { VapFiles } from './vap_files'
import type { VapHost } from './vap_host'
import { VapPlayer } from './vap_player'

const files = new VapFiles()
const players = new Map<number, VapPlayer>()
let lastId = 0

const find = (id: number): VapPlayer => {
  const player = players.get(id)
  if (!player) throw new Error(`no VAP player ${id}`)
  return player
}

export const browserVapHost: VapHost = {
  async create({ width, height }) {
    const playerId = ++lastId
    try {
      const player = new VapPlayer(files)
      player.resize(width, height)
      players.set(playerId, player)
      return { playerId, textureId: playerId }
    } catch {
      return { playerId, textureId: undefined }
    }
  },
  async play(params) {
    // Loading goes on by itself and tells its outcome by an event.
    void find(params.playerId).play(params)
  },
  async stop({ playerId }) {
    find(playerId).stop()
  },
  async resize({ playerId, width, height }) {
    find(playerId).resize(width, height)
  },
  async dispose({ playerId }) {
    players.get(playerId)?.dispose()
    players.delete(playerId)
  },
  eventsOf: (playerId) => find(playerId).events,
  show: (textureId, box) => find(textureId).show(box),
  async prefetch(params) {
    await files.load(params)
    return files.isCached(params)
  },
  isCached: (params) => files.isCached(params),
}
