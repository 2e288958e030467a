import type { Schedule } from '../../schedule/schedule';

/**
 * What a figure goes by, in a few words. It is told of those that another place has under the same name by another rule,
 * such as the schedule check or the list of tracked projects; empty for all others.
 */
export function metricRule(schedule: Schedule, id: string): string {
  if (id === 'activities' || id === 'critical') return hasLevelsOfEffort(schedule) ? 'without levels of effort' : '';
  if (id === 'cpli') return `by the float to the ${schedule.mustFinishBy ? 'must-finish-by date' : 'baseline finish'}`;
  return rules.get(id) ?? '';
}

function hasLevelsOfEffort({ activities }: Schedule): boolean {
  return activities.some(({ type }) => type === 'loe');
}

const allLinks = 'all links';
const projectDays = 'days of the project calendar';

const rules: ReadonlyMap<string, string> = new Map([
  ['finishVariance', '+ is late'],
  ['late', 'open activities'],
  ['eac', 'actual + remaining'],
  ['vac', 'by actual + remaining'],
  ['bei', 'all finished ÷ due'],
  ['missingLogic', 'links to levels of effort aside'],
  ['leads', allLinks],
  ['lags', allLinks],
  ['fsPct', allLinks],
  ['hardConstraints', 'mandatory only'],
  ['highFloat', projectDays],
  ['longDuration', projectDays],
  ['invalidDates', 'levels of effort aside'],
]);
