import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { Blacklist } from '../im/blacklist'
import { RtcTokens } from '../rtc/rtc_tokens'

const backEnd = useBackEnd()

test('the two people of a call get into its channel, and nobody else does', async () => {
  const { sandbox } = backEnd
  const [anna = '', ben = '', carla = ''] = sandbox
    .service(Accounts)
    .all()
    .map(({ userId }) => userId)
  const ask = (as: string, targetUserId: string, channelId?: string) =>
    backEnd.call('POST', '/api/v1/rtc/agora/call-token', {
      as,
      body: { targetUserId, callType: 'VIDEO', channelId },
    })
  const { data: caller } = await ask(anna, ben)
  const { data: callee } = await ask(ben, anna, caller.agoraChannelId)
  expect(callee).toMatchObject({
    agoraAppId: 'sandbox-rtc',
    agoraChannelId: caller.agoraChannelId,
    agoraUid: caller.peerAgoraUid,
    peerAgoraUid: caller.agoraUid,
  })
  for (const { agoraRtcToken, agoraUid } of [caller, callee])
    expect(sandbox.service(RtcTokens).check(agoraRtcToken)).toMatchObject({
      channelId: caller.agoraChannelId,
      uid: agoraUid,
      mayPublish: true,
    })
  expect((await ask(anna, ben)).data.agoraChannelId).not.toBe(caller.agoraChannelId)

  const refusals = [
    ask(carla, anna, caller.agoraChannelId),
    ask(carla, ben, 'a-voice-room'),
    ask(anna, anna),
    ask(anna, 'nobody'),
  ]
  expect((await Promise.all(refusals)).map(({ code }) => code)).toEqual([403, 403, 400, 404])
  sandbox.service(Blacklist).set(ben, anna, true)
  const blocked = [await ask(anna, ben), await ask(ben, anna)]
  expect(blocked.map(({ msg }) => msg)).toEqual(['对方暂时无法接听你的通话', '你已拉黑对方，解除后才能通话'])
})
