import { ageAt } from '../companions/birthday'
import { ApiError } from '../core/api'

const ADULT_AGE = 18

/** Refuses what can't be a name, an identity number of somebody born on a real day, or an adult's. */
export function checkIdentity(name: string, idNumber: string, now: number): void {
  if (!/^\p{L}[\p{L}·. ]{1,49}$/u.test(name)) throw new ApiError(400, '姓名格式不正确')
  const birthDate = birthDateIn(idNumber)
  if (!birthDate) throw new ApiError(400, '身份证号格式不正确')
  if ((ageAt(birthDate, now) ?? 0) < ADULT_AGE) throw new ApiError(403, '未满 18 周岁，暂时无法认证')
}

/** The older numbers have 15 digits, with two for the year. */
function birthDateIn(idNumber: string): string | undefined {
  const old = /^[1-9]\d{5}(\d\d)(\d\d)(\d\d)\d{3}$/.exec(idNumber)
  const found = old ? ['', `19${old[1]}`, old[2], old[3]] : newNumber.exec(idNumber)
  const day = found && `${found[1]}-${found[2]}-${found[3]}`
  const ms = day ? Date.parse(`${day}T00:00:00Z`) : Number.NaN
  // "02-31" would be a day in March.
  return day && !Number.isNaN(ms) && new Date(ms).toISOString().startsWith(day) ? day : undefined
}

const newNumber = /^[1-9]\d{5}([1-9]\d{3})(\d\d)(\d\d)\d{3}[\dX]$/
