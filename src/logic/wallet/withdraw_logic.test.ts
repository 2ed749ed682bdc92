import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import type { Route } from '../../lib_base/routers/route'
import { settle } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { noteOpenedPages } from '../../lib_base/testing/note_opened_pages'
import { toasts } from '../../lib_base/testing/toasts'
import type { JsonMap } from '../../lib_base/util/record_reader'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import { UserResp } from '../../model/user/user_resp'
import { type AddWithdrawAccountReq, WithdrawPageResp } from '../../model/wallet/withdraw_models'
import { WithdrawAccountForm } from './withdraw_account_form'
import { WithdrawLogic } from './withdraw_logic'
import { withdrawNoticeLines } from './withdraw_notice_lines'

const navigator = noteOpenedPages()

const path = '/api/v1/wallet/withdraw'
const refused = new ApiResult(500, null, '忙')
const a = { id: 'a', status: 'ACTIVE', isDefault: true }
const b = { id: 'b', status: 'ACTIVE' }
const waiting = { id: 'w', actionType: 'CONTINUE_SIGN', signUrl: 'https://sign' }
const info = {
  availableIncomeAmount: '100.50',
  minWithdrawalAmount: '10.00',
  withdrawAccounts: [a, b, waiting],
  needIdentityMaterialForNewAccount: false,
}

let http: FakeHttp
let sent: string[]
let bodies: JsonMap[]
const close = vi.fn()

beforeEach(() => {
  vi.clearAllMocks()
  sent = []
  bodies = []
  http = new FakeHttp().on(`GET ${path}/info`, () => info)
})

function accept(route: string, answer: unknown = {}): void {
  http.on(route, ({ body }) => {
    sent.push(route.replace(path, ''))
    bodies.push(body)
    return answer
  })
}

async function start(changes: object = {}): Promise<WithdrawLogic> {
  http.on(`GET ${path}/info`, () => ({ ...info, ...changes }))
  const users = { user: UserResp.fromJson({ userId: 'ann', mobile: '13800000000' }) }
  const logic = new WithdrawLogic({ close } as unknown as Route, { users, api: new ApiClient(http) })
  logic.open()
  await settle()
  return logic
}

/** From now on the page can't be loaded anew. */
const loseReloads = () => http.on(`GET ${path}/info`, () => refused)

const idsOf = (logic: WithdrawLogic) => logic.pageInfo?.withdrawAccounts.map(({ id }) => id)

test.each([
  ['101', {}, '提现金额不能超过可提现金额'],
  ['9', {}, '提现金额不能低于10.00元'],
  ['00', {}, '请输入提现金额'],
  ['50', { hasWithdrawToday: '1' }, '每天仅限提现一次'],
  ['50', { remainingMonthlyWithdrawalAmount: '49.99' }, '本月提现额度不足'],
  ['50', { withdrawAccounts: [waiting] }, '当前账户暂不可用于提现'],
  ['50', { withdrawAccounts: [] }, '请先选择提现账户'],
])('%s yuan with %o: %s', async (amount, changes, text) => {
  accept(`POST ${path}`)
  const logic = await start(changes)
  logic.amount.text = amount
  logic.toggleAgreementAccepted()
  await logic.submitWithdraw()
  expect([toasts, sent]).toEqual([[text], []])
})

test('a withdrawal is sent once however often one taps, and closes its own page', async () => {
  accept(`POST ${path}`)
  const logic = await start()
  loseReloads()
  logic.amount.text = '100'
  expect(logic.canSubmit).toBe(false)
  logic.toggleAgreementAccepted()
  await Promise.all([logic.submitWithdraw(), logic.submitWithdraw()])
  expect(bodies).toEqual([{ incomeAmount: 100, accountId: 'a' }])
  expect([close.mock.calls, toasts]).toEqual([[[true]], ['提现申请已提交']])
  expect([logic.amount.text, logic.agreementAccepted]).toEqual(['', false])
})

test('a refused withdrawal leaves the page as it was', async () => {
  accept(`POST ${path}`, refused)
  const logic = await start()
  logic.amount.text = '100'
  logic.toggleAgreementAccepted()
  await logic.submitWithdraw()
  expect([close.mock.calls, toasts, logic.canSubmit]).toEqual([[], ['忙'], true])
})

