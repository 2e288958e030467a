import { dayMs } from '../src/basics/time';
import { checkSchedule } from '../src/core/checks/schedule-check';
import { sCurveSeries } from '../src/core/cost/s-curve';
import { usageByPeriod } from '../src/core/cost/usage';
import { copyActivitySet, pasteActivitySet, renumberActivities } from '../src/core/edits/activity-sets';
import { levelResources } from '../src/core/engine/leveling';
import { scheduleProject } from '../src/core/engine/schedule-project';
import { groupActivityRows } from '../src/core/fields/activity-rows';
import { builtInFilters } from '../src/core/fields/filters';
import { buildOutlineRows } from '../src/core/schedule/outline';
import type { Schedule } from '../src/core/schedule/schedule';
import { compare } from './measure';
import { withResources } from './resources';

/** What is computed from a large project, each against a scheduling run of the same project. */
export function measureComputations(project: Schedule): void {
  const schedule = withResources(project, 40);
  const ids = schedule.activities.map(({ id }) => id);
  const measure = (name: string, goal: number, subject: (schedule: Schedule) => unknown, rounds = 7) =>
    compare({
      name: `${name} / scheduling run`,
      goal,
      // A copy, so that nothing remembered from the round before helps.
      subject: () =>
        subject({ ...schedule, activities: [...schedule.activities], assignments: [...schedule.assignments] }),
      yardstick: () => scheduleProject({ ...schedule, dataDate: schedule.dataDate! + dayMs }),
      rounds,
    });

  measure('levelling 40 resources', 20, levelResources, 3);
  measure('filtering, sorting and grouping by three columns', 1, (s) =>
    groupActivityRows(s, {
      groupBy: 'status',
      thenBy: ['calendar', 'wbsName'],
      sort: [{ field: 'start' }, { field: 'tf', desc: true }, { field: 'name' }],
      filters: [builtInFilters.find(({ id }) => id === 'lookahead6')!],
      filterMode: 'highlight',
    }),
  );
  measure('building the outline', 1, (s) => buildOutlineRows({ ...s, wbs: [...s.wbs] }, 'current'));
  measure('S-curve by week', 1, (s) => sCurveSeries(s));
  measure('usage by month', 1, (s) => usageByPeriod(s, { by: 'resource', step: 'month', measure: 'cost' }));
  measure('14-point check', 1, checkSchedule);
  measure('pasting 10,000 activities', 2, (s) => pasteActivitySet(s, copyActivitySet(s, ids.slice(0, 10_000))));
  const numbering = { prefix: 'N', start: 10, increment: 10, width: 6 };
  measure('renumbering 50,000 activities', 2, (s) => renumberActivities(s, ids, numbering));
}
