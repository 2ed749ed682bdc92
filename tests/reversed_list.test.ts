/*
 * Checks in a browser that a chat list keeps its reader's place while rows come, go and grow, and
 * that it follows its end for whoever is there. Each test opens a window of its own with openChat
 * and hands functions to `use`, which work on the list inside the page; what they need from the
 * test is passed as an argument. `state` reads back how far the list is from its end, whether it
 * counts as being there, and how many new rows wait.
 */
import { expect, test } from 'vitest'
import { fingersOn } from './support/fingers'
import type * as Chat from './support/reversed_list'
import { useWorkbench } from './support/workbench'

const workbench = useWorkbench()

async function openChat({ browserHoldsPlace = true } = {}) {
  const window = await workbench.open()
  if (!browserHoldsPlace)
    await window.page.evaluate(() => {
      // Makes the page behave like a browser without scroll anchoring: the style turns it off, and
      // the answer of CSS.supports below agrees with that. Both must be in place before the list
      // is shown, or it could start out with the wrong belief.
      document.head.append(
        Object.assign(document.createElement('style'), { textContent: '* { overflow-anchor: none }' }),
      )
      CSS.supports = (property: string) => property !== 'overflow-anchor'
    })
  const use = <Result, Argument = undefined>(
    work: (chat: typeof Chat, argument: Argument) => Result | Promise<Result>,
    argument?: Argument,
  ) => window.use<typeof Chat, Result, Argument>('/tests/support/reversed_list.tsx', work, argument)
  await use((chat) => chat.show())
  return { page: window.page, use, state: () => use((chat) => chat.state()) }
}
const atEnd = { fromEnd: 0, isAtEnd: true, newRows: 0 }

test.each([
  ['', true],
  [', in Safari too', false],
])('a reader stays at the same words; who is at the end follows it%s', async (_, browserHoldsPlace) => {
  const { use, state } = await openChat({ browserHoldsPlace })
  expect(await state()).toEqual(atEnd)
  await use(async (chat) => {
    await chat.read(30)
    chat.room.add(3)
    // A last row that grows moves the end away just as a new row does, so both are tried here.
    chat.room.grow(chat.room.lines.at(-1)!.id)
    await chat.settled()
  })
  await expect.poll(state).toEqual(atEnd)

  const moved = await use(async (chat) => {
    const { room } = chat
    // All five changes are measured against this one line, which stays in the list throughout.
    const line = await chat.read(900)
    return {
      new: await chat.moves(line, () => room.add(3)),
      newAndDropped: await chat.moves(line, () => room.add(2, 2)),
      grownBelow: await chat.moves(line, () => room.grow(room.lines.at(-1)!.id)),
      grownAbove: await chat.moves(line, () => room.grow(room.lines[0]!.id)),
      older: await chat.moves(line, () => room.loadOlder()),
    }
  })
  expect(moved).toEqual({ new: 0, newAndDropped: 0, grownBelow: 0, grownAbove: 0, older: 0 })
  // The 3 and 2 rows that came in at the end make 5. Rows that were dropped, that grew or that are
  // older don't count as new.
  expect(await state()).toMatchObject({ isAtEnd: false, newRows: 5 })
  await use((chat) => chat.room.list.toEnd())
  await expect.poll(state).toEqual(atEnd)
})

test('a reader whose words have all gone stays at what is there then', async () => {
  const { use } = await openChat()
  const moved = await use(async ({ room, read, settled, moves }) => {
    await read(1500)
    // As many rows go as come in, so that the lines being read are dropped.
    room.add(40, 40)
    await settled()
    // The first row that starts more than 200 pixels down is the new mark. Its text is the number
    // of its line, which is what `moves` takes.
    const inView = [...document.querySelectorAll('p')].find((row) => row.getBoundingClientRect().top > 200)
    return moves(Number(inView?.textContent), () => room.add(2, 2))
  })
  expect(moved).toBe(0)
})

test('rows are drawn for the room that there is, however few there were and however low it was', async () => {
  const { use } = await openChat()
  const { drawn, top } = await use(async ({ room, settled }) => {
    const rows = () => [...document.querySelectorAll('p')]
    // Starts from a single line and adds five one by one, so that the list has to find its size
    // from very few rows. With the 30 that follow there are 36, of which fewer than 30 may be
    // drawn.
    room.lines = room.lines.slice(0, 1)
    for (let line = 0; line < 5; line++) {
      room.add(1)
      await settled()
    }
    room.add(30)
    await settled()
    const drawn = rows().length
    // A flood while the keyboard leaves no room.
    document.body.style.height = '0'
    for (let time = 0; time < 2; time++) {
      room.add(30)
      // Waits for one frame only, so the second flood comes before the list has had time to
      // settle.
      await new Promise(requestAnimationFrame)
    }
    document.body.style.height = '600px'
    await settled()
    return { drawn, top: rows()[0]?.getBoundingClientRect().top }
  })
  expect(drawn).toBeLessThan(30)
  // The first drawn row starts above the window's upper edge, so no gap is left at the top after
  // the room has come back.
  expect(top).toBeLessThan(0)
})

