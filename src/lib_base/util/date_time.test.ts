import { expect, test } from 'vitest'
import { parseDateTime } from './date_time'

test('reads texts with a zone as instants, others as local time, a bare date as a local day', () => {
  const noon = Date.UTC(2024, 1, 29, 12, 0, 0)
  for (const text of ['2024-02-29T12:00:00Z', '2024-02-29 20:00:00+08:00', ' 20240229T073000-0430 '])
    expect(parseDateTime(text), text).toEqual({ ms: noon, hasZone: true })
  expect(parseDateTime('2024-02-29T12:00:00.1239Z')?.ms).toBe(noon + 123)
  expect(parseDateTime('2024-02-29 12:00')).toEqual({
    ms: new Date(2024, 1, 29, 12).getTime(),
    hasZone: false,
  })
  expect(parseDateTime('2024-02-29')?.ms).toBe(new Date(2024, 1, 29).getTime())
  for (const text of ['', 'abc', '2023-02-29', '2024-13-01', '2024-02-29T24:00', '1709208000'])
    expect(parseDateTime(text), text).toBeUndefined()
})
