import { parseDateTime } from '../../lib_base/util/date_time'

const adultAge = 18

/** The local day of a stored birthday; undefined for what is none. */
export function parseBirthDate(text: string): Date | undefined {
  const time = parseDateTime(text)
  return time && new Date(time.ms)
}

/** Who was born then comes of age today. */
export function defaultAdultBirthDate(now: number): Date {
  const today = new Date(now)
  return new Date(today.getFullYear() - adultAge, today.getMonth(), today.getDate())
}

export function calculateAge(birthDate: Date, now: number): number {
  const today = new Date(now)
  const years = today.getFullYear() - birthDate.getFullYear()
  const months = today.getMonth() - birthDate.getMonth()
  const hasHadBirthday = months > 0 || (months === 0 && today.getDate() >= birthDate.getDate())
  return hasHadBirthday ? years : years - 1
}

export const isAdult = (birthDate: Date, now: number): boolean => calculateAge(birthDate, now) >= adultAge
