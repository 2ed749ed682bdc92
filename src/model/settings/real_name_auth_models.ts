import { jsonRecord, text, truthBy } from '../../lib_base/util/json_record'

/** A name and a number as they are typed. */
export class RealNameAuthFormValue {
  constructor(
    readonly name: string,
    readonly certNo: string,
    readonly hasAcceptedAgreement: boolean,
  ) {}

  get normalizedName(): string {
    return this.name.trim()
  }
  get normalizedCertNo(): string {
    return this.certNo.trim().toUpperCase()
  }
  get hasName(): boolean {
    return this.normalizedName !== ''
  }
  get hasCertNo(): boolean {
    return this.normalizedCertNo !== ''
  }
  get isCertNoValid(): boolean {
    return isValidIdCard(this.normalizedCertNo)
  }
  get canSubmit(): boolean {
    return this.hasAcceptedAgreement && this.hasName && this.isCertNoValid
  }

  toJson() {
    return { certName: this.normalizedName, certNo: this.normalizedCertNo }
  }
}

const monthAndDay = '(?:0\\d|1[0-2])(?:[0-2]\\d|3[01])'
const idCardPattern = new RegExp(
  `^(?:[1-9]\\d{7}${monthAndDay}\\d{3}|[1-9]\\d{5}[1-9]\\d{3}${monthAndDay}\\d{3}[\\dXx])$`,
)

/** The form alone: 15 digits, or 18 of which the last may be an X. */
export const isValidIdCard = (text: string): boolean => idCardPattern.test(text.trim())

export class RealNameAuthResp extends jsonRecord({
  needFaceAuth: truthBy({ yes: ['true', '1', 'yes'] }, 'needFaceAuth', 'need_face_auth'),
  realNameAuthResult: text('realNameAuthResult', 'real_name_auth_result'),
  certifyId: text('certifyId', 'certify_id'),
}) {}
