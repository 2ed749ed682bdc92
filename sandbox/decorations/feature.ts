import { readText } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import { localTime } from '../core/local_time'
import type { Sandbox } from '../core/sandbox'
import { Diamonds } from '../wallet/diamonds'
import { type Decoration, type DecorationType, decorations } from './catalogue'
import { Decorations, type Possession } from './decorations'

const labels: Readonly<Record<DecorationType, string>> = {
  AVATAR_FRAME: '头像框',
  CHAT_BUBBLE: '消息框',
  ENTRY_BANNER: '入场横幅',
  MOUNT: '坐骑',
}

function typeOf(value: unknown): DecorationType {
  const type = readText(value)
  if (Object.hasOwn(labels, type)) return type as DecorationType
  throw new ApiError(400, '没有这类装扮')
}

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const wardrobe = sandbox.service(Decorations)

  /** One shelf of the mall, as this user finds it. */
  const page = (userId: string, type: DecorationType): object => {
    const { nickname, avatar } = sandbox.service(Accounts).find(userId) ?? {}
    const worn = wardrobe.worn(userId, type)
    return {
      balanceDiamonds: sandbox.service(Diamonds).balance(userId),
      types: Object.entries(labels).map(([value, label]) => ({ type: value, label })),
      selectedType: type,
      preview: {
        title: decorations.find(({ id }) => id === worn?.itemId)?.name ?? `${labels[type]}预览`,
        avatarUrl: avatar,
        scenePayload: { roomTitle: `欢迎 ${nickname}` },
      },
      items: decorations.filter((item) => item.type === type).map((item) => product(userId, item)),
    }
  }

  const product = (userId: string, item: Decoration): object => {
    const { id, name, type, options, look } = item
    const possession = wardrobe.find(userId, id)
    const purchaseDisabledReason = wardrobe.refusalFor(userId, item)
    // Without options to buy, the app tells how long the user still has it.
    const onSale = possession && wardrobe.isOwned(possession) ? [] : options
    return {
      itemId: id,
      type,
      name,
      ...look,
      ...stateOf(possession),
      purchaseEligible: purchaseDisabledReason === '',
      purchaseDisabledReason,
      purchaseOptions: onSale.map((option, at) => ({
        ...option,
        isPermanent: option.durationDays === 0,
        isDefault: at === 0,
      })),
    }
  }

  const stateOf = (possession: Possession | undefined): object => {
    if (!possession) return { status: 'NOT_OWNED' }
    const ownedAt = localTime(possession.ownedAt)
    if (!wardrobe.isOwned(possession)) return { status: 'EXPIRED', statusLabel: '已过期', ownedAt }
    const { endsAt, isWorn } = possession
    const days = endsAt && Math.ceil((endsAt - sandbox.now()) / (24 * 3_600_000))
    return {
      status: isWorn ? 'USING' : 'OWNED',
      statusLabel: isWorn ? '使用中' : '已拥有',
      secondaryLabel: days === null ? '永久拥有' : `剩余${days}天`,
      ownedAt,
    }
  }

  api.user('GET', '/api/v1/decorations/mall', ({ userId, query }) => page(userId, typeOf(query.type)))

  api.user('POST', '/api/v1/decorations/purchase', ({ userId, body }) => {
    const { itemId, optionId, clientRequestId } = body
    const order = {
      itemId: readText(itemId),
      optionId: readText(optionId),
      clientRequestId: readText(clientRequestId),
    }
    return page(userId, wardrobe.buy(userId, order))
  })

  api.user('POST', '/api/v1/decorations/equip', ({ userId, body }) =>
    page(userId, wardrobe.putOn(userId, readText(body.itemId))),
  )

  api.user('POST', '/api/v1/decorations/unequip', ({ userId, body }) => {
    const type = typeOf(body.type)
    wardrobe.takeOff(userId, type)
    return page(userId, type)
  })
}
