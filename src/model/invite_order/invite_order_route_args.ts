import { asMap, readOptionalText, readText } from '../../lib_base/util/record_reader'

/** What "/invite-order/create" begins with. */
export interface InviteOrderRouteArgs {
  readonly initialSkillId?: string
  readonly initialLevelOneId?: string
  readonly initialLevelTwoId?: string
  /** Where it was opened from, for the statistics. */
  readonly source?: string
}

export const InviteOrderRouteArgs = {
  fromRaw(args: unknown): InviteOrderRouteArgs {
    const map = asMap(args)
    return {
      initialSkillId: readOptionalText(map.initialSkillId),
      initialLevelOneId: readOptionalText(map.initialLevelOneId),
      initialLevelTwoId: readOptionalText(map.initialLevelTwoId),
      source: readText(map.source),
    }
  },
}

/** Which order "/invite-order/detail" shows. */
export interface InviteOrderDetailRouteArgs {
  readonly inviteOrderId: string
}

export const InviteOrderDetailRouteArgs = {
  /** Nothing without an order. */
  tryParse(args: unknown): InviteOrderDetailRouteArgs | undefined {
    const inviteOrderId = readText(asMap(args).inviteOrderId)
    return inviteOrderId === '' ? undefined : { inviteOrderId }
  },
}