test('what comes in glides to the end, and takes taps all the while', async () => {
  const { use, state } = await openChat()
  const { distances, animated } = await use(async (chat) => {
    chat.room.add(1)
    // The pause is short so that the second row can come while the list still glides for the
    // first.
    await new Promise((done) => setTimeout(done, 50))
    chat.room.add(1)
    return chat.ride()
  })
  // More than three distances show that the list glides instead of jumping; that they are already
  // sorted from far to near shows that it never moves back.
  expect(distances.length).toBeGreaterThan(3)
  expect(distances).toEqual(distances.toSorted((a, b) => b - a))
  // Browsers forget at times that what they have animated takes taps again.
  expect(animated).toBe(0)
  // A flood is too fast for the eye.
  await use((chat) => {
    chat.room.add(30)
    return new Promise(requestAnimationFrame)
  })
  expect(await state()).toEqual(atEnd)
})

test('what comes in while a finger taps waits until it has gone', async () => {
  const { page, use, state } = await openChat()
  const fingers = await fingersOn(page)
  // Gives the row at the point that the finger touches. Its top is rounded, so that parts of a
  // pixel don't count as a move.
  const under = () =>
    page.evaluate(() => {
      const row = document.elementFromPoint(100, 300)!
      return { line: row.textContent, top: Math.round(row.getBoundingClientRect().top) }
    })
  const add = (...counts: Parameters<typeof Chat.room.add>) =>
    use(async (chat, counts) => {
      chat.room.add(...counts)
      await new Promise((done) => setTimeout(done, 100))
    }, counts)
  const touched = await under()
  // The callback runs while the finger is down: rows come in twice, and the touched row must stay
  // where it is both times.
  await fingers.tap([100, 300], async () => {
    for (let time = 0; time < 2; time++) {
      await add(1)
      expect(await under()).toEqual(touched)
    }
  })
  await expect.poll(state).toEqual(atEnd)

  // The tap means what was touched, however much has come in.
  const { line } = await under()
  // Not awaited here, since the promise is only fulfilled by the click of the tap below. The
  // listener has to be there before that tap.
  const tapped = page.evaluate(
    () =>
      new Promise((tell) =>
        addEventListener('click', ({ target }) => tell((target as Element).textContent), { once: true }),
      ),
  )
  await fingers.tap([100, 300], () => add(30))
  expect(await tapped).toBe(line)
  await expect.poll(state).toEqual(atEnd)

  // The list stays at its end also when the touched line is gone before the finger leaves.
  await fingers.tap([100, 300], () => add(30, 40))
  await expect.poll(state).toEqual(atEnd)
  await add(1)
  await expect.poll(state).toEqual(atEnd)
})

test('a finger leaves the end although rows come in, and loads older ones at the top, once', async () => {
  const { page, use, state } = await openChat()
  const fingers = await fingersOn(page)
  // Not awaited until the finger is done: a row comes every 20 ms, for some 200 ms in all, while
  // the finger moves.
  const adding = use(async (chat) => {
    for (let line = 0; line < 10; line++) {
      chat.room.add(1)
      await new Promise((done) => setTimeout(done, 20))
    }
  })
  await fingers.move([
    [100, 200],
    [100, 500],
  ])
  await adding
  await expect.poll(state).toMatchObject({ isAtEnd: false })

  // A finger that throws the list leaves the end, too, though the list hasn't gone far yet.
  await use(async ({ room, settled }) => {
    room.list.toEnd()
    await settled()
    // The rows are added just after the finger has left. It has moved only 35 pixels by then, so
    // the list is still close to its end.
    document.addEventListener('touchend', () => setTimeout(() => room.add(30)), { once: true })
  })
  await fingers.throw([100, 200], [100, 235])
  await use(({ settled }) => settled())
  expect(await state()).toMatchObject({ isAtEnd: false, newRows: 30 })

  await use((chat) => chat.read(1e6))
  await fingers.move([
    [100, 200],
    [100, 500],
  ])
  // One load has put line -20 first. Had the same movement of the finger loaded twice, the count
  // would be 2.
  await expect.poll(() => use((chat) => [chat.room.loads, chat.room.lines[0]!.id])).toEqual([1, -20])
})