test('a withdrawal whose answer was lost counts when the back end has it', async () => {
  accept(`POST ${path}`, new ApiResult(-1, null))
  const logic = await start()
  logic.amount.text = '100'
  logic.toggleAgreementAccepted()
  await logic.submitWithdraw()
  expect([close.mock.calls, logic.canSubmit]).toEqual([[], true])
  toasts.length = 0
  http.on(`GET ${path}/info`, () => ({ ...info, hasWithdrawToday: true }))
  await logic.submitWithdraw()
  expect([close.mock.calls, toasts]).toEqual([[[true]], ['提现申请已提交']])
})

test('what was done to an account holds although the page can’t be loaded anew', async () => {
  accept(`DELETE ${path}/account/a`)
  accept(`POST ${path}/account/b/default`)
  accept(`POST ${path}/account/refresh/w`, { ...waiting, status: 'ACTIVE' })
  const logic = await start()
  loseReloads()
  const { accounts } = logic
  await Promise.all([accounts.delete('a'), accounts.setDefault('b')])
  expect([sent, idsOf(logic), logic.selectedAccountId]).toEqual([
    ['DELETE /account/a'],
    ['b', 'w'],
    undefined,
  ])
  await accounts.setDefault('b')
  await accounts.setDefault('w')
  await accounts.continueSign(logic.pageInfo!.findAccount('w')!)
  const page = logic.pageInfo!
  expect([page.defaultAccountId, page.findAccount('w')?.isActive]).toEqual(['b', true])
  expect(toasts).toEqual(['提现账户已删除', '已设为默认提现账户', '仅可将可用账户设为默认账户'])
})

const login = (result: ThirdPartyLoginResult) => ({ loginByType: async () => result })
const image = new Blob([new Uint8Array(900 * 1024 + 1)])
const picker = {
  pickSingleImage: async () => ({ type: 'image' as const, path: '/p.jpg', mimeType: 'image/jpeg' }),
}

test('a new account is there at once, signed for, and a failed try needs a new authorisation', async () => {
  const logic = await start({ supportedAccountTypes: ['WECHAT', 'BANK', 'wechat'] })
  const logins = login(new ThirdPartyLoginResult('success', '', { code: ' code ' }))
  const form = new WithdrawAccountForm(logic, { logins, picker })
  await form.submit()
  await form.authorizeWechat()
  form.realName.text = '安然'
  accept(`POST ${path}/account`, refused)
  expect([await form.submit(), form.wechatAuthCode]).toEqual([false, ''])
  await form.authorizeWechat()
  accept(`POST ${path}/account`, { accountId: 'n', needSign: true, signUrl: 'https://sign/n' })
  accept(`POST ${path}/account/refresh/n`, { id: 'n', status: 'ACTIVE' })
  loseReloads()
  expect(await form.submit()).toBe(true)
  expect(bodies[1]).toMatchObject({ type: 'WECHAT', accountNo: 'code', isDefault: false, idCard: null })
  expect(navigator.push).toHaveBeenCalledWith(
    '/webViewPage',
    expect.objectContaining({ url: 'https://sign/n' }),
    undefined,
  )
  expect(logic.pageInfo?.findAccount('n')?.isActive).toBe(true)
  expect(toasts).toEqual(['请先授权微信', '微信授权成功', '忙', '微信授权成功', '提现账户已添加'])
  form.close()
})

test.each([
  ['lost', 'alipay', { ...waiting, id: 'n', type: 'ALIPAY', accountNo: 'ann@x' }],
  ['lost', 'wechat', { ...waiting, id: 'n', type: 'WECHAT', accountNo: '安然' }],
  ['refused as a second one', 'alipay', { id: 'n', type: 'ALIPAY', accountNo: 'ann@x' }],
] as const)(
  'a new account whose answer was %s is added when it is there (%s)',
  async (how, type, account) => {
    const answer = how === 'lost' ? new ApiResult(-1, null) : new ApiResult(409, null, '该账户已添加')
    accept(`POST ${path}/account`, answer)
    accept(`POST ${path}/account/refresh/n`, { ...account, status: 'ACTIVE' })
    const logic = await start()
    const request = { type, accountNo: 'ann@x' } as AddWithdrawAccountReq
    const add = () => logic.accounts.add({ ...request, realName: '安然', mobile: '', idCard: '' })
    expect(await add()).toBe(false)
    toasts.length = 0
    const listed = { ...account, status: 'ACTIVE' }
    http.on(`GET ${path}/info`, () => ({ ...info, withdrawAccounts: [a, listed] }))
    expect([await add(), toasts, logic.selectedAccountId]).toEqual([true, ['提现账户已添加'], 'n'])
    expect(navigator.push).toHaveBeenCalledTimes(how === 'lost' ? 1 : 0)
    // The page lists the account by now, so it isn't the one that was asked for.
    accept(`POST ${path}/account`, new ApiResult(409, null, '该账户已添加'))
    expect([await add(), toasts.at(-1)]).toEqual([false, '该账户已添加'])
  },
)

