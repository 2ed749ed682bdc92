import { ApiClient } from '../../lib_base/net/api_client'

/** The server's time in epoch milliseconds; undefined until a reply has told it. */
export const readCachedServerNowUtc = (): number | undefined => ApiClient.instance.serverNowUtc
