/** A rule that an input must meet. */
export interface ValidateRule {
  validate(): boolean
}

/** A mobile number of the mainland: eleven digits, the first of them 1. */
export class PhoneRule implements ValidateRule {
  constructor(readonly value: string) {}

  validate(): boolean {
    return /^1\d{10}$/.test(this.value)
  }
}
