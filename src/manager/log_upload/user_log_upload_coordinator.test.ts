import { beforeEach, expect, test } from 'vitest'
import { FakeClock, settle } from '../../lib_base/testing/fake_clock'
import { EventStream } from '../../lib_base/util/event_stream'
import { UserResp } from '../../model/user/user_resp'
import type { AppLifeCycleState } from '../../platform/host/app_life_cycle'
import { type ImMessage, newMessage } from '../../platform/im/im_message'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import { UserManager } from '../user/user_manager'
import type { LogUploadCheck } from './log_upload_queue'
import { UserLogUploadCoordinator } from './user_log_upload_coordinator'

let clock: FakeClock
let users: UserManager
let coordinator: UserLogUploadCoordinator
let lifeCycle: EventStream<AppLifeCycleState>
let connection: EventStream<ImConnectionStatus | undefined>
/** The checks that ran, as "source" or "source taskId". */
let checks: string[]
/** While set, a check stays open until it is called. */
let finish: (() => void) | undefined
let holdsOpen: boolean

const user = (userId: string) => UserResp.fromJson({ userId, token: 'token' })

async function run({ source, taskId }: LogUploadCheck): Promise<void> {
  checks.push(`${source} ${taskId}`.trim())
  if (!holdsOpen) return
  await new Promise<void>((done) => {
    finish = done
  })
}

const command = (fields: object, messageIdentifier = 'KQ:LogUploadCommand') =>
  ({
    ...newMessage({ conversationType: 'system', targetId: 'VT_SYS_001' }),
    messageType: 'nativeCustom',
    messageIdentifier,
    fields,
  }) as ImMessage
const request = (taskId: string) => command({ action: 'request_upload', taskId })

beforeEach(() => {
  clock = new FakeClock()
  users = new UserManager()
  users.user = user('1')
  lifeCycle = new EventStream()
  connection = new EventStream()
  checks = []
  holdsOpen = false
  coordinator = new UserLogUploadCoordinator({
    clock,
    users,
    im: { connectionStatus: 'connected', connectionStatusStream: connection },
    lifeCycle: { state: 'resumed', onChange: (listener) => lifeCycle.listen(listener) },
    runner: { run },
  })
  coordinator.open()
})

test('each occasion looks once in 30 seconds, and holds no other back', async () => {
  for (const state of ['hidden', 'resumed', 'resumed'] as const) lifeCycle.emit(state)
  for (const status of ['connected', 'suspend', 'connected'] as const) connection.emit(status)
  await settle()
  expect(checks).toEqual(['app_resumed', 'im_connected'])
  await clock.pass(30_000)
  lifeCycle.emit('resumed')
  expect(checks).toHaveLength(3)
})

test('whoever signs in is looked after at once', async () => {
  users.user = user('2')
  await settle()
  users.user = UserResp.anonymous
  lifeCycle.emit('resumed')
  users.user = user('2')
  await settle()
  users.user = users.user.copyWith({ nickname: '晚晚' })
  expect(checks).toEqual(['login_user_switched', 'login_success'])
})

test('a command runs its task, and is nobody else’s business', async () => {
  expect(
    [request('7'), request(' '), command({ action: 'OTHER', taskId: '8' })].map(
      coordinator.interceptIncomingMessage,
    ),
  ).toEqual([true, true, true])
  expect(coordinator.interceptIncomingMessage(command({ taskId: '9' }, 'KQ:Gift'))).toBe(false)
  users.user = UserResp.anonymous
  expect(coordinator.interceptIncomingMessage(request('10'))).toBe(true)
  await settle()
  expect(checks).toEqual(['im_command 7'])
})

test('what comes during a check waits, a named task first', async () => {
  holdsOpen = true
  lifeCycle.emit('resumed')
  connection.emit('suspend')
  connection.emit('connected')
  coordinator.interceptIncomingMessage(request('7'))
  connection.emit('suspend')
  connection.emit('connected')
  finish?.()
  await settle()
  expect(checks).toEqual(['app_resumed', 'im_command 7'])
  finish?.()
  await settle()
  expect(checks).toHaveLength(2)
})

test('what waited for one user isn’t done for the next', async () => {
  holdsOpen = true
  lifeCycle.emit('resumed')
  coordinator.interceptIncomingMessage(request('7'))
  users.user = UserResp.anonymous
  finish?.()
  await settle()
  expect(checks).toEqual(['app_resumed'])
})
