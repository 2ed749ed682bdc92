/*
 * Checks that five updates draw user 7 only three times: at first, on starting and on stopping.
 * Ids are trimmed, and a blank one never speaks, even when the set contains it.
 */
import { effect } from '@preact/signals'
import { expect, test } from 'vitest'
import { LiveRoomRtcSpeakingController } from './live_room_rtc_speaking_controller'

test('a seat is drawn again only when its own user starts or stops speaking', () => {
  const speaking = new LiveRoomRtcSpeakingController()
  const drawn: boolean[] = []
  const stop = effect(() => void drawn.push(speaking.isSpeaking(' 7 ')))
  for (const ids of [['8'], ['8', '7'], ['7'], [], ['9', '']]) speaking.update(new Set(ids))
  stop()
  expect([drawn, speaking.isSpeaking('9'), speaking.isSpeaking(' ')]).toEqual([
    [false, true, false],
    true,
    false,
  ])
})
