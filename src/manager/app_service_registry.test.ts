import { afterEach, expect, test, vi } from 'vitest'
import { AppPublicConfig } from '../config/app_public_config'
import { registry } from '../lib_base/controller/registry'
import { logger } from '../lib_base/log/x_log'
import { AppServiceRegistry } from './app_service_registry'

class Users {}
class Session {
  close = vi.fn()
}
class Rooms {}

const rtc = (agoraAppId: string) => AppPublicConfig.fromJson({ agoraAppId })

afterEach(() => {
  for (const type of [Users, Session, Rooms]) registry.delete(type)
  vi.restoreAllMocks()
})

test('light services are there at once, late ones in their order, and none twice', async () => {
  const lines: string[] = []
  vi.spyOn(logger, 'info').mockImplementation((line) => void lines.push(line))
  const services = new AppServiceRegistry([
    { name: 'Session', service: async () => ({ type: Session, create: () => new Session() }) },
    { name: 'Users', service: { type: Users, create: () => new Users() } },
    {
      name: 'Rooms',
      service: async () => ({ type: Rooms, create: () => registry.find(Session) && new Rooms() }),
      wanted: (config) => config?.hasAgoraConfig === true,
    },
  ])
  const first = services.bringInLine(() => undefined)
  expect(registry.isRegistered(Users)).toBe(true)
  await Promise.all([first, services.bringInLine(() => undefined)])
  const session = registry.find(Session)
  expect(registry.isRegistered(Rooms)).toBe(false)
  await services.bringInLine(() => rtc('a'))
  expect(registry.isRegistered(Rooms)).toBe(true)
  await services.bringInLine(() => rtc(' '))
  expect(registry.isRegistered(Rooms)).toBe(false)
  expect(registry.find(Session)).toBe(session)
  expect(lines).toEqual([
    '服务注册中心注册基础服务: Users',
    '服务注册中心注册基础服务: Session',
    '服务注册中心注册语音厅服务: Rooms',
    '服务注册中心移除语音厅服务: Rooms',
  ])
})

test('a service that failed to load is tried again', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('offline'))
  load.mockResolvedValue({ type: Session, create: () => new Session() })
  const services = new AppServiceRegistry([{ name: 'Session', service: load }])
  await expect(services.bringInLine(() => undefined)).rejects.toThrow('offline')
  await services.bringInLine(() => undefined)
  expect(registry.isRegistered(Session)).toBe(true)
})
