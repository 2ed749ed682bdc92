import { expect, test } from 'vitest'
import { AppNavigator } from './navigator'
import { RouteStage } from './route_stage'

function open() {
  const navigator = new AppNavigator()
  const stage = new RouteStage()
  const look = () => {
    stage.show(navigator.routes, () => undefined)
    return drawn()
  }
  const drawn = () =>
    stage.cards.map((card) => `${card.route.name}:${card.isHidden ? 'hidden' : card.stance}`).join(' ')
  const push = (name: string) => {
    void navigator.push(name)
    return navigator.top!
  }
  const ready = () => {
    for (const route of navigator.routes) stage.ready(route)
    return drawn()
  }
  const settle = () => {
    stage.settle()
    return drawn()
  }
  push('/home')
  return { navigator, stage, look, ready, settle, push }
}

test('a page comes when its view is there, and hides the one behind once it stands', () => {
  const { navigator, look, ready, settle, push } = open()
  expect(look()).toBe('/home:here')
  push('/room')
  expect(look()).toBe('/home:here /room:away')
  expect(settle()).toBe('/home:here /room:away')
  expect(ready()).toBe('/home:behind /room:here')
  expect(settle()).toBe('/home:hidden /room:here')
  expect(navigator.routes.map((route) => route.phase)).toEqual(['resting', 'resting'])
  navigator.back()
  expect(look()).toBe('/home:here /room:away')
  expect(settle()).toBe('/home:here')
})

test('a page that is replaced stays until the new one covers it', () => {
  const { navigator, look, ready, settle, push } = open()
  push('/room')
  look()
  ready()
  settle()
  void navigator.replaceAll('/auth')
  expect(look()).toBe('/room:here /auth:away')
  expect(settle()).toBe('/room:here /auth:away')
  expect(ready()).toBe('/room:behind /auth:here')
  expect(settle()).toBe('/auth:here')
})

test('a page that was seen to go stays away when another one comes at once', () => {
  const { navigator, stage, look, ready, settle, push } = open()
  push('/room')
  look()
  ready()
  settle()
  navigator.back()
  look()
  stage.drawn()
  push('/wallet')
  expect(look()).toBe('/home:here /room:away /wallet:away')
  expect(ready()).toBe('/home:behind /room:away /wallet:here')
  expect(settle()).toBe('/home:hidden /wallet:here')
})

test('a page may take the place of one that another covers', () => {
  const { navigator, look, ready, settle, push } = open()
  const order = push('/order')
  push('/call')
  look()
  ready()
  settle()
  void navigator.replace('/refund', undefined, order)
  expect(look()).toBe('/home:hidden /refund:behind /call:here')
  ready()
  settle()
  navigator.back()
  expect(look()).toBe('/home:hidden /refund:here /call:away')
})

test('a dialog that leads to a page goes at once', () => {
  const { navigator, look, ready, push } = open()
  look()
  const { route } = navigator.show({ kind: 'dialog', name: 'ask', view: () => null })
  look()
  expect(ready()).toBe('/home:here ask:here')
  route?.close()
  push('/room')
  expect(look()).toBe('/home:here ask:away /room:away')
})
