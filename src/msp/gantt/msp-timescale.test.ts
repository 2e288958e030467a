/*
 * Checks the range of dates that a chart covers, the two rows of dates it shows at each zoom, and
 * the bands behind days off. The functions get small example projects and scales that begin on
 * Monday 29 April 2024, so the expected dates and pixels can be counted by hand.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { standardCalendar } from '../../core/calendar/calendar';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { tierCells } from '../../panes/gantt/tiers';
import { timescaleOver } from '../../panes/gantt/timescale';
import { ganttRange, nonWorkingBands, timescaleTiers } from './msp-timescale';

const wednesday = at('2024-05-08 10:00');
const finish = at('2024-05-10 17:00');

// Wednesday 8 May belongs to the week of 6 May, and a week before that is 29 April. The baseline
// start on Sunday 5 May still belongs to the week of 29 April, which gives 22 April. A deadline
// 900 years away must not stretch the chart. Without any dates, the project's data date stands in,
// with 60 days after it.
test.each([
  [{ start: wednesday, finish }, '2024-04-29', finish],
  [{ start: at('2024-05-06 08:00'), finish }, '2024-04-29', finish],
  [{ start: wednesday, baselineStart: at('2024-05-05'), finish }, '2024-04-22', finish],
  [{ start: wednesday, finish, lateFinish: finish + dayMs }, '2024-04-29', finish + dayMs],
  [{ start: wednesday, finish, deadline: at('2924-05-08') }, '2024-04-29', finish],
  [{}, '2026-03-02', at('2026-03-09 08:00') + 60 * dayMs],
])(
  '%o begins on the Monday %s, after a week without dates, and ends 45 days after the last',
  (task, origin, latest) => {
    expect(ganttRange(exampleProject({ A: task }))).toEqual({ origin: at(origin), end: latest + 45 * dayMs });
  },
);

// The zooms lie on or just beside the limits: 13.9 is just too narrow for days, while 3 and 1 are
// the least for their tiers.
test.each([
  [24, "29 Apr '24, 06 May '24", 'M, T, W, T, F, S, S, M'],
  [13.9, 'Apr 2024, May 2024', '29, 06, 13'],
  [3, 'Apr 2024, May 2024', '29, 06, 13'],
  [1, 'Qtr 2, 2024, Qtr 3, 2024', 'Apr, May, Jun'],
  [0.4, '2024, 2025', 'Q2, Q3, Q4'],
])('at %d pixels a day, the timescale has %s over %s', (pxPerDay, top, bottom) => {
  const scale = timescaleOver(at('2024-04-29'), 700, pxPerDay, 0);
  const tiers = timescaleTiers(pxPerDay);
  // Compares only the first cells, by the first of the names that each can take.
  const begins = (tier: keyof typeof tiers, text: string) => {
    const cells = tierCells(tiers[tier], scale, { left: 0, width: scale.width });
    expect(cells.map(({ names }) => names[0]).join(', ')).toMatch(new RegExp(`^${text}`));
  };
  begins('top', top);
  begins('bottom', bottom);
});

test('the days off in view are shaded unless days are narrow, but no holiday is', () => {
  const calendar = { ...standardCalendar(), holidays: [at('2024-05-01')] };
  const bandsAt = (pxPerDay: number, left: number, width: number) =>
    nonWorkingBands(calendar, timescaleOver(at('2024-04-29'), 300_000, pxPerDay, 0), { left, width });
  // Day 5 is a Saturday, so the first band begins at 5 * 3 = 15. The holiday on day 2 would be at
  // 6.
  expect(bandsAt(3, 0, 40)).toEqual([
    { left: 15, width: 6 },
    { left: 36, width: 6 },
  ]);
  // Day 70,000 is a Monday again, being 10,000 weeks on, so the 7 days in view hold one weekend.
  expect(bandsAt(12, 700_000 * 1.2, 84)).toHaveLength(1);
  expect(bandsAt(2.9, 0, 4000)).toEqual([]);
});
