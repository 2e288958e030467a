import { checkSchedule } from '../src/core/checks/schedule-check';
import { sCurveSeries } from '../src/core/cost/s-curve';
import { usageByPeriod } from '../src/core/cost/usage';
import { copyActivitySet, pasteActivitySet, renumberActivities } from '../src/core/edits/activity-sets';
import { levelResources } from '../src/core/engine/leveling';
import { builtInFilters } from '../src/core/fields/filters';
import { listActivities } from '../src/core/layouts/activity-rows';
import { buildOutlineRows } from '../src/core/schedule/outline';
import type { Schedule } from '../src/core/schedule/schedule';
import { compare, once, type Subject } from './measure';
import { largeProject, resourcedProject, schedulingRun } from './projects';

const ids = once(() => largeProject().activities.map(({ id }) => id));
const numbering = { prefix: 'N', start: 10, increment: 10, width: 6 };

/** The scheduling run of a large project, and what else is computed from it. */
export const computationSubjects: Subject[] = [
  {
    name: 'scheduling run / JSON.stringify of the schedule',
    goal: 0.7,
    measure: () =>
      compare({ subject: () => schedulingRun(largeProject()), yardstick: () => JSON.stringify(largeProject()) }),
  },
  againstRun('levelling 40 resources', 20, levelResources, 3),
  againstRun('filtering, sorting and grouping by three columns', 1, (s) =>
    listActivities(s, {
      groupBy: 'status',
      thenBy: ['calendar', 'wbsName'],
      sort: [{ field: 'start' }, { field: 'tf', desc: true }, { field: 'name' }],
      filters: [builtInFilters.find(({ id }) => id === 'lookahead6')!],
      filterMode: 'highlight',
    }),
  ),
  againstRun('building the outline', 1, (s) => buildOutlineRows({ ...s, wbs: [...s.wbs] }, 'current')),
  againstRun('S-curve by week', 1, (s) => sCurveSeries(s)),
  againstRun('usage by month', 1, (s) => usageByPeriod(s, { by: 'resource', step: 'month', measure: 'cost' })),
  againstRun('14-point check', 1, checkSchedule),
  againstRun('pasting 10,000 activities', 2, (s) => pasteActivitySet(s, copyActivitySet(s, ids().slice(0, 10_000)))),
  againstRun('renumbering 50,000 activities', 2, (s) => renumberActivities(s, ids(), numbering)),
];

function againstRun(name: string, goal: number, compute: (schedule: Schedule) => unknown, rounds = 7): Subject {
  const measure = () => {
    const schedule = resourcedProject();
    return compare({
      // A copy, so that nothing remembered from the round before helps.
      subject: () =>
        compute({ ...schedule, activities: [...schedule.activities], assignments: [...schedule.assignments] }),
      yardstick: () => schedulingRun(schedule),
      rounds,
    });
  };
  return { name: `${name} / scheduling run`, goal, measure };
}
