import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import type { Sandbox } from '../core/sandbox'
import { escapeHtml, sendsForms, webDocument } from '../core/web_document'
import { profileOf } from './room_card'
import { Rooms } from './rooms'

/** Where whoever runs the sandbox lets people into rooms again: in the app nothing lifts a ban. */
export function addRoomDesk(sandbox: Sandbox): void {
  const rooms = sandbox.service(Rooms)
  const accounts = sandbox.service(Accounts)

  sandbox.api.guest('POST', '/api/sandbox/room-bans', ({ body }) => {
    const id = readText(body.room)
    const bannedUserIds = rooms.find(id)?.bannedUserIds.filter((userId) => userId !== readText(body.user))
    rooms.change(id, { bannedUserIds })
  })

  sandbox.webPage('/desk/rooms', () => {
    const bans = rooms.all().flatMap((room) => room.bannedUserIds.map((userId) => ({ room, userId })))
    const cards = bans.map(
      ({ room, userId }) => `<form class="card" data-room="${room.id}" data-user="${userId}">
<b>${escapeHtml(accounts.nameOf(userId))}</b> 不能进入「${escapeHtml(profileOf(room).name)}」<button class="button">解除限制</button></form>`,
    )
    return webDocument({
      title: '语音房黑名单',
      body: `<h1>语音房黑名单</h1>${cards.join('') || '<p class="hint">没有人被限制进入语音房。</p>'}`,
      script: sendsForms('/api/sandbox/room-bans'),
    })
  })
}
