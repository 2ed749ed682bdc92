/*
 * Gathers a reason and at most five pictures about one target and submits them as a report. The
 * pictures and the form itself come from the base class; this class adds the reason, the check for
 * what is lacking and the request.
 */
import { reactive } from '../../lib_base/controller/reactive'
import type { Route } from '../../lib_base/routers/route'
import type { ReportRouteArgs } from '../../model/report/report_route_args'
import type { ReportReason, ReportSubmitResp } from '../../model/report/report_submit'
import { ReportApiService } from '../../service/report/report_api_service'
import { PictureFormLogic, type PictureFormOptions } from '../common/pictures/picture_form_logic'

/** Tells the back end of a post or a person that breaks the rules. */
export class ReportLogic extends PictureFormLogic<ReportSubmitResp> {
  @reactive accessor reason: ReportReason | undefined
  readonly #args: ReportRouteArgs
  readonly #service = new ReportApiService(this.api)

  constructor(args: ReportRouteArgs, route: Route, options: PictureFormOptions = {}) {
    const texts = { done: '举报已提交', failed: '提交举报失败' }
    super(route, { name: '举报', scene: 'reportImage', maxPictures: 5, ...texts }, options)
    // Trimmed here, so that a target of nothing but spaces meets the check for an empty one in
    // fault.
    this.#args = { ...args, targetId: args.targetId.trim() }
  }

  /**
   * Names one lack at a time, in the order target, reason, pictures; undefined means that the
   * report is complete.
   */
  protected get fault(): string | undefined {
    if (this.#args.targetId === '') return '举报对象不能为空'
    if (!this.reason) return '请选择举报理由'
    return this.pictures.urls.length === 0 ? '请上传图片证据' : undefined
  }

  /**
   * Needs a reason to be chosen: the assertion holds only after fault has found nothing lacking.
   */
  protected send = () =>
    this.#service.submit({ ...this.#args, reason: this.reason!, evidenceImageUrls: this.pictures.urls })
}
