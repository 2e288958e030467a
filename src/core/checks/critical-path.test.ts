/*
 * Runs testCriticalPath on small example projects, with scheduleProject as the scheduler for both
 * of its runs. A table pairs a network with the expected answer: true when prolonging the first
 * work on the longest path moves the finish, false when a typed date, a pinned start or a lack of
 * remaining work stands in the way.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { scheduleProject } from '../engine/schedule-project';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { testCriticalPath } from './critical-path';

/**
 * The scheduler gets a copy and hands back its schedule; resultOf takes the boolean out of the
 * steps.
 */
const holds = (project: Schedule) => resultOf(testCriticalPath(project, (copy) => scheduleProject(copy).schedule));

const end = { type: 'finish-milestone', hours: 0 } as const;
/**
 * The result is spread or used as the fields of an activity, so it can be combined with others, as
 * in the row of the milestone.
 */
const by = (type: 'start-on-or-after' | 'mandatory-start', date: string) => ({ constraint: { type, date: at(date) } });
const begun = { status: 'in-progress', actualStart: at('2026-03-02 08:00') } as const;

// After the phrase and the expected answer, a row holds the arguments of exampleProject:
// activities by name, links as text and further project fields. In the row with "A SS B", B waits
// for the start of A alone, so prolonging A would prove nothing and B has to be the work that is
// prolonged.
test.each<[string, boolean, ...Parameters<typeof exampleProject>]>([
  ['one piece of work after the other', true, { A: {}, B: {}, End: end }, ['A FS B', 'B FS End']],
  [
    'work that begins on a typed date',
    true,
    { A: by('start-on-or-after', '2026-04-01 08:00'), End: end },
    ['A FS End'],
  ],
  [
    'work that waits only for the start of other work',
    true,
    { A: {}, B: { hours: 80 }, End: end },
    ['A SS B', 'B FS End'],
  ],
  [
    'work under way that waits for other work',
    false,
    { A: { expectedFinish: at('2026-03-20 17:00') }, B: begun, End: end },
    ['A FS B', 'B FS End'],
    { scheduleOptions: { useExpectedFinish: true } },
  ],
  ['work behind a pinned start', false, { A: {}, B: by('mandatory-start', '2026-03-13 08:00') }, ['A FS B']],
  [
    'a milestone on a typed date',
    false,
    { A: {}, End: { ...end, ...by('start-on-or-after', '2026-04-01') } },
    ['A FS End'],
  ],
  ['no work that is left', false, { A: { ...begun, status: 'complete', actualFinish: at('2026-03-06 17:00') } }],
])('the finish of a project that hangs on %s moves along: %s', (_, moves, ...project) => {
  expect(holds(exampleProject(...project))).toBe(moves);
});
