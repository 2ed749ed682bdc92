import { record } from '../../lib_base/util/record'
import { type JsonMap, readEncodedMap, readText } from '../../lib_base/util/record_reader'

interface ImSysNotifyButtonFields {
  readonly text: string
  /** A route of the app with its query. */
  readonly path: string
}

export class ImSysNotifyButton extends record<ImSysNotifyButtonFields>() {
  static fromJson(json: JsonMap): ImSysNotifyButton {
    return new ImSysNotifyButton({ text: readText(json.text), path: readText(json.path) })
  }

  get isUsable(): boolean {
    return this.text.trim() !== '' && this.path.trim() !== ''
  }
}

interface ImSysNotifyMessageFields {
  readonly content: string
  readonly button?: ImSysNotifyButton
  /** What the notice is about, for the features that react to it. */
  readonly bizType: string
  readonly extra: JsonMap
}

/** A notice from the back end, or an invitation into a voice room. */
export class ImSysNotifyMessageContent extends record<ImSysNotifyMessageFields>() {
  static fromJson(json: JsonMap): ImSysNotifyMessageContent {
    const button = ImSysNotifyButton.fromJson(readEncodedMap(json.button) ?? {})
    return new ImSysNotifyMessageContent({
      content: readText(json.content),
      button: button.isUsable ? button : undefined,
      bizType: readText(json.bizType),
      extra: readEncodedMap(json.extra) ?? {},
    })
  }

  get previewText(): string {
    return this.content.trim() || '[系统通知]'
  }

  get hasButton(): boolean {
    return this.button?.isUsable ?? false
  }

  get serviceOrderId(): string {
    return readText(this.extra.serviceOrderId)
  }

  get inviteOrderId(): string {
    return readText(this.extra.inviteOrderId)
  }

  get requesterUserId(): string {
    return readText(this.extra.requesterUserId)
  }
}
