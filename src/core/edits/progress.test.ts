/*
 * Checks what a told start or finish makes of an activity, by a table of cases and one duration
 * that is too long. Each case lays special fields over an example activity, passes a fact to
 * recorded, and applies the returned patch. The result is then scheduled once more, to show
 * whether the recorded days hold or the next run moves them. Both states are put into one line of
 * text, which the table compares.
 */
import { expect, test } from 'vitest';
import { formatDay } from '../../basics/dates';
import { scheduleProject } from '../engine/schedule-project';
import { type Activity, isMilestone } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { patchActivity } from './change-activities';
import { type Fact, recorded } from './progress';
import { withSettledProgress } from './settled-progress';

/* The data date is Monday 9 March 2026. */

const planned: Partial<Activity> = { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') };
/**
 * The 20 hours left count from the data date, not from the start: Monday and Tuesday take 16, and
 * the last 4 end on Wednesday at 12:00.
 */
const underWay: Partial<Activity> = {
  status: 'in-progress',
  percentComplete: 50,
  actualStart: at('2026-03-04 08:00'),
  start: at('2026-03-04 08:00'),
  finish: at('2026-03-11 12:00'),
  remainingDurationHours: 20,
};
/**
 * It begins and ends in the middle of a day, so that a told time can fall on the same day but on
 * the wrong side of the other one. It took 4 + 8 + 8 + 4 = 24 hours; moved to Friday the 6th at
 * 08:00, it therefore ends on Tuesday the 10th.
 */
const done: Partial<Activity> = {
  status: 'complete',
  percentComplete: 100,
  actualStart: at('2026-03-02 13:00'),
  start: at('2026-03-02 13:00'),
  actualFinish: at('2026-03-05 12:00'),
  finish: at('2026-03-05 12:00'),
  remainingDurationHours: 0,
};
/** With 100 %, work that is planned for later takes its planned dates for actual ones. */
const doneAhead: Partial<Activity> = {
  ...done,
  ...planned,
  actualStart: planned.start!,
  actualFinish: planned.finish!,
};
/**
 * Without any duration, one told time is both start and finish, and a told start already completes
 * it.
 */
const milestone = { type: 'milestone', hours: 0 } as const;

/**
 * Null has to arrive as null, because recorded takes it to mean that the work has not begun.
 */
const began = (time: string | null): Fact => ({ begunAt: time === null ? null : at(time) });
const ended = (time: string | null): Fact => ({ doneAt: time === null ? null : at(time) });

/** Its progress and its days at once, and its days after the next run. */
function outcome(special: Partial<Activity>, fact: Fact): string {
  const before = exampleProject({ A: special });
  const patch = recorded(before, before.activities[0], fact);
  // A string is the reason why the fact cannot be so, and there is no patch to apply. The table
  // tells only that it was refused, not the wording.
  if (typeof patch === 'string') return 'refused';
  const after = withSettledProgress(before, patchActivity(before, 'id-A', patch));
  const days = ({ start, finish }: Activity) => `${formatDay(start)} to ${formatDay(finish)}`;
  const [edited, run] = [after.activities[0], scheduleProject(after).schedule.activities[0]];
  // An activity that has begun must show its actual start as its start at once, without waiting
  // for a run.
  expect(edited.start).toBe(edited.actualStart ?? edited.start);
  // Only a milestone may end at the moment it starts. Other work must finish later, even where the
  // told hours stood the wrong way round.
  expect(run.finish).toBeGreaterThanOrEqual(run.start! + (isMilestone(run) ? 0 : 1));
  const { status, percentComplete, remainingDurationHours: left } = edited;
  // The days after the run are added only where they differ. With 16 hours left and no start, the
  // planned days remain at first, and the run then moves the work to the 9th and 10th, from the
  // data date on.
  return `${status} ${percentComplete}% ${left}h, ${days(edited)}${days(run) === days(edited) ? '' : `, then ${days(run)}`}`;
}

// biome-ignore format: a table
test.each<[what: string, special: Partial<Activity> & { hours?: number }, fact: Fact, result: string]>([
  ['a finish before the planned start: the duration tells the start', planned, ended('2026-03-06 17:00'), 'complete 100% 0h, 02-Mar-26 to 06-Mar-26'],
  ['a finish within the planned time', planned, ended('2026-03-18 17:00'), 'complete 100% 0h, 16-Mar-26 to 18-Mar-26'],
  ['a finish before a start that only the plan has told', doneAhead, ended('2026-03-06 17:00'), 'complete 100% 0h, 02-Mar-26 to 06-Mar-26'],
  ['a finish of work under way', underWay, ended('2026-03-06 17:00'), 'complete 100% 0h, 04-Mar-26 to 06-Mar-26'],
  ['a finish before the recorded start', underWay, ended('2026-03-03 17:00'), 'refused'],
  ['a finish on the day of the start, at an earlier hour', done, ended('2026-03-02 12:00'), 'complete 100% 0h, 02-Mar-26 to 02-Mar-26'],
  ['the same ahead of the data date', doneAhead, ended('2026-03-16 07:00'), 'complete 100% 0h, 16-Mar-26 to 16-Mar-26'],
  ['a finish on the day of a night shift that begins after the usual hours', { ...done, actualStart: at('2026-03-05 22:00') }, ended('2026-03-05 17:00'), 'complete 100% 0h, 05-Mar-26 to 05-Mar-26'],
  ['a start after the planned finish', planned, began('2026-03-23 08:00'), 'in-progress 0% 40h, 23-Mar-26 to 27-Mar-26'],
  ['a start on the day of the finish, at a later hour', done, began('2026-03-05 13:00'), 'complete 100% 0h, 05-Mar-26 to 05-Mar-26'],
  ['a start after the recorded finish: it took as long as it did', done, began('2026-03-06 08:00'), 'complete 100% 0h, 06-Mar-26 to 10-Mar-26'],
  ['no finish', done, ended(null), 'in-progress 99% 0.4h, 02-Mar-26 to 09-Mar-26'],
  ['no finish, measured physically', { ...done, pctType: 'physical' }, ended(null), 'in-progress 99% 0.4h, 02-Mar-26 to 09-Mar-26'],
  ['no finish of what is still to be done', { ...planned, remainingDurationHours: 16 }, ended(null), 'not-started 0% 16h, 16-Mar-26 to 20-Mar-26, then 09-Mar-26 to 10-Mar-26'],
  ['no start', done, began(null), 'not-started 0% 40h, 02-Mar-26 to 05-Mar-26, then 09-Mar-26 to 13-Mar-26'],
  ['a start of a milestone', { ...planned, ...milestone }, began('2026-03-05 08:00'), 'complete 100% 0h, 05-Mar-26 to 05-Mar-26'],
  ['a finish of a milestone', { ...planned, ...milestone, type: 'finish-milestone' }, ended('2026-03-05 17:00'), 'complete 100% 0h, 05-Mar-26 to 05-Mar-26'],
  ['no finish of a milestone', { ...done, ...milestone }, ended(null), 'not-started 0% 0h, 02-Mar-26 to 05-Mar-26, then 09-Mar-26 to 09-Mar-26'],
])('actual dates: %s', (_, special, fact, result) => {
  // Taking back a finish leaves at most 99 %, so 1 % of 40 hours gives the 0.4h in the table. This
  // holds for the physical type too, since completed work has no hours left to keep.
  expect(outcome(special, fact)).toBe(result);
});

test('a duration that no calendar reaches is no crash, but the reason why', () => {
  const { activities, ...project } = exampleProject({ A: { ...planned, hours: 800_000 } });
  // Work under way needs a finish, so this status makes the calendar count through all the hours.
  // The error it throws must come back as a sentence; other kinds of errors are still thrown.
  const told = recorded({ ...project, activities }, activities[0], { status: 'in-progress' });
  // 800,000 hours at 8 a day are 100,000 days, so the planner reads the duration in days.
  expect(told).toContain('correct its duration of 100000 days');
});
