import type { Sandbox } from '../core/sandbox'
import { Ties } from './ties'

/** Who looked at whose space, and when for the last time. */
export class Visits extends Ties {
  constructor(sandbox: Sandbox) {
    super(sandbox, 'visitors')
  }
}
