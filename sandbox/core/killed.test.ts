/*
 * Kills a back end in the middle of payments and checks what its folder holds afterwards.
 * `giveUntilKilled` runs the process on `folder` and collects the ids of answered gifts; `look`
 * opens the same folder in this process, reads the totals and closes it again. The two take turns,
 * and `confirmed` grows over both rounds, so the second also checks the gifts of the first.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { BackEndProcess } from '../../tests/support/back_end_process'
import { Accounts } from '../accounts/accounts'
import { Gifts } from '../gifts/gifts'
import { Conversations } from '../im/conversations'
import { createSandbox } from '../main'
import { Diamonds } from '../wallet/diamonds'

const folder = mkdtempSync(join(tmpdir(), 'killed-'))
afterAll(() => rmSync(folder, { recursive: true }))

const AT_ONCE = 8

/** Sends gifts until the process is killed, right after so many answers. Gives the ids of what was answered. */
async function giveUntilKilled(
  token: string,
  receiverId: string,
  answers: number,
): Promise<readonly string[]> {
  const backEnd = new BackEndProcess(folder)
  // Ends the process also when the test gives up: otherwise the test run would wait for it.
  onTestFinished(() => backEnd.kill())
  await backEnd.start()
  const confirmed: string[] = []
  // Ends only by throwing, when the dead process no longer answers; that is why the caller uses
  // `allSettled`.
  const giveOn = async (): Promise<void> => {
    while (true) {
      const reply = await fetch(`${backEnd.origin}/api/v1/gift/send`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', Authorization: token },
        body: JSON.stringify({
          giftId: 'heart',
          receiverId,
          quantity: 1,
          clientRequestId: crypto.randomUUID(),
        }),
      })
      confirmed.push(((await reply.json()) as { data: { recordId: string } }).data.recordId)
      // Ids are added one at a time, so the count hits `answers` exactly once. The kill isn't
      // awaited: other gifts are still under way.
      if (confirmed.length === answers) void backEnd.kill()
    }
  }
  await Promise.allSettled(Array.from({ length: AT_ONCE }, giveOn))
  await backEnd.kill()
  return confirmed
}

test('a sandbox that is killed while people pay has all that it answered, and nothing by halves', async () => {
  const confirmed: string[] = []
  const look = () => {
    const sandbox = createSandbox({ folder })
    const accounts = sandbox.service(Accounts)
    const [giver, receiver] = accounts.all()
    if (!giver || !receiver) throw new Error('nobody lives here')
    const { token } = accounts.signIn(giver, 'phone')
    const { records } = sandbox.service(Gifts)
    const paid = records.reduce((sum, record) => sum + record.totalCostDiamond, 0)
    const messages = sandbox.service(Conversations).history(giver.userId, receiver.userId, 0, 10_000)
    const left = sandbox.service(Diamonds).balance(giver.userId)
    sandbox.close()
    return { token, receiverId: receiver.userId, ids: records.map(({ id }) => id), paid, left, messages }
  }
  const before = look()
  for (const answers of [20, 200]) {
    const { token, receiverId } = look()
    confirmed.push(...(await giveUntilKilled(token, receiverId, answers)))
    const after = look()
    // More may be stored than was confirmed, as a gift can be kept though its answer never got
    // out.
    expect(after.ids).toEqual(expect.arrayContaining(confirmed))
    // With 100 diamonds at first and 30 paid, 70 must be left.
    expect(after.left + after.paid).toBe(before.left)
    // One message for each gift, in the same order, and no message without one.
    expect(
      after.messages.map(({ content }) => (content.fields as { giftRecordId: string }).giftRecordId),
    ).toEqual(after.ids)
  }
})
