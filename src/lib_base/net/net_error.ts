/** A failure as the user is told it. */
export class NetError extends Error {
  override readonly name = 'NetError'
  constructor(
    readonly code: number,
    readonly msg: string,
  ) {
    super(msg)
  }

  /**
   * A code without a row in the table becomes 9999, in `code` as well as in `msg`: of(1234) has
   * code 9999 and the text of that row.
   */
  static of(code: number): NetError {
    const known = messages[code] === undefined ? 9999 : code
    return new NetError(known, messages[known] ?? unknownErrorMessage)
  }
}

export const unknownErrorMessage = '未知异常，请稍后重试'

/**
 * `of` reads this only when it is called, so it may stand below the class.
 */
const messages: Readonly<Record<number, string>> = {
  1000: '网络异常，请检查网络后重试',
  1001: '数据解析错误，请稍后重试',
  1002: '网络异常，请检查网络后重试',
  1003: '服务器异常，请稍后重试',
  1004: '连接超时，请稍后重试',
  1005: '请求超时，请稍后重试',
  1006: '请求超时，请稍后重试',
  1007: '请求已取消',
  9999: unknownErrorMessage,
}
