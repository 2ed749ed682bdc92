/*
 * Checks that a world keeps its records through commits, failures and restarts, and that its
 * indexes agree with its tables. `open` gives a world with one table and an index by buyer, on
 * disk when it gets a folder. To play a restart, a test closes the world and opens the same folder
 * again. What has to be cleaned up is pushed onto `closers`, which is emptied after each test.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { Dice } from './dice'
import { World } from './world'

interface Order {
  readonly buyerId: string
  readonly price: number
  readonly notes?: readonly string[]
}

const closers: (() => void)[] = []
afterEach(() => {
  // In reverse, so that a world closes before the folder under it is removed. `splice(0)` empties
  // the list, so no closer runs twice.
  for (const close of closers.splice(0).reverse()) close()
})

const newFolder = () => {
  const folder = mkdtempSync(join(tmpdir(), 'world-'))
  closers.push(() => rmSync(folder, { recursive: true }))
  return folder
}

function open(folder?: string) {
  const world = new World(folder)
  const orders = world.table<Order>('orders', { notes: [] })
  return { world, orders, ordersOf: orders.index(({ buyerId }) => buyerId) }
}

test('a world is there again after a restart: records in their order, numbers, values with new fields', () => {
  const folder = newFolder()
  const first = open(folder)
  expect(first.orders.isNew).toBe(true)
  // The prices become 1, 2 and 3 for b, a and c, in the order of adding and not of the keys.
  for (const id of ['b', 'a', 'c']) first.orders.set(id, { buyerId: 'ann', price: first.orders.nextNumber() })
  first.orders.update('b', { price: 9 })
  first.orders.delete('a')
  // An update keeps a record's place, but one set again after its deletion goes to the end. The
  // order is now b, c, a, hence the prices 9, 3, 4.
  first.orders.set('a', { buyerId: 'bo', price: 4 })
  first.world.value('config', () => ({ name: 'x' })).value = { name: 'y' }
  first.world.close()

  const { world, orders, ordersOf } = open(folder)
  closers.push(() => world.close())
  expect(orders.isNew).toBe(false)
  expect(orders.all().map(({ price }) => price)).toEqual([9, 3, 4])
  expect(ordersOf('ann')).toEqual([
    { buyerId: 'ann', price: 9, notes: [] },
    { buyerId: 'ann', price: 3, notes: [] },
  ])
  // Three numbers were given. Neither the deletion nor the price 4 written by hand affects the
  // count.
  expect(orders.nextNumber()).toBe(4)
  // Stored fields win over the initial ones, and `size`, which was never stored, is filled in.
  expect(world.value('config', () => ({ name: '', size: 1 })).value).toEqual({ name: 'y', size: 1 })
})

test('what fails leaves no trace, in memory, in indexes or on disk, and nobody hears of it', () => {
  const folder = newFolder()
  const { world, orders, ordersOf } = open(folder)
  const told: string[] = []
  // `notes` is written out because records read back after the restart carry that default, and
  // `before` is compared with them.
  orders.set('1', { buyerId: 'ann', price: 1, notes: [] })
  orders.set('2', { buyerId: 'ann', price: 2, notes: [] })
  const before = orders.all()
  const attempt = () =>
    world.transaction(() => {
      orders.delete('1')
      orders.set('3', { buyerId: 'ann', price: orders.nextNumber() })
      // An inner transaction that succeeds is still undone when the outer one fails.
      world.transaction(() => orders.update('2', { buyerId: 'bo' }))
      world.afterCommit(() => told.push('sold'))
      // `apart` commits on its own. The outer transaction took number 1 and this takes 2; undoing
      // the outer one leaves the counter alone, since its row has changed since.
      world.apart(() => orders.set('tries', { buyerId: 'eve', price: orders.nextNumber() }))
      throw new Error('refused')
    })
  expect(attempt).toThrow('refused')
  expect([ordersOf('ann'), ordersOf('bo'), told]).toEqual([before, [], []])
  // The number that was given in `apart` isn't given again.
  expect(orders.nextNumber()).toBe(3)
  // A record that can't be written takes the others of its transaction with it.
  const cyclic = { buyerId: 'ann', price: 1, toJSON: () => BigInt(1) }
  // JSON can't hold the BigInt that `toJSON` gives, so order 4 can't be written and the deletion
  // of order 1 must be undone too.
  expect(() =>
    world.transaction(() => {
      orders.delete('1')
      orders.set('4', cyclic)
    }),
  ).toThrow()
  world.close()
  const later = open(folder)
  closers.push(() => later.world.close())
  expect(later.orders.all()).toEqual([...before, { buyerId: 'eve', price: 2, notes: [] }])
})

test('what an index gives is what sorting anew would, after every change and every failure', () => {
  const { world, orders } = open()
  closers.push(() => world.close())
  const dice = new Dice(5)
  const cheapestFirst = (a: Order, b: Order) => a.price - b.price
  const cheapestOf = orders.index(({ buyerId }) => buyerId, cheapestFirst)
  const changeSome = () => {
    for (let change = dice.roll(1, 4); change > 0; change--) {
      // With only 30 ids, many turns hit a record that exists, which moves it between buyers or
      // prices. Deleting an absent id does nothing.
      const id = String(dice.roll(1, 30))
      if (dice.roll(1, 3) === 1) orders.delete(id)
      else orders.set(id, { buyerId: dice.pick(['ann', 'bo']), price: dice.roll(1, 5) })
    }
  }
  const failing = () => {
    changeSome()
    throw new Error('refused')
  }
  for (let turn = 0; turn < 500; turn++) {
    if (dice.roll(1, 3) === 1) expect(() => world.transaction(failing)).toThrow('refused')
    else world.transaction(changeSome)
    for (const buyer of ['ann', 'bo']) {
      const own = orders.all().filter(({ buyerId }) => buyerId === buyer)
      // Five prices make ties common. The sort is stable, so equal prices must stay in the order
      // of adding. `filter` gives a new array, so sorting it leaves the table's own alone.
      expect(cheapestOf(buyer)).toEqual(own.sort(cheapestFirst))
    }
  }
})

test('mistakes that would lose or mix up data are errors at once', async () => {
  const { world, orders } = open()
  closers.push(() => world.close())
  orders.set('1', { buyerId: 'ann', price: 1, notes: ['a'] })
  // Records are frozen, so assigning to one throws.
  expect(() => Object.assign(orders.get('1') ?? {}, { price: 2 })).toThrow(TypeError)
  expect(() => world.table('orders')).toThrow('orders')
  expect(() => orders.update('2', { price: 1 })).toThrow('2')
  const waits = async () => {
    orders.set('1', { buyerId: 'ann', price: 5 })
    throw new Error('refused')
  }
  // An async function returns a promise instead of throwing, so its refusal would come too late to
  // undo anything. The transaction refuses the promise itself and takes back the price of 5.
  expect(() => world.transaction(waits)).toThrow('after it')
  expect(orders.get('1')?.price).toBe(1)
})

test('a world is open once at a time, and a damaged one is called that', () => {
  const folder = newFolder()
  const { world } = open(folder)
  expect(() => new World(folder)).toThrow('正由另一个')
  world.close()
  // Opens only if closing released the folder, and closes before the file is overwritten.
  open(folder).world.close()
  writeFileSync(join(folder, 'world.db'), 'x'.repeat(9000))
  expect(() => new World(folder)).toThrow('已损坏')
})
