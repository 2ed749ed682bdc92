/*
 * Builds two record classes, one nested in the other, and reads literal maps through them, so that
 * the field table, its keys, the value readers and the defaults are tested together. A second test
 * calls the list parser directly.
 */
import { expect, test } from 'vitest'
import {
  asRecords,
  child,
  from,
  int,
  jsonRecord,
  member,
  records,
  text,
  texts,
  time,
  truth,
} from './json_record'

class Skill extends jsonRecord({ id: text(), level: int().or(1) }) {
  get isGood(): boolean {
    return this.level > 3
  }
}

class Person extends jsonRecord({
  userId: text('userId', 'user_id'),
  nickname: text().or('未知用户'),
  city: text().optional,
  age: int().optional,
  isOnline: truth('online'),
  gender: member({ male: 'MALE', unknown: 'UNKNOWN' }, 'unknown'),
  seenAt: time(),
  photos: texts(),
  best: child(Skill),
  skills: records(Skill),
  keys: from((json) => Object.keys(json).length),
}) {}

test('a record reads its fields from the table: first key that holds something, defaults, nested records', () => {
  const person = Person.fromJson({
    userId: null,
    user_id: ' 7 ',
    online: 'yes',
    gender: 'male',
    seenAt: '2024-05-01T00:00:00Z',
    photos: ['a', '', 'b'],
    best: { id: 's1', level: '5' },
    skills: [{ id: 's2' }, 'no map'],
  })
  // `keys` is 8 because `from` gets the whole input, in which the null `userId` counts too.
  expect(person).toMatchObject({ userId: '7', nickname: '未知用户', isOnline: true, gender: 'male', keys: 8 })
  expect(person).toMatchObject({ photos: ['a', 'b'], seenAt: Date.UTC(2024, 4, 1), skills: [{ level: 1 }] })
  expect(person.best?.isGood).toBe(true)
  expect([person.city, person.age]).toEqual([undefined, undefined])
  // The copy is built with the instance's own constructor, so it stays a `Person` and keeps the
  // '7' that isn't named here.
  const renamed = person.copyWith({ nickname: '夜' })
  expect(renamed).toBeInstanceOf(Person)
  expect(renamed.nickname + renamed.userId).toBe('夜7')
})

test('an answer that must be a list fails as anything else', () => {
  const read = asRecords(Skill)
  expect(read([{ id: 'x' }])[0]).toBeInstanceOf(Skill)
  // `requireList` throws for a lone map; null would pass as an empty list.
  expect(() => read({ id: 'x' })).toThrow()
})
