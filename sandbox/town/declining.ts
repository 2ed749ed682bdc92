import { asMap, readText } from '../../src/lib_base/util/record_reader'
import { Dice } from '../core/dice'
import { ImService } from '../im/im_service'
import type { Message } from '../im/message'
import type { TownLife } from './town_life'

/**
 * Nobody is there who could speak: a call is declined, or rings in vain. The caller's phone leaves a line about it in
 * the chat, and that is answered as any other.
 */
export function declineCalls(town: TownLife): void {
  const expect = ({ from, to, time, content }: Message) => {
    if (content.messageIdentifier !== 'VT:CallSignal' || town.isNeighbour(from)) return
    const fields = asMap(content.fields)
    const name = `call ${to} ${from}`
    town.forget(name)
    const dice = Dice.for(to, from, 'call')
    if (fields.type !== 'invite' || dice.roll(1, 4) === 1) return
    town.plan(name, to, time, dice.roll(4, 9), (me) =>
      me.signal(from, `decline ${readText(fields.callId)}`, {
        ...fields,
        type: 'reject',
        sentAtMillis: town.sandbox.now(),
      }),
    )
  }
  town.hear(town.sandbox.service(ImService).written, expect)
}
