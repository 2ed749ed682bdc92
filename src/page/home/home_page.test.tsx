// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { ApiClient } from '../../lib_base/net/api_client'
import { AppNavigator } from '../../lib_base/routers/navigator'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { HomeLogic } from '../../logic/home/home_logic'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import { UserResp } from '../../model/user/user_resp'
import { HomeApiService } from '../../service/home/home_api_service'
import { homePage } from './home_page'

/**
 * Stands in for the session manager with the one field HomePage reads. It is reactive so that
 * setting it redraws the page.
 */
class FakeSession {
  @reactive accessor chatUnreadCount = 0
}

/**
 * One session serves all tests, so a count set by one test is still there for the next.
 */
const im = new FakeSession()
let users: UserManager
let home: HomeLogic
let root: HTMLElement

/**
 * Looks below the current root, which is never attached to the document, so a search from document
 * would find nothing.
 */
const find = (key: string) => root.querySelector<HTMLElement>(`[data-key="${key}"]`)

/**
 * A real navigator supplies the route, whose args the page reads. The view is drawn directly and
 * not through homePage.create, so the test holds the same HomeLogic as the page. Waiting for act
 * lets the layout effect that applies initialTab run before the test goes on.
 */
async function open(args?: unknown): Promise<void> {
  const navigator = new AppNavigator()
  void navigator.push('/home', args)
  const View = homePage.view
  await act(() => render(<View logic={home} route={navigator.top!} />, root))
}

// HomePage looks up the session manager while drawing, so it has to be registered before the first
// test opens the page.
beforeAll(() => {
  registry.put(ImSessionManager, im as unknown as ImSessionManager)
  registry.put(MediaSessionCoordinator, new MediaSessionCoordinator())
})
// A new logic and root for each test keep a chosen or already built tab from carrying over.
beforeEach(() => {
  users = new UserManager()
  const homeApi = new HomeApiService(new ApiClient(new FakeHttp()))
  home = new HomeLogic({ users, homeApi, openLink: async () => true })
  root = document.createElement('div')
})

// Text is accepted if it reads as a whole number, even with spaces around it, but not as 4.0. The
// five tabs have the indexes 0 to 4, so 5 and -1 are ignored. A bare '4' is no map and holds no
// initialTab. In each refused case the logic stays on its first tab, 0.
test.each([
  [{ initialTab: 4 }, 4],
  [{ initialTab: ' 4 ' }, 4],
  [{ initialTab: '4.0' }, 0],
  [{ initialTab: 'mine' }, 0],
  [{ initialTab: 5 }, 0],
  [{ initialTab: -1 }, 0],
  ['4', 0],
  [undefined, 0],
])('opened with %j it shows tab %i', async (args, tab) => {
  await open(args)
  expect(home.tabIndex).toBe(tab)
})

test('a tab is built at its first visit and stays', async () => {
  await open()
  // The second section belongs to the order tab. If the page itself were missing this would be
  // undefined, not null, and the check for an empty tab would fail as it should.
  const orders = () => find('home_page')?.children[1]?.firstElementChild
  expect(orders()).toBeNull()
  await act(() => find('bottom_tab_约单')?.click())
  const built = orders()
  expect([home.tabIndex, built]).toEqual([1, expect.any(Element)])
  const header = find('home_title')
  await act(() => find('bottom_tab_首页')?.click())
  expect([find('home_title'), orders()]).toEqual([header, built])
})

test('the chat tab counts unread messages up to 99', async () => {
  await open()
  // Gives undefined when there is no badge at all, which differs from a badge with empty text.
  const badge = async (count: number) => {
    await act(() => {
      im.chatUnreadCount = count
    })
    return find('bottom_tab_badge_聊天')?.textContent
  }
  // The counts are set one after another, on both sides of the limit. The closing 0 checks that
  // the badge goes away again.
  expect([await badge(1), await badge(99), await badge(100), await badge(0)]).toEqual([
    '1',
    '99',
    '99+',
    undefined,
  ])
})

test('who is a companion now sees the hall of open orders', async () => {
  // The hall mark is set just while the order tab is in front, so the page has to open there.
  await open({ initialTab: 1 })
  const seesHall = async (json: object) => {
    await act(() => {
      users.user = UserResp.fromJson({ userId: 'u', ...json })
    })
    return find('home_page')?.hasAttribute('data-hall')
  }
  // With no current identity the companion role is enough. A current identity decides between the
  // roles someone has, but can't stand in for a role they lack.
  const roles = ['PLAYER', 'COMPANION']
  expect(await seesHall({ roles })).toBe(true)
  expect(await seesHall({ roles, currentIdentity: 'PLAYER' })).toBe(false)
  expect(await seesHall({ roles, currentIdentity: 'COMPANION' })).toBe(true)
  expect(await seesHall({ roles: ['PLAYER'], currentIdentity: 'COMPANION' })).toBe(false)
})
