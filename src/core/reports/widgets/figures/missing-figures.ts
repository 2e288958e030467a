/*
 * Picks the one line that explains a metric, by whether its raw value is null. With a value, the
 * line is put together from the rule and the hint of the figure. Without one, a table of reasons
 * by metric id comes first, then the figure's own hint, then a general sentence about dates.
 */
import type { MetricValue } from '../../metrics/figures';
import { metricLabels } from '../../metrics/metric-labels';
import { noWeightsText } from '../../progress/weights';

/** What explains a figure: its rule and the hint of its metric, or where there is no figure what the project lacks for one. */
export function figureHint(metric: string, { raw, rule, hint }: MetricValue): string | undefined {
  // A rule and a hint give "rule · hint", while a metric in `ruledByHint` gives its hint alone, so
  // that the rule is not told twice. Absent and empty parts are filtered out, and when nothing is
  // left the empty text becomes undefined.
  if (raw !== null) return [!ruledByHint.has(metric) && rule, hint].filter(Boolean).join(' · ') || undefined;
  // Only own keys count, so a name that objects inherit, such as "toString", is not taken for a
  // known metric.
  if (!Object.hasOwn(metricLabels, metric)) return 'This version does not know the figure.';
  return lacks.get(metric) ?? hint ?? 'No activity has dates yet.';
}

/** Their hints tell the rule too. */
const ruledByHint: ReadonlySet<string> = new Set(['bei', 'cpli', 'hardConstraints']);

const noBudget = 'No activity has costs or labour hours.';
const noBaseline = 'No activity has baseline dates.';
const noEarnedSchedule = 'It takes a budget, progress, and a data date after the start.';
const nothingOpen = 'No activity is open.';
const noRelationships = 'No activities are linked.';

/**
 * An entry here wins over the hint that comes with the figure.
 */
const lacks: ReadonlyMap<string, string> = new Map([
  ['spi', 'No costs or labour hours were planned up to the data date.'],
  ['cpi', 'No costs or labour hours have been spent yet.'],
  ['bac', noBudget],
  ['eac', noBudget],
  ['vac', noBudget],
  ['ev', noBudget],
  ['ac', noBudget],
  ['dataDate', 'The project has no data date.'],
  ['percentComplete', noWeightsText],
  ['actualPct', noWeightsText],
  ['blPlanPct', noWeightsText],
  ['estPlanPct', noWeightsText],
  ['blUtm', noWeightsText],
  ['estUtm', noWeightsText],
  ['estFtm', noWeightsText],
  ['actFtm', noWeightsText],
  ['gapFtm', noWeightsText],
  ['sai', 'The baseline has no weighted work up to the end of this month.'],
  ['late', noBaseline],
  ['blStart', noBaseline],
  ['blFinish', noBaseline],
  ['blDuration', noBaseline],
  ['overrun', noBaseline],
  ['bei', 'By the baseline nothing was to be finished up to the data date.'],
  ['ppc', 'By the baseline nothing was to be finished in these days.'],
  ['cpli', 'No open work leads to a baseline finish.'],
  ['spiT', noEarnedSchedule],
  ['esFinish', noEarnedSchedule],
  ['startsOnTime', 'No activity with baseline dates has started.'],
  ['finishesOnTime', 'No activity with baseline dates is complete.'],
  ['missingLogic', nothingOpen],
  ['hardConstraints', nothingOpen],
  ['highFloat', nothingOpen],
  ['longDuration', nothingOpen],
  ['lags', noRelationships],
  ['fsPct', noRelationships],
]);
