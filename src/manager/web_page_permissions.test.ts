/*
 * Runs the permission handler against a stub service held in the shared registry and counts the
 * calls of `grant` and `deny`, so every expected pair reads [grants, denials]. The service is
 * taken out after each test, so no answer leaks into the next one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { registry } from '../lib_base/controller/registry'
import {
  type AppPermissionRequestResult,
  AppPermissionService,
} from '../service/permission/app_permission_service'
import { handleWebViewPermissionRequest } from './web_page_permissions'

/**
 * Gives the same answer to every request, or throws it when it is an `Error`. `asked` records the
 * scenarios, which shows whether a refusal came before or after the service was reached.
 */
class Permissions extends AppPermissionService {
  readonly asked: string[] = []
  constructor(private readonly answer: AppPermissionRequestResult | Error) {
    super()
  }
  async request(scenario: string): Promise<AppPermissionRequestResult> {
    this.asked.push(scenario)
    if (this.answer instanceof Error) throw this.answer
    return this.answer
  }
  openSettings = async () => false
}

afterEach(() => registry.delete(AppPermissionService))

async function ask(origin: string, openedUrl = '') {
  const request = { origin, openedUrl, grant: vi.fn(async () => {}), deny: vi.fn(async () => {}) }
  await handleWebViewPermissionRequest(request, 'cameraAndMicrophone')
  return [request.grant.mock.calls.length, request.deny.mock.calls.length]
}

test('only known pages may ask the user', async () => {
  expect(await ask('http://localhost:8081')).toEqual([0, 1])
  const permissions = new Permissions('granted')
  registry.put(AppPermissionService, permissions)
  expect(await ask('http://localhost:8081')).toEqual([1, 0])
  expect(await ask('https://chat.cn', 'https://chat.cn/room?x=1')).toEqual([1, 0])
  for (const [origin, opened] of [
    ['https://ad.cn', 'https://chat.cn'],
    ['http://chat.cn', 'https://chat.cn'],
    ['https://ad.cn', ''],
  ] as const) {
    // Refused in turn for a host other than the opened one, for plain http on the right host, and
    // for having no opened page to match.
    expect(await ask(origin, opened)).toEqual([0, 1])
  }
  // Two entries for the two grants: the three refused pages never reached the service.
  expect(permissions.asked).toEqual(['webViewCameraMicrophoneCapture', 'webViewCameraMicrophoneCapture'])
})

test.each(['denied', 'permanentlyDenied', new Error('lost')] as const)(
  'the page gets nothing when the answer is %s',
  async (answer) => {
    registry.put(AppPermissionService, new Permissions(answer))
    expect(await ask('http://localhost')).toEqual([0, 1])
  },
)
