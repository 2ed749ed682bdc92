import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, onTestFinished, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import type { Dice } from '../sandbox/core/dice'
import { builtApp } from '../sandbox/core/files'
import { Gifts } from '../sandbox/gifts/gifts'
import { Conversations } from '../sandbox/im/conversations'
import { createSandbox } from '../sandbox/main'
import { Diamonds } from '../sandbox/wallet/diamonds'
import type * as Evening from './inside/evening'
import { BackEndProcess } from './support/back_end_process'
import { BadLine, goodLine } from './support/bad_line'
import { useBrowser } from './support/browser'
import { onTop } from './support/find'
import { inside } from './support/inside'
import { routePhone } from './support/route_phone'
import { newcomer, phoneKind, sessionOf } from './support/town'
import { type Acts, chance, disagreements, walks } from './walks/walks'

const on = inside<typeof Evening>('evening')
/** The phones get the app from a server of its own, which isn't killed with the back end. */
const pages = createServer(builtApp(inject('app')))
let origin = ''
const newContext = useBrowser()

beforeAll(async () => {
  await new Promise<void>((done) => pages.listen(0, '127.0.0.1', done))
  origin = `http://localhost:${(pages.address() as AddressInfo).port}`
})
afterAll(() => void pages.close())

test('after whatever evening every text is there once, and every diamond is right', {
  timeout: 3_600_000,
}, async () => {
  expect(await walks('evening', evening)).toEqual([])
})

interface Person {
  readonly name: string
  readonly userId: string
  readonly phone: Page
  readonly line: BadLine
  /** Whom they talk with. */
  readonly others: readonly string[]
  /** One thing after another: nobody closes the app in the middle of a gift. */
  doing: Promise<unknown>
  roses: number
}

const savings = 1000

/** Three people over lines that lose, delay and double what they carry, and a back end that is killed now and then. */
async function evening(dice: Dice): Promise<readonly string[]> {
  const folder = mkdtempSync(join(tmpdir(), 'evening-'))
  const backEnd = new BackEndProcess(folder)
  onTestFinished(() => backEnd.kill())
  const people = await gather(folder, backEnd, dice)
  const faults = {
    delayMs: dice.pick([20, 200, 800]),
    losesOneIn: dice.pick([5, 20, Number.POSITIVE_INFINITY]),
    doublesOneIn: 10,
  }
  for (const { line } of people) line.faults = faults

  let said = 0
  const acts: Acts<Person> = {
    'says something': [
      8,
      ({ phone, others }) =>
        on(phone, ({ say }, words) => say(words), [dice.pick(others), `第${++said}句`] as const),
    ],
    'gives a rose': [
      2,
      (person) => {
        person.roses++
        return on(person.phone, ({ giveRose }, to) => giveRose(to), dice.pick(person.others))
      },
    ],
    reloads: [1, ({ phone }) => phone.reload()],
    'loses the line': [1, ({ line }) => line.set('cut')],
    'hears nothing any more': [1, ({ line }) => line.set('dead')],
    'has a line again': [3, ({ line }) => line.set('open')],
  }
  const story: string[] = []
  const wrong: string[] = []
  for (let step = dice.roll(20, 60); step > 0; step--) {
    const person = dice.pick(people)
    const [what, act] = chance(dice, acts)
    story.push(`${person.name} ${what}`)
    const isAboutTheLine = what.includes('line') || what.includes('hears')
    if (isAboutTheLine) act(person)
    else person.doing = person.doing.then(() => act(person)).catch((error) => wrong.push(`${what}: ${error}`))
    if (dice.roll(1, 15) === 1) {
      story.push('the back end is killed')
      await backEnd.kill()
      await wait(dice.pick([0, 500, 3000]))
      await backEnd.start()
    }
    await wait(dice.pick([0, 50, 400, 1500]))
  }

  for (const { line } of people) {
    line.faults = goodLine
    line.set('open')
  }
  await Promise.all(people.map(({ doing }) => doing))
  const beliefs = await atRest(people)
  for (const { phone } of people) await phone.context().close()
  await backEnd.kill()
  wrong.push(...judge(folder, people, beliefs, said))
  rmSync(folder, { recursive: true })
  return wrong.length === 0 ? [] : [...wrong, `${JSON.stringify(faults)} ${story.join(', ')}`]
}

