import { expect, test } from 'vitest'
import { BaseLogic } from './base_logic'
import { Lifetime } from './lifetime'
import { registry } from './registry'
import { pageComesIn, share } from './shared'

class Steps extends BaseLogic {}
class Page extends Lifetime {}

const open = (tag?: string) => {
  const page = new Page()
  return { page, steps: share(page, Steps, () => new Steps(), tag) }
}

test('pages share one controller, which closes with the last of them', () => {
  const first = open()
  const second = open()
  const other = open('other')
  expect(second.steps).toBe(first.steps)
  expect(other.steps).not.toBe(first.steps)
  first.page.close()
  expect(registry.tryFind(Steps)).toBe(second.steps)
  second.page.close()
  expect(second.steps.isAlive).toBe(false)
  expect(registry.isRegistered(Steps)).toBe(false)
  expect(open().steps).not.toBe(second.steps)
  expect(other.steps.isAlive).toBe(true)
})

test('a page that comes in the place of the last one takes the controller over', () => {
  const old = open('steps')
  const isIn = pageComesIn()
  old.page.close()
  const next = open('steps')
  isIn()
  expect(next.steps).toBe(old.steps)
  expect(next.steps.isAlive).toBe(true)
  next.page.close()
  expect(next.steps.isAlive).toBe(false)
})