test('on a dead line the sheet of a new account is free again soon after the answer is given up', async () => {
  accept(`POST ${path}/account`, new ApiResult(-1, null))
  const logic = await start()
  let answerLate = (_: unknown) => {}
  const late = new Promise((done) => {
    answerLate = done
  })
  http.on(`GET ${path}/info`, () => late)
  vi.useFakeTimers()
  const request = { type: 'alipay', accountNo: 'a', realName: '安然', mobile: '', idCard: '' } as const
  const added = logic.accounts.add(request as AddWithdrawAccountReq)
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  expect(await added).toBe(false)

  http.on(`GET ${path}/info`, () => ({ ...info, withdrawAccounts: [b] }))
  await logic.reload()
  answerLate(info)
  await settle()
  expect(idsOf(logic)).toEqual(['b'])
})

test('who isn’t known yet proves who they are, with photos that are small enough', async () => {
  const logic = await start({ needIdentityMaterialForNewAccount: true })
  const compress = vi.fn(async () => ({ image: new Blob(['small']), attemptCount: 1 }))
  const logins = login(new ThirdPartyLoginResult('cancelled', ''))
  const form = new WithdrawAccountForm(logic, { logins, picker, compress, read: async () => image })
  form.accountNo.text = 'ann'
  form.realName.text = '安然'
  const faults = [form.fault]
  form.idCard.text = '11010119900307123x'
  faults.push(form.fault)
  const page = {} as Route
  await form.pickImage('front', page)
  faults.push(form.fault)
  await form.pickImage('back', page)
  faults.push(form.fault)
  form.mobile.text = '23800000000'
  faults.push(form.fault)
  expect(faults).toEqual([
    '请输入正确的身份证号',
    '请上传身份证正面照片',
    '请上传身份证反面照片',
    undefined,
    '请输入正确的手机号',
  ])
  expect(form.images.front).toEqual({ path: '/p.jpg', base64Data: btoa('small'), compressed: true })
  await form.authorizeWechat()
  expect(toasts.at(-1)).toBe('微信授权失败，请稍后重试')
  form.close()
})

test('a new account that is still under review doesn’t take the place of one that can be paid', async () => {
  accept(`POST ${path}/account`, { accountId: 'n' })
  const logic = await start()
  http.on(`GET ${path}/info`, () => ({ ...info, withdrawAccounts: [a, { id: 'n', status: 'PENDING' }] }))
  const account = { type: 'alipay', accountNo: 'ann@x', realName: '安然', mobile: '', idCard: '' } as const
  await logic.accounts.add({ ...account, isDefault: false, appId: '' })
  expect([toasts.at(-1), logic.selectedAccountId]).toEqual(['提现账户已添加', 'a'])
})

test.each([
  ['1. 每天一次\n\n（2）10.5元起提', ['每天一次', '10.5元起提']],
  ['10.5元起提；2、每月 3 次;', ['10.5元起提', '每月 3 次']],
  ['1.每天一次', ['每天一次']],
  [' \n ', []],
])('the rules %j are shown without their numbers', (notice, lines) => {
  expect(withdrawNoticeLines(notice)).toEqual(lines)
})

test('the account that is used first is active if there is one', () => {
  const page = (...withdrawAccounts: object[]) => WithdrawPageResp.fromJson({ withdrawAccounts })
  const pending = { id: 'p', isDefault: 'true' }
  expect(page(pending, b, { ...a, status: 'active', isDefault: '1' }).defaultAccountId).toBe('a')
  expect(page(pending, { ...b, isDefault: 'yes' }).defaultAccountId).toBe('b')
  expect(page(pending, { id: 'f', status: 'FAILED' }).defaultAccountId).toBe('p')
  expect(page().defaultAccountId).toBeUndefined()
  const statusOf = (json: object) => page(json).withdrawAccounts[0]?.resolvedStatusText
  expect([statusOf({ status: 'FAILED', failReason: '冻结' }), statusOf({ statusText: ' ' })]).toEqual([
    '冻结',
    '审核中',
  ])
})
