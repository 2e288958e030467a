/*
 * Checks the dates of custom bars for each kind of span, first on one activity with varied fields
 * and a data date of 9 March, then on two merged projects that share an Activity ID.
 */
import { expect, test } from 'vitest';
import { createBaseline } from '../edits/baselines';
import { columnContext } from '../fields/column-context';
import { mergeProjects } from '../merged-projects/merge';
import type { Activity } from '../schedule/activity';
import { at, exampleBaseline, exampleProject } from '../schedule/example-project.fixture';
import { customBarDates } from './custom-bar-dates';
import type { CustomBar } from './layout';

const march = (day: number) => at(`2026-03-${String(day).padStart(2, '0')}`);

// Null stands for no bar. Work in progress has its remaining part from the 9th, not the 2nd, and
// an actual bar without a finish ends at the 9th. A late finish on the 10th lies before the finish
// on the 12th, so there is no float bar.
test.each<[CustomBar['timescale'], Partial<Activity>, [number, number] | null]>([
  ['remaining', {}, [2, 12]],
  ['remaining', { status: 'in-progress' }, [9, 12]],
  ['remaining', { status: 'complete' }, null],
  ['actual', {}, null],
  ['actual', { actualStart: march(3) }, [3, 9]],
  ['actual', { actualStart: march(3), actualFinish: march(5) }, [3, 5]],
  ['float', { lateFinish: march(20) }, [12, 20]],
  ['float', { lateFinish: march(10) }, null],
  ['float', { lateFinish: march(20), status: 'complete' }, null],
  ['bl2', {}, [4, 6]],
  ['bl2', { id: 'constructor' }, null],
  ['bl3', {}, null],
])('on the 9th, the %s bar of work from the 2nd to the 12th with %j spans %j', (span, fields, days) => {
  const schedule = exampleProject({ A: { start: march(2), finish: march(12), ...fields } }, [], { dataDate: march(9) });
  const context = { ...columnContext(schedule), bl2: exampleBaseline({ A: [march(4), march(6)] }) };
  const dates = days && { start: march(days[0]), finish: march(days[1]) };
  expect(customBarDates(span, schedule.activities[0], context)).toEqual(dates);
});

test('of two open projects with the same Activity ID, each has its own dates in a compared baseline', () => {
  // The starts differ, so a lookup by Activity ID alone would give one of the activities the dates
  // of the other.
  const both = [2, 4].map((day) => ({
    schedule: exampleProject({ A: { start: march(day), finish: march(day + 2) } }),
  }));
  const { schedule, baseline } = createBaseline(mergeProjects(both), 'Joint');
  const context = columnContext({ ...schedule, compareBaselines: { bl2: baseline.id } });
  const dates = schedule.activities.map((activity) => customBarDates('bl2', activity, context)?.start);
  expect(dates).toEqual([march(2), march(4)]);
});
