import { digitsOf } from './characters'
/** Texts that may be shown, or logged, only in part. */
export class DisplayFormatters {
  static maskToken(token: string): string {
    if (token === '') return '-'
    return token.length <= 16 ? token : `${token.slice(0, 8)}...${token.slice(-4)}`
  }

  /** A credential in a log line. A short one would stand there whole, so the line only says that there is one. */
  static tokenForLog(token: string): string {
    const text = token.trim()
    return text !== '' && text.length <= 16 ? '***' : DisplayFormatters.maskToken(text)
  }

  /** 138****0000; what is too short for a number stays as it is. */
  static maskMobile(mobile: string): string {
    const digits = digitsOf(mobile)
    return digits.length < 7 ? digits : `${digits.slice(0, 3)}****${digits.slice(-4)}`
  }
}
