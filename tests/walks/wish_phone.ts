import { Companions } from '../../sandbox/companions/companions'
import { Diamonds } from '../../sandbox/wallet/diamonds'
import { DiamondWalletLogic } from '../../src/logic/wallet/diamond_wallet_logic'
import { AppPhone } from '../support/near/app_phone'
import { PaymentApp } from './payment_app'
import { Purchases } from './purchases'
import { untruths } from './wish_beliefs'
import { WishWindow } from './wish_window'

/** The phone of somebody who buys things, or offers to do them. */
export class WishPhone extends AppPhone<WishWindow> {
  readonly paymentApp = new PaymentApp(this.userId, this.town.sandbox, this.town.clock)
  readonly purchases = new Purchases(this.userId, this.town.sandbox)
  onRead: (text: string) => void = () => {}
  /** What must not happen to them, and has. */
  readonly wrong: string[] = []

  protected createWindow(): WishWindow {
    return new WishWindow(this)
  }

  /** There is always one. */
  override get window(): WishWindow {
    return super.window!
  }

  get isCompanion(): boolean {
    return this.town.sandbox.service(Companions).find(this.userId) !== undefined
  }

  get balance(): number {
    return this.town.sandbox.service(Diamonds).balance(this.userId)
  }

  look(): void {
    this.#note(this.purchases.look())
    const page = this.window.logicOf(this.window.top)
    if (page instanceof DiamondWalletLogic && page.isIdle) this.paymentApp.see(page.availableDiamonds)
  }

  read(text: string): void {
    this.onRead(text)
    this.#note([...this.purchases.read(text), ...this.paymentApp.read(text), ...untruths(this, text)])
  }

  #note(wrong: readonly string[]): void {
    this.wrong.push(...wrong.map((what) => `${this.name} ${what}`))
  }

  /** Nothing of the app has time to say anything. */
  reload(): void {
    // Of a payment that is still to come only a purse tells that they open later.
    this.paymentApp.isUnsure = false
    this.window.vanish()
    this.openWindow()
  }
}
