// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { registry } from '../../lib_base/controller/registry'
import { appNavigator } from '../../lib_base/routers/navigator'
import { toasts } from '../../lib_base/testing/toasts'
import { UserManager } from '../../manager/user/user_manager'
import { UserResp } from '../../model/user/user_resp'
import { defineCompanionPage } from './define_companion_page'

/**
 * An empty controller will do, as the tests only care whether one is made.
 */
class SkillLogic extends BaseLogic {}
/**
 * Any truthy arguments are good enough, `{}` included; missing ones give undefined, as a real page
 * does when it can't parse them.
 */
const create = vi.fn((route: { args: unknown }) => (route.args ? new SkillLogic() : undefined))
const page = defineCompanionPage({ create, view: () => <p>工作台</p>, invalidArgs: '技能参数无效' })

/** Opens the page over the home page, as the app would; `covered` puts a dialog over it at once. */
async function open(currentIdentity: string, args?: unknown, covered = false) {
  // Takes away the manager of an earlier call, so that each call starts with its own user.
  registry.delete(UserManager)
  const users = registry.put(UserManager, new UserManager())
  const companionSummary = { applicationStatus: 'APPROVED', canSwitchPanel: true }
  await users.saveUser(UserResp.fromJson({ userId: '7', token: 't', currentIdentity, companionSummary }))
  void appNavigator.replaceAll('/home')
  void appNavigator.push('/companion/skill-management/detail', args)
  const route = appNavigator.top!
  // Must come after the push and before the dialog, since `route` has to be the page and not what
  // covers it. For a player this gives undefined.
  const logic = page.create?.(route)
  const cover = covered ? appNavigator.show({ kind: 'dialog' }).route : undefined
  const root = document.createElement('div')
  await act(() => render(<page.view logic={logic} route={route} />, root))
  logic?.close()
  return { root, uncover: () => act(() => cover?.close()) }
}
const names = () => appNavigator.routes.map(({ name }) => name)

// Clears the recorded calls but keeps what `create` does, so a test counts its own calls alone.
beforeEach(() => vi.clearAllMocks())

test('who acts as a player is sent to their own tab, and nothing is made for them', async () => {
  await open('PLAYER', {})
  // The arguments were valid here, so it is the player's identity that kept `create` from being
  // called.
  expect(create).not.toHaveBeenCalled()
  expect(toasts).toEqual(['请先切换到陪玩师面板'])
  expect(names()).toEqual(['/home'])
  expect(appNavigator.top?.args).toEqual({ initialTab: 4 })
})

test('a companion gets in; without what the page needs it says so and goes, once it is in sight', async () => {
  expect((await open('COMPANION', {})).root.textContent).toBe('工作台')
  const { uncover } = await open('COMPANION', undefined, true)
  // The three routes are home, the page and the dialog. The page holds back its message and stays
  // until the dialog closes.
  expect([toasts, names().length]).toEqual([[], 3])
  await uncover()
  expect([toasts, names()]).toEqual([['技能参数无效'], ['/home']])
})
