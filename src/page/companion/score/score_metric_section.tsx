/*
 * Draws one metric of a score as a titled card. The texts come ready from the metric; what is
 * worked out here is the grade's colour, looked up by `level` and given to the style as `--grade`.
 * At most two details are shown: of three, the last is dropped, and with none the list is left
 * out.
 */
import {
  type CompanionScoreMetric,
  type CompanionScoreMetricLevel,
  CompanionScoreMetricType,
} from '../../../model/companion/companion_score_resp'
import pieces from '../pieces/pieces.module.css'
import css from './score_metric_section.module.css'

/**
 * The `Record` type demands a colour for each level, so a new level doesn't compile without one.
 * `unknown` shares the red of `poor`.
 */
const gradeColors: Readonly<Record<CompanionScoreMetricLevel, string>> = {
  excellent: '#23c562',
  good: '#28c7f0',
  normal: '#ffb11a',
  poor: '#ff4d7a',
  unknown: '#ff4d7a',
}

/** One side of a companion's work: how much, how good that is, and what it comes from. */
export const CompanionScoreMetricSection = ({ metric }: { readonly metric: CompanionScoreMetric }) => (
  <section data-key={`companion_score_metric_${CompanionScoreMetricType[metric.type]}`}>
    <h2 class={css.title}>{metric.title}</h2>
    <div class={`${pieces.card} ${css.card}`}>
      <p class={css.value}>
        <b>{metric.valueText}</b>
        <span class={css.grade} style={{ '--grade': gradeColors[metric.level] }}>
          {metric.levelText}
        </span>
      </p>
      <p class={css.description}>{metric.description}</p>
      {metric.details.length > 0 && (
        <dl class={css.details}>
          {metric.details.slice(0, 2).map(({ label, value }) => (
            <div key={label}>
              <dt>{label}：</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </div>
  </section>
)
