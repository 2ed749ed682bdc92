import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { isLogUploadCommandMessage, logUploadCommandForMessage } from '../../model/im/im_custom_messages'
import type { UserResp } from '../../model/user/user_resp'
import type { Clock } from '../../platform/clock/clock'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import type { ImMessage } from '../../platform/im/im_message'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import { ImSessionManager } from '../im/im_session_manager'
import { UserManager } from '../user/user_manager'
import { LogUploadQueue, type TriggerSource } from './log_upload_queue'
import { UserLogTaskRunner } from './user_log_task_runner'

type ImConnectionEvents = Pick<ImSessionManager, 'connectionStatus' | 'connectionStatusStream'>

interface UserLogUploadOptions {
  readonly users?: UserManager
  readonly im?: ImConnectionEvents
  readonly runner?: Pick<UserLogTaskRunner, 'run'>
  readonly lifeCycle?: AppLifeCycle
  readonly clock?: Clock
}

/** Knows when to look whether the back end wants the app's logs. The user sees nothing of it. */
export class UserLogUploadCoordinator extends Lifetime {
  readonly #users: UserManager
  readonly #im: ImConnectionEvents
  readonly #lifeCycle: AppLifeCycle
  readonly #queue: LogUploadQueue
  #userId = ''
  #isLogin = false
  #imStatus: ImConnectionStatus | undefined

  constructor(options: UserLogUploadOptions = {}) {
    super(options.clock)
    this.#users = options.users ?? registry.find(UserManager)
    this.#im = options.im ?? registry.find(ImSessionManager)
    this.#lifeCycle = options.lifeCycle ?? browserLifeCycle
    const runner = options.runner ?? new UserLogTaskRunner()
    this.#queue = new LogUploadQueue(
      (check) => runner.run(check),
      () => this.#users.isLogin,
      this.clock,
    )
  }

  /** The registry calls it when it takes the coordinator in. */
  open(): void {
    this.#userId = this.#users.userId.trim()
    this.#isLogin = this.#users.isLogin
    this.#imStatus = this.#im.connectionStatus
    this.own(this.#lifeCycle.onChange((state) => state === 'resumed' && this.#check('app_resumed')))
    this.effect(() => this.#followUser(this.#users.user))
    this.listen(this.#im.connectionStatusStream, (status) => {
      const wasConnected = this.#imStatus === 'connected'
      this.#imStatus = status
      if (status === 'connected' && !wasConnected) this.#check('im_connected')
    })
  }

  /** True for the back end's commands, which nobody else needs to see. */
  interceptIncomingMessage = (message: ImMessage): boolean => {
    if (!isLogUploadCommandMessage(message)) return false
    const command = logUploadCommandForMessage(message)
    if (!command) {
      logger.warning('用户日志上报忽略无法解析的 IM 命令消息')
      return true
    }
    const taskId = command.taskId.trim()
    if (command.isRequestUpload && taskId !== '') {
      void this.#queue.add({ source: 'im_command', isForced: true, taskId })
    } else {
      const action = command.action.trim() || '-'
      logger.warning(`用户日志上报忽略无效 IM 命令: action=${action} taskId=${taskId || '-'}`)
    }
    return true
  }

  #check(source: TriggerSource): void {
    void this.#queue.add({ source, isForced: false, taskId: '' })
  }

  #followUser({ userId, isLogin }: UserResp): void {
    const id = userId.trim()
    const hasSwitched = isLogin && this.#isLogin && id !== '' && this.#userId !== '' && id !== this.#userId
    const hasSignedIn = isLogin && !this.#isLogin
    this.#userId = id
    this.#isLogin = isLogin
    if (!isLogin || hasSwitched || hasSignedIn) this.#queue.reset()
    if (hasSwitched) this.#check('login_user_switched')
    else if (hasSignedIn) this.#check('login_success')
  }
}