/** Friends with some savings, at home on their phones. */
async function gather(folder: string, backEnd: BackEndProcess, dice: Dice): Promise<readonly Person[]> {
  const sandbox = createSandbox({ folder })
  const accounts = sandbox.service(Accounts)
  const signedIn = ['小安', '阿波', '晨晨'].map((nickname) => {
    const account = accounts.create({ ...newcomer, nickname })
    sandbox.service(Diamonds).add(account.userId, savings)
    return { account, localStorage: sessionOf(accounts, account, origin) }
  })
  sandbox.close()
  await backEnd.start()
  return Promise.all(
    signedIn.map(async ({ account: { userId, nickname: name }, localStorage }) => {
      const storageState = { cookies: [], origins: [{ origin, localStorage }] }
      const context = await newContext({ ...phoneKind, storageState })
      const line = new BadLine(backEnd, dice)
      await routePhone(context, line)
      const phone = await context.newPage()
      await phone.goto(origin)
      await phone.waitForSelector(onTop('/home'))
      const others = signedIn.map(({ account }) => account.userId).filter((id) => id !== userId)
      return { name, userId, phone, line, others, doing: Promise.resolve(), roses: 0 }
    }),
  )
}

type Beliefs = Awaited<ReturnType<typeof Evening.beliefs>>

/** Once nothing is unsent or on its way any more; people send again what failed. Half a minute is enough for that. */
async function atRest(people: readonly Person[]): Promise<readonly Beliefs[]> {
  let before = ''
  for (const end = Date.now() + 30_000; ; await wait(2000)) {
    const unsent = await Promise.all(
      people.map(({ phone, others }) => on(phone, ({ sendAgain }, to) => sendAgain(to), others)),
    )
    const all = await Promise.all(
      people.map(({ phone, others }) => on(phone, ({ beliefs }, to) => beliefs(to), others)),
    )
    const now = JSON.stringify(all)
    if (Date.now() > end || (now === before && unsent.every((count) => count === 0))) return all
    before = now
  }
}

/** What the phones show, against what the back end has. */
function judge(
  folder: string,
  people: readonly Person[],
  beliefs: readonly Beliefs[],
  said: number,
): readonly string[] {
  const sandbox = createSandbox({ folder })
  const conversations = sandbox.service(Conversations)
  const { records } = sandbox.service(Gifts)
  const texts: string[] = []
  const wrong = people.flatMap(({ name, userId, others, roses }, at) => {
    const given = records.filter(({ senderId }) => senderId === userId)
    const cost = given.reduce((sum, { totalCostDiamond }) => sum + totalCostDiamond, 0)
    const chats = others.map((other) => {
      const messages = conversations.history(userId, other, 0, 1000).toReversed()
      texts.push(
        ...messages.flatMap(({ from, content }) =>
          from === userId && content.text ? [String(content.text)] : [],
        ),
      )
      return [other, messages.map(({ content }) => String(content.text ?? '[礼物] 玫瑰 x1'))] as const
    })
    const truth = { diamonds: sandbox.service(Diamonds).balance(userId), ...Object.fromEntries(chats) }
    return [
      ...disagreements(name, beliefs[at]!, truth),
      ...disagreements(name, { roses, savings }, { roses: given.length, savings: truth.diamonds + cost }),
    ]
  })
  sandbox.close()
  const isRight = texts.length === said && new Set(texts).size === said
  return isRight ? wrong : [...wrong, `${said} texts were written, and these are there: ${texts}`]
}
