/*
 * Checks which tasks a filter lists, which ones a highlight marks, and which signs stand beside a
 * task. Each test builds a one-task project from a few fields and leaves the rest to the fixture.
 * The status date is passed in, so no result depends on the clock.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { isHighlighted, matchesMspFilter, mspHighlights } from './filters';
import { taskIndicators } from './indicators';
import type { MspFilterId } from './records';

const now = at('2026-03-09 08:00');
const task = (fields: Partial<Activity>) => exampleProject({ A: fields }).activities[0];
/**
 * Highlighting reads only the task of a row, so empty figures do. A null date stays null, as the
 * default replaces only undefined.
 */
const marks = (a: Activity, id: MspFilterId, date: number | null = now) =>
  isHighlighted({ kind: 'task', key: '', id: a.id, depth: 0, a, fig: {} as never }, id, date);

test('a task is late once it should have begun, but only marked once it should be done', () => {
  const started = task({ start: at('2026-03-05'), finish: at('2026-03-12') });
  const overdue = task({ status: 'in-progress', finish: at('2026-03-06') });
  const late = (one: Activity, date: number | null) => [
    matchesMspFilter(one, 'late', date, null),
    marks(one, 'late', date),
  ];
  expect([late(started, now), late(overdue, now), late(overdue, null)]).toEqual([
    [true, false],
    [true, true],
    [false, false],
  ]);
});

test('slipping tasks end more than half a day after their baseline; highlights mark them, too', () => {
  const ending = (finish: string) => task({ baselineFinish: at('2026-03-06 08:00'), finish: at(finish) });
  // Half a day after the baseline of 08:00 is 20:00, and the comparison is strict: 20:00 is still
  // kept, 21:00 slips.
  const [slipping, kept] = [ending('2026-03-06 21:00'), ending('2026-03-06 20:00')];
  expect([slipping, kept].map((one) => marks(one, 'slipping'))).toEqual([true, false]);
  expect([marks(slipping, 'active'), marks({ ...slipping, inactive: true }, 'active'), marks(slipping, 'all')]).toEqual(
    [true, false, false],
  );
  expect(mspHighlights[0]).toEqual(['all', '[No Highlight]']);
});

test('indicators tell what is special about a task', () => {
  const glyphs = (fields: Partial<Activity>) =>
    taskIndicators(task(fields))
      .map(({ glyph, cls = '' }) => glyph + cls)
      .join(' ');
  const constraint = { type: 'start-on-or-after', date: now } as const;
  const missed = { deadline: at('2026-03-06 17:00'), finish: at('2026-03-06 17:02') };
  // Two minutes past the deadline exceed the one minute allowed, and the missed deadline
  // suppresses the sign of the constraint.
  expect(glyphs({ ...missed, constraint, status: 'complete', notes: 'x', inactive: true })).toBe('✔ok ◆bad 🗒 ⊘');
  // Finishing right on the deadline is no miss, so the constraint shows, marked bad because the
  // float is negative.
  expect(glyphs({ ...missed, finish: missed.deadline, constraint, totalFloatHours: -8 })).toBe('▦bad');
  expect(glyphs({ constraint: { ...constraint, type: 'as-late-as-possible' } })).toBe('');
  expect(taskIndicators(task({ constraint }))[0].title).toBe(
    "This task has a 'Start No Earlier Than' constraint on Mon 09/03/26.",
  );
});
