import { remembered } from '../../basics/remembered';
import { dayMs, wallClockNow } from '../../basics/time';
import { countedSchedule } from '../schedule/counted';
import { openProjects } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';

/**
 * A function of a project and some options, such as those of a widget, that works out its result once for each of both.
 * It is told only of the activities that count.
 * Options that say the same count as equal. Of many, only the last few are kept, as a result can be a whole project.
 */
export function rememberedFigures<Options, Result>(
  compute: (schedule: Schedule, options: Options) => Result,
  most = 40,
): (schedule: Schedule, options: Options) => Result {
  const resultsOf = remembered((_: Schedule) => new Map<string, Result>());
  return (project, options) => {
    const schedule = countedSchedule(project);
    const results = resultsOf(schedule);
    // Without a data date, the figures of a new day are others.
    const goesByToday = openProjects(schedule).some(({ dataDate = null }) => dataDate === null);
    const today = goesByToday ? Math.floor(wallClockNow() / dayMs) : '';
    const key = today + JSON.stringify(options);
    const known = results.get(key);
    const result = known === undefined ? compute(schedule, options) : known;
    // The latest used is the last to be forgotten.
    results.delete(key);
    results.set(key, result);
    if (results.size > most) results.delete(results.keys().next().value!);
    return result;
  };
}
