/*
 * Checks which bars of one lane are drawn, by their codes, at different scales and row sizes. The
 * helper codes always looks at the first ten days, so a larger scale widens the view in pixels but
 * not in days.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import { timescaleOver } from '../../panes/gantt/timescale';
import { visibleBars } from './planner-bars';

/** A bar in the lower lane, from one day to another. */
function bar(code: string, start: number, finish: number): TeamBar {
  const [task] = exampleProject({ [code]: {} }).activities;
  return { task, assignmentId: code, start: start * dayMs, finish: finish * dayMs, lane: 1 };
}

const codes = (bars: readonly TeamBar[], pxPerDay: number, selected: string | null = null) => {
  const scale = timescaleOver(0, 1000, pxPerDay, 0);
  return visibleBars(bars, scale, { left: 0, width: 10 * pxPerDay }, selected).map((one) => one.bar.task.code);
};

test('only in a crowd are bars left out that lie under others, until there is room for them or they are selected', () => {
  const few = [
    bar('Under', 1, 4),
    bar('Over', 2, 5),
    bar('Long', 2, 8),
    bar('Last', 3, 4),
    bar('Free', 9, 10),
    bar('Later', 10, 11),
  ];
  // Six bars are no crowd, so overlaps stay. Later begins just where the view ends and is not in
  // it.
  expect(codes(few, 12)).toEqual(['Under', 'Over', 'Long', 'Last', 'Free']);
  // These 300 lie outside the view and merely lift the row above the limit for a crowd.
  const many = [...few, ...Array.from({ length: 300 }, (_, day) => bar(`B${day}`, 20 + day, 21 + day))];
  // At 12 pixels a day, Over and Long begin 12 behind Under, less than the 40 required. Long
  // reaches furthest of those left out, so it is drawn once Free begins behind a gap.
  expect(codes(many, 12)).toEqual(['Under', 'Long', 'Free']);
  // The selected bar is added at the end, not sorted in by its start.
  expect(codes(many, 12, 'id-Over')).toEqual(['Under', 'Long', 'Free', 'Over']);
  // Now Over begins 48 pixels behind Under, which is enough.
  expect(codes(many, 48)).toEqual(codes(few, 48));
});
