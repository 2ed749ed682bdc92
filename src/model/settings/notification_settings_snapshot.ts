import { jsonRecord, truthBy } from '../../lib_base/util/json_record'
import { strictTruth } from '../../lib_base/util/record_reader'

/** Of what a user wants to be reminded on this phone. */
export class NotificationSettingsSnapshot extends jsonRecord({
  chatMessageEnabled: truthBy(strictTruth).or(true),
  liveStartNotificationEnabled: truthBy(
    strictTruth,
    'liveStartNotificationEnabled',
    'receiveLiveStartNotice',
  ),
}) {}
