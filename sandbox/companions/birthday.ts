import { localTime } from '../core/local_time'

/** From a day such as "2001-04-12"; undefined without one. */
export function ageAt(birthDate: string, now: number): number | undefined {
  if (birthDate === '') return undefined
  const today = localTime(now)
  const years = Number(today.slice(0, 4)) - Number(birthDate.slice(0, 4))
  return today.slice(5, 10) < birthDate.slice(5) ? years - 1 : years
}

/** Each sign with its first day; the year begins in the last one. */
const signs = [
  ['01-20', '水瓶座'],
  ['02-19', '双鱼座'],
  ['03-21', '白羊座'],
  ['04-20', '金牛座'],
  ['05-21', '双子座'],
  ['06-22', '巨蟹座'],
  ['07-23', '狮子座'],
  ['08-23', '处女座'],
  ['09-23', '天秤座'],
  ['10-24', '天蝎座'],
  ['11-23', '射手座'],
  ['12-22', '摩羯座'],
] as const

export function zodiacOf(birthDate: string): string {
  if (birthDate === '') return ''
  return signs.findLast(([from]) => from <= birthDate.slice(5))?.[1] ?? '摩羯座'
}
