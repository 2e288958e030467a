import { countedSchedule } from '../../schedule/counted';
import type { Schedule } from '../../schedule/schedule';
import { checkTwins } from './metric-rules';
import { metricValue } from './metric-value';

/** What a figure of the schedule check goes by, in a few words, where the reports have another one under its name. */
export function checkRule(schedule: Schedule, checkId: string): string {
  const [id, twin] = [...checkTwins].find(([, twin]) => twin.checkId === checkId) ?? [];
  return id && metricValue(countedSchedule(schedule), id).rule ? twin!.checkRule : '';
}
