/*
 * Turns loosely typed route arguments into the tab and the filters that the gift records page
 * opens with.
 */
import { asMap, readMember, readOptionalText } from '../../lib_base/util/record_reader'

/**
 * The keys are what the app works with, and the values are the codes in capitals.
 */
export const GiftRecordTab = { sent: 'SENT', received: 'RECEIVED' } as const
export type GiftRecordTab = keyof typeof GiftRecordTab

/** Which gifts "/gift/records" lists. */
export interface GiftRecordRouteArgs {
  readonly initialTab: GiftRecordTab
  /** Only gifts given there. */
  readonly sourceScene?: string
  readonly giftScene?: string
}

export const GiftRecordRouteArgs = {
  // Without a usable tab the page opens on "sent". A blank filter becomes undefined, and other
  // filters are put in capitals to match the scene codes.
  tryParse(args: unknown): GiftRecordRouteArgs {
    const map = asMap(args)
    return {
      initialTab: readMember(map.initialTab, GiftRecordTab, 'sent', { byName: true }),
      sourceScene: readOptionalText(map.sourceScene)?.toUpperCase(),
      giftScene: readOptionalText(map.giftScene)?.toUpperCase(),
    }
  },
}
