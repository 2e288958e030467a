import { type CheckMetric, checkSchedule } from '../../checks/schedule-check';
import type { Schedule } from '../../schedule/schedule';

/**
 * What a figure goes by, in a few words. It is told where another place has another figure under the same name, such as the
 * schedule check or the list of tracked projects; empty for all others.
 */
export function metricRule(schedule: Schedule, id: string, raw: number | null): string {
  if (raw === null) return '';
  if (id === 'activities' || id === 'critical') return hasLevelsOfEffort(schedule) ? 'without levels of effort' : '';
  // In other places, what is late is below zero.
  if (id === 'finishVariance') return raw > 0 ? 'late' : raw < 0 ? 'early' : '';
  const twin = checkTwins.get(id);
  return twin ? (isSame(schedule, twin, raw) ? '' : twin.rule) : (rules.get(id) ?? '');
}

function hasLevelsOfEffort({ activities }: Schedule): boolean {
  return activities.some(({ type }) => type === 'loe');
}

const rules: ReadonlyMap<string, string> = new Map([
  ['late', 'open activities'],
  ['eac', 'actual + remaining'],
  ['vac', 'budget − actual − remaining'],
]);

/** A figure that the schedule check has too, by a rule of its own. */
interface CheckTwin {
  /** Its id there. */
  checkId: string;
  checkRule: string;
  rule: string;
  /** What the check has in place of the figure: its share in per cent or its index, if nothing else is told. */
  read?: (metric: CheckMetric) => number;
}

const links = { checkRule: 'links of open activities', rule: 'all links' };
const work = { checkRule: 'all activities', rule: 'without levels of effort' };
const read = ({ value }: CheckMetric) => value;

export const checkTwins: ReadonlyMap<string, CheckTwin> = new Map<string, CheckTwin>([
  ['missingLogic', { checkId: 'logic', checkRule: 'all links count', rule: 'only links to work count' }],
  ['leads', { checkId: 'leads', ...links, read }],
  ['lags', { checkId: 'lags', ...links }],
  ['fsPct', { checkId: 'relTypes', ...links, read: ({ percent }) => 100 - (percent ?? 0) }],
  ['hardConstraints', { checkId: 'hardConstraints', checkRule: 'mandatory, on, on or before', rule: 'mandatory only' }],
  ['highFloat', { checkId: 'highFloat', ...work }],
  ['longDuration', { checkId: 'highDuration', ...work }],
  ['invalidDates', { checkId: 'invalidDates', ...work, read }],
  ['cpli', { checkId: 'cpli', checkRule: 'by the least total float', rule: 'by the float to the target date' }],
  ['bei', { checkId: 'bei', checkRule: 'finished of those due', rule: 'all finished ÷ due' }],
]);

function isSame(schedule: Schedule, { checkId, read }: CheckTwin, raw: number): boolean {
  const metric = checkSchedule(schedule).metrics.find(({ id }) => id === checkId)!;
  const isIndex = metric.percent === null;
  const checked = read?.(metric) ?? metric.percent ?? metric.value;
  // Both are rounded where they are shown.
  return Math.abs(checked - raw) < (isIndex ? 0.01 : 0.1);
}
