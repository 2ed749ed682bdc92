import type { Sandbox } from '../core/sandbox'
import { Ties } from '../social/ties'

/** Which user likes which post. */
export class PostLikes extends Ties {
  constructor(sandbox: Sandbox) {
    super(sandbox, 'post_likes')
  }
}
