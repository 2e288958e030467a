/*
 * Checks the timeline of a project: its month labels, what is chosen for it, its limits and the
 * project without dates. Places are percents, so 0 is the start of the span and 100 its finish.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { projectTimeline } from './timeline';

const from = (start: string, finish: string): Partial<Activity> => ({ start: at(start), finish: at(finish) });
const milestone = (date: string): Partial<Activity> => ({ type: 'finish-milestone', ...from(date, date) });

// Thirty months are more than the 14 labels allowed, so the step is 30 / 14 rounded up, 3, which
// leaves 10 labels. The mistyped year gives 84,000 months and a step of 6,000, hence 14. A finish
// at the midnight that begins May gets no label for May.
test.each([
  ['each month after the first', '2026-03-01 08:00', '2026-06-10 17:00', ["Apr '26", "May '26", "Jun '26"]],
  ['none at the very end', '2026-03-05 08:00', '2026-05-01', ["Apr '26"]],
  ['every third of thirty', '2026-01-15', '2028-07-15', 10],
  ['few of a mistyped year', '2026-01-15', '9026-01-15', 14],
])('labels the months: %s', (_, start, finish, expected) => {
  const labels = projectTimeline(exampleProject({ A: from(start, finish) }))!.months.map(({ label }) => label);
  expect(typeof expected === 'number' ? labels.length : labels).toEqual(expected);
});

test.each([
  ['all milestones while nothing is on it', [], ['N 0', 'M 100']],
  ['no milestone that was not put on it', ['A'], ['A 0']],
  ['no task without a finish', ['M', 'A', 'B'], ['A 0', 'M 100']],
])('shows %s', (_, chosen, expected) => {
  const week = from('2026-03-02', '2026-03-07');
  const tasks = { A: week, B: { ...week, finish: null }, M: milestone('2026-03-07'), N: milestone('2026-03-02') };
  const flagged = Object.entries(tasks).map(([code, task]) => [code, { ...task, onTimeline: chosen.includes(code) }]);
  const project = exampleProject(Object.fromEntries(flagged));
  const { bars, milestones, statusDate } = projectTimeline(project)!;
  // N comes before M although the project lists it later, because milestones are sorted by place.
  expect([...bars, ...milestones].map(({ task, at }) => `${task.code} ${at}`)).toEqual(expected);
  // Places are held between 0 and 100, so a status date at or after the finish stands at the very
  // end.
  expect(statusDate!.at).toBe(100);
  expect(projectTimeline({ ...project, noStatusDate: true })!.statusDate).toBeNull();
});

test('takes a dozen tasks and forty milestones, counts the others, and has all at one place when no time passes', () => {
  const moment = { onTimeline: true, ...from('2026-03-02', '2026-03-02') };
  // The first 13 are ordinary tasks and the other 41 milestones, one too many of either kind,
  // which makes the 2 left out. Start and finish are the same moment; the length then counts as 1,
  // so that no place is divided by zero.
  const tasks = Array.from({ length: 54 }, (_, place) => (place < 13 ? moment : { ...moment, type: 'milestone' }));
  const { bars, milestones, leftOut } = projectTimeline(
    exampleProject({ ...tasks } as Record<string, Partial<Activity>>),
  )!;
  expect(bars).toHaveLength(12);
  expect(milestones).toHaveLength(40);
  expect(leftOut).toBe(2);
  expect([...bars, ...milestones].every(({ at }) => at === 0)).toBe(true);
});

test('is empty without dates', () => {
  expect(projectTimeline(exampleProject({ A: {} }))).toBeNull();
});
