/*
 * Drives AgoraReceiver with a hand-made client whose subscribe can be held open, and checks whom
 * the loudspeaker plays. The receiver finds users in client.remoteUsers by identity, so the test
 * changes and passes on the same objects.
 */
import type { IAgoraRTCClient, IAgoraRTCRemoteUser } from 'agora-rtc-sdk-ng'
import { expect, test } from 'vitest'
import { settle } from '../../../lib_base/testing/fake_clock'
import { AgoraReceiver } from './agora_receiver'

test('who switches off and on while somebody else is still on their way is heard again', async () => {
  const [ann, bo] = [1, 2].map((uid): IAgoraRTCRemoteUser => ({ uid, hasAudio: true, hasVideo: false }))
  if (!ann || !bo) return expect.unreachable()
  const heard = new Set<number>()
  let isSlow = false
  let arrive = () => {}
  const track = { on: () => {}, getMediaStreamTrack: () => ({}) }
  const client = {
    remoteUsers: [ann],
    subscribe: () => (isSlow ? new Promise((done) => (arrive = () => done(track))) : Promise.resolve(track)),
  }
  const receiver = new AgoraReceiver(client as unknown as IAgoraRTCClient, {
    request: { options: { autoSubscribeAudio: true, autoSubscribeVideo: false } } as never,
    loudspeaker: { play: (uid) => heard.add(uid), stop: (uid) => heard.delete(uid) },
    views: { set: () => {} },
  })
  receiver.follow(ann)
  await settle()
  expect([...heard]).toEqual([1])

  isSlow = true
  client.remoteUsers.push(bo)
  receiver.follow(bo)
  await settle()
  // Both changes come while bo's subscribe holds the turn. The first takes 1 out of heard and
  // drops ann's entry; without that drop ann's later turns would find nothing to do, and heard
  // would end as [2].
  for (const isOn of [false, true]) {
    ann.hasAudio = isOn
    receiver.follow(ann)
  }
  isSlow = false
  arrive()
  await settle()
  expect([...heard].sort()).toEqual([1, 2])
})
